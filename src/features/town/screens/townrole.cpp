#include "features/town/screens/townrole.h"

#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/dress.h"
#include "data/records/user.h"
#include "data/tables/dresses.h"
#include "features/dress/model/dressport.h"
#include "features/heroes/model/rolelooks.h"
#include "features/town/model/localrolecreater.h"
#include "platform/gameobject.h"
#include "platform/stage/body.h"
#include "features/town/screens/townnames.h"

DESCRIBE(TownRole)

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
    object->Find<stage::Body>()->look
        = stage::FigureText::Read(RoleLooks::Of(user ? user->roleId : 0, DataPort::dress ? DataPort::dress->WornSuit() : 0));
    object->Find<TownName>()->text = user ? user->name : "";
}
