#pragma once

#include "platform/transform.h"

#include <functional>
#include <optional>
#include <string>

struct NpcMissionVO;

namespace Quorl2::Walk {

/// Makes the figure that the player walks the town with, and remembers where it stood.
class LocalRoleCreater {
public:
    struct Place {
        glm::vec3 position { 0 };
        glm::quat rotation { 1, 0, 0, 0 };
    };

    /// It ends its way where it is: a screen opens.
    static void stopUserRole();

    /// Lets it walk to somebody, by "nid", and then calls back with the talk. Another walk takes the place of this one, and so does the
    /// player's finger. Who isn't in this town has been reached at once.
    static void gotoNpc(const std::string& npc, Ptr<NpcMissionVO> talk, std::function<void(const Ptr<NpcMissionVO>& talk)> arrived);
    /// Stands at the way out of the town, to the stages.
    static inline std::string npcCopy;

    /// Remembers where the figure stands, for the return to the town; or forgets it.
    static void SavePos(bool isClear);

    /// The figure enters itself.
    static inline Ref<Transform> role;
    static inline std::optional<Place> place;
};

}
