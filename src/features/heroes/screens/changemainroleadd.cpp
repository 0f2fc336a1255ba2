#include "features/heroes/screens/changemainroleadd.h"

#include "data/base/dataport.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "features/heroes/screens/changemainrole.h"
#include "game/func.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/mainbarshowhide.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(ChangeMainRoleAddController, obj_click, obj_unclick, Leave)

void ChangeMainRoleAddController::OnCreate()
{
    ChooseRoleController::OnCreate();
    ShowTown(false);
}

static bool IsOwned(const Base_pet& role) { return values::NamesId(DataPort::user->data->haverole, role.id); }

/// The first role that is shown is one that the player doesn't have yet.
void ChangeMainRoleAddController::OnStart()
{
    ChooseRoleController::OnStart();
    const auto missing = std::ranges::find_if(lsBasePet, [](const auto& role) { return !IsOwned(*role); });
    if (missing != lsBasePet.end())
        BeginWith(int32_t(missing - lsBasePet.begin()));
}

void ChangeMainRoleAddController::OnDestroy()
{
    ChooseRoleController::OnDestroy();
    ShowTown(true);
}

/// Shows or hides the town and the window below.
void ChangeMainRoleAddController::ShowTown(bool isShown)
{
    Func::closeSceneBG(isShown);
    if (const auto window = ChangeMainRoleController::Instance())
        window->object->Active(isShown);
    if (const auto bars = MainBarShowHide::instance(); bars && isShown)
        bars->upDataSceneCTRL(); // if a page is open, the town must stay hidden
}

/// Updates the button of the shown role. Roles that the player has can't be chosen.
void ChangeMainRoleAddController::SetButtonStatus()
{
    const bool isOwned = IsOwned(*lsBasePet.at(position()));
    obj_click->Shown(!isOwned);
    obj_unclick->Shown(isOwned);
}

/// Requests the shown role as a new main role of the player.
void ChangeMainRoleAddController::SendToServer()
{
    const Ptr<Base_pet> role = lsBasePet.at(position());
    if (!IsOwned(*role))
        return Request("Pet.exchangeRole", { { "pid", role->id } })
            .Send(*this, &ChangeMainRoleAddController::Added, &ChangeMainRoleAddController::Unlock);
    TipPort::ViewSys(M::Language::DebugGet(12123)); // "This one is with you already."
    Unlock();
}

/// Called when the player has got the new main role. It is celebrated before the screen closes.
void ChangeMainRoleAddController::Added()
{
    Unlock();
    Celebrate([self = Ref<ChangeMainRoleAddController>(*this)] { self->Leave(); });
}

/// Goes back to the town.
void ChangeMainRoleAddController::Leave()
{
    if (const auto plate = world.Find(UIViewName::CHOOSE_ROLE))
        plate->Destroy();
    MainController::PlayBGSound();
    if (const auto window = ChangeMainRoleController::Instance())
        window->UpdateUI();
}
