#pragma once

#include "platform/transform.h"

#include <optional>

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

    /// Remembers where the figure stands, for the return to the town; or forgets it.
    static void SavePos(bool isClear);

    /// The figure enters itself.
    static inline Ref<Transform> role;
    static inline std::optional<Place> place;
};

}
