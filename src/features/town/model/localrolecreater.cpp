#include "features/town/model/localrolecreater.h"

#include "core/theworld.h"
#include "features/town/screens/townwalk.h"
#include "platform/values/numbers.h"

namespace Quorl2::Walk {

static const bool known = OnFreshStart([] { LocalRoleCreater::SavePos(true); });

void LocalRoleCreater::stopUserRole()
{
    if (const auto walk = role ? role->object->Find<TownWalk>() : nullptr)
        walk->Stop();
}

void LocalRoleCreater::gotoNpc(const std::string& npc, Ptr<NpcMissionVO> talk, std::function<void(const Ptr<NpcMissionVO>& talk)> arrived)
{
    const auto walk = role ? role->object->Find<TownWalk>() : nullptr;
    if (!walk || npc.empty() || !walk->GoTo(values::ParseInt(npc), [talk, arrived] { arrived(talk); }))
        arrived(talk);
}

void LocalRoleCreater::SavePos(bool isClear)
{
    if (isClear)
        place.reset();
    else if (role)
        place = Place { role->position, role->rotation };
}

}
