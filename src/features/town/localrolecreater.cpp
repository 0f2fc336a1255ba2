#include "localrolecreater.h"

#include "core/theworld.h"

namespace Quorl2::Walk {

static const bool known = OnFreshStart([] { LocalRoleCreater::SavePos(true); });

void LocalRoleCreater::SavePos(bool isClear)
{
    if (isClear)
        place.reset();
    else if (role)
        place = Place { role->position, role->rotation };
}

}
