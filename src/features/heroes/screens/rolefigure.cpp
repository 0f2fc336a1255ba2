#include "features/heroes/screens/rolefigure.h"

#include "features/heroes/model/rolelooks.h"
#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/user.h"
#include "features/dress/model/dressport.h"

DESCRIBE(RoleFigure)

void RoleFigure::ShowRole(int32_t role)
{
    const bool isPlayed = DataPort::user && DataPort::user->data && DataPort::user->data->roleId == role;
    Show(stage::FigureText::Read(RoleLooks::Of(role, isPlayed && DataPort::dress ? DataPort::dress->WornSuit() : 0)));
}
