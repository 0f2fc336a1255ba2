#include "townrole.h"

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

void TownRole::OnCreate()
{
    Quorl2::Walk::LocalRoleCreater::role = transform;
    const auto looks = templates.Data<RoleLooks>("RoleLooks");
    const int32_t id = DataPort::user && DataPort::user->data ? DataPort::user->data->roleId : 0;
    const auto role = std::ranges::find(looks->roles, id, [](const auto& each) { return each->id; });
    object->Add<stage::Body>()->look = stage::FigureText::Read(role == looks->roles.end() ? looks->roles.front()->look : (*role)->look);
    const auto name = object->Add<TownName>();
    name->text = DataPort::user && DataPort::user->data ? DataPort::user->data->name : "";
    name->color = "gold";
}
