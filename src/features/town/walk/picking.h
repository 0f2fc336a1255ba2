#pragma once

#include "platform/gameobject.h"
#include "platform/stage/set.h"

namespace Town {

/// Returns the component of that kind that stands at a place of the sheet, or null. Of several the nearest counts. `height` is that of its
/// middle in metres, and `reach` how far from there it can be touched, in points at a distance of one metre.
template <class T>
Ref<T> Pick(const Ref<stage::Set>& town, const Ref<GameObject>& among, glm::vec2 sheet, float height, float reach)
{
    Ref<T> nearest;
    float least = 1e6f;
    for (const Ref<T>& each : town&& among ? among->FindAll<T>() : std::vector<Ref<T>>()) {
        const glm::vec3 at = town->Seen().OnScreen(each->transform->WorldPosition() + glm::vec3(0, height, 0));
        if (at.z > 0 && at.z < least && glm::distance(glm::vec2(at), sheet) < reach / at.z) {
            least = at.z;
            nearest = each;
        }
    }
    return nearest;
}

}
