#include "townrole.h"

#include "core/func.h"
#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/user.h"
#include "features/town/localrolecreater.h"
#include "features/town/townnames.h"
#include "platform/gameobject.h"
#include "platform/stage/body.h"
#include "platform/ui/templates.h"

using Role = RoleLooks::Role;
DESCRIBE(RoleLooks, roles)
DESCRIBE(RoleLooks::Role, id, look)
DESCRIBE(TownRole)
DESCRIBE(TownBackground)

void TownBackground::OnCreate() { Func::SceneBG().Add(*this, &TownBackground::Show); }
void TownBackground::Show(bool isShown) { object->Active(isShown); }

std::string RoleLooks::Of(int32_t id)
{
    const auto looks = templates.Data<RoleLooks>("RoleLooks");
    const auto role = std::ranges::find(looks->roles, id, [](const auto& each) { return each->id; });
    return (role == looks->roles.end() ? looks->roles.front() : *role)->look;
}

void TownRole::OnCreate()
{
    Quorl2::Walk::LocalRoleCreater::role = transform;
    object->Add<stage::Body>();
    object->Add<TownName>()->color = "gold";
    UpdateUI();
    if (DataPort::user)
        DataPort::user->onValueChanged.Add(*this, &TownRole::UpdateUI);
}

void TownRole::UpdateUI()
{
    const Ptr<User> user = DataPort::user ? DataPort::user->data : nullptr;
    object->Find<stage::Body>()->look = stage::FigureText::Read(RoleLooks::Of(user ? user->roleId : 0));
    object->Find<TownName>()->text = user ? user->name : "";
}
