#include "features/heroes/screens/changemainrole.h"

#include "assets/loading/loadmanager.h"
#include "assets/packs/assetbundletrack.h"
#include "data/base/baseidset.h"
#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/settings.h"
#include "data/texts/language.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/guid.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(ChangeMainRoleCell, heroModel, obj_add, obj_data, obj_select, img_carreer, txt_name, txt_lv, txt_fight, txt_open, OnClickBtnCell)
DESCRIBE(ChangeMainRoleController, container, OnClickBtnContinueGame, OnClickTactics, OnClickBtnClose)

using M::Language;

namespace {

Ref<ChangeMainRoleController> running;

std::vector<int32_t> OwnedRoles() { return values::Numbers(DataPort::user->data->haverole); }
/// Returns the player's levels at which the slots for main roles are unlocked.
std::vector<int32_t> SlotLevels() { return values::Numbers(DataPort::BaseInit->openRoleLv); }

}

// ---- A slot for a main role ----

int32_t ChangeMainRoleCell::OfferedRole()
{
    const auto offered
        = std::ranges::find_if(BaseIDSet::MAIN_ROLE, [](int32_t id) { return !values::NamesId(DataPort::user->data->haverole, id); });
    return offered == BaseIDSet::MAIN_ROLE.end() ? 0 : *offered;
}

void ChangeMainRoleCell::UpdateUI()
{
    const auto owned = OwnedRoles();
    for (const auto& part : { obj_add, obj_data })
        part->Shown(false);
    txt_open->Shown(false);
    heroModel->Shown(false);
    data->index < int32_t(owned.size()) ? ShowOwned(owned[data->index]) : ShowFree();
}

/// Shows a slot with a main role that the player has.
void ChangeMainRoleCell::ShowOwned(int32_t role)
{
    curStatus = Status::Owned;
    const Ptr<User_pet> hero = DataPort::pet->GetUserPetPID(role);
    obj_data->Shown(true);
    heroModel->Shown(true);
    heroModel->Data(hero);
    heroModel->grey = false;
    img_carreer->src = fmt::format("skillcareer/{}", hero->curCareer());
    txt_name->text = hero->BasePet()->name;
    txt_lv->text = Language::Get(12125, { std::to_string(hero->lv) }); // "Level #"
    txt_fight->text = std::to_string(hero->FightPower());
}

/// Shows an empty slot. Slots are filled in their order. If the last one is empty, it shows the role that the player can add.
void ChangeMainRoleCell::ShowFree()
{
    const auto levels = SlotLevels();
    const int32_t offered = OfferedRole();
    const bool isNext = data->index == int32_t(OwnedRoles().size()), isLast = data->index + 1 == int32_t(levels.size());
    curStatus = DataPort::user->data->lv < levels.at(data->index) || !isNext || offered == 0 ? Status::Locked
        : isLast                                                                             ? Status::Offered
                                                                                             : Status::CanAdd;
    txt_name->text = "???";
    // "Level # opens place #."
    txt_open->text = Language::Get(12124, { std::to_string(levels.at(data->index)), std::to_string(data->index + 1) });
    txt_open->Shown(curStatus != Status::CanAdd);
    obj_add->Shown(curStatus == Status::CanAdd);
    if (curStatus != Status::Offered)
        return;
    heroModel->Shown(true);
    heroModel->ShowHero(offered);
    heroModel->grey = true;
}

// ---- The window ----

Ref<ChangeMainRoleController> ChangeMainRoleController::Instance() { return running; }

void ChangeMainRoleController::OnCreate()
{
    UIViewController::OnCreate();
    running = *this;
}

/// Shows the slots. Their number is limited by the number of main roles in the game.
void ChangeMainRoleController::UpdateUI()
{
    for (size_t i = 0; i < std::min(SlotLevels().size(), BaseIDSet::MAIN_ROLE.size()); ++i) {
        if (i == cell.size()) {
            cell.push_back(templates.Make<ChangeMainRoleCell>("ChangeMainRoleCell", *container->transform));
            cell.back()->OnClickCell.Add(*this, &ChangeMainRoleController::OnClickCell);
        }
        cell[i]->Data(New<ChangeMainRoleCellVo>(ChangeMainRoleCellVo { int32_t(i) }));
    }
    curPosition = -1;
    SetCurPosition(-1); // the role that the player uses now
}

void ChangeMainRoleController::OnRecordsChanged()
{
    for (const auto& each : cell)
        each->Data(each->Data());
}

void ChangeMainRoleController::SetCurPosition(int32_t value)
{
    if (value < 0) {
        const auto owned = OwnedRoles();
        value = int32_t(std::ranges::find(owned, DataPort::user->data->roleId) - owned.begin());
    }
    if (value == curPosition || value >= int32_t(cell.size()))
        return;
    curPosition = value;
    for (int32_t i = 0; i < int32_t(cell.size()); ++i)
        cell[i]->Select(i == value);
}

/// Selects the main role in a slot. If the slot is free, the player gets another main role.
void ChangeMainRoleController::OnClickCell(int32_t index, ChangeMainRoleCell::Status status)
{
    using Status = ChangeMainRoleCell::Status;
    if (status == Status::Owned)
        SetCurPosition(index);
    if (status == Status::CanAdd)
        Add();
    if (status == Status::Offered)
        Request("Pet.exchangeRole", { { "pid", ChangeMainRoleCell::OfferedRole() } }).Send(*this, &ChangeMainRoleController::UpdateUI);
}

/// Loads the screen on which the player chooses another main role. It is shown instead of the town.
void ChangeMainRoleController::Add()
{
    const std::string group = NewGuid();
    LoadManager::LoadAssetBundle(
        UIViewName::BUNDLE_DIR, group,
        [self = Ref<ChangeMainRoleController>(*this), group] {
            AssetBundleTrack::GetOrAddBundleTrack(
                self ? templates.Make(UIViewName::CHOOSE_ROLE, self->world) : nullptr, group, /*autoUnloadIfNull=*/true);
        },
        /*runInBackground=*/true);
}

/// Exchanges the main role for the selected one, and closes the window.
void ChangeMainRoleController::OnClickBtnContinueGame()
{
    const auto owned = OwnedRoles();
    if (curPosition >= int32_t(owned.size()) || owned.at(curPosition) == DataPort::user->data->roleId)
        return OnClickBtnClose();
    Request("Pet.exchangeRole", { { "pid", owned[curPosition] } }).Send(*this, &ChangeMainRoleController::OnClickBtnClose);
}

void ChangeMainRoleController::OnClickTactics() { MainController::OpenUI("ChangeRoleTactics"); }

void ChangeMainRoleController::OnClickBtnClose() { MainController::CloseUI(UIViewName::CHANGE_MAIN_ROLE); }
