#include "features/town/model/localrolecreater.h"

#include "core/theworld.h"
#include "features/town/screens/townwalk.h"

namespace Quorl2::Walk {

static const bool known = OnFreshStart([] { LocalRoleCreater::SavePos(true); });

void LocalRoleCreater::stopUserRole()
{
    if (const auto walk = role ? role->object->Find<TownWalk>() : nullptr)
        walk->Stop();
}

void LocalRoleCreater::SavePos(bool isClear)
{
    if (isClear)
        place.reset();
    else if (role)
        place = Place { role->position, role->rotation };
}

}
