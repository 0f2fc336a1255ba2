#pragma once

#include "platform/gameobject.h"
#include "platform/stage/set.h"

namespace Town {

/// Returns the components of type T that a touch at the point `sheet` of the screen hits, the nearest first. `height` is how far in metres
/// their middle is above the object's position. `reach` is how far from the middle a touch still counts, in points for an object one metre
/// away.
template <class T>
std::vector<Ref<T>> PickAll(const Ref<stage::Set>& town, const Ref<GameObject>& among, glm::vec2 sheet, float height, float reach)
{
    std::vector<std::pair<float, Ref<T>>> found;
    for (const Ref<T>& each : town&& among ? among->FindAll<T>() : std::vector<Ref<T>>()) {
        const glm::vec3 at = town->Seen().OnScreen(each->transform->WorldPosition() + glm::vec3(0, height, 0));
        if (at.z > 0 && glm::distance(glm::vec2(at), sheet) < reach / at.z)
            found.emplace_back(at.z, each);
    }
    std::ranges::stable_sort(found, {}, [](const auto& each) { return each.first; });
    std::vector<Ref<T>> picked;
    for (const auto& [distance, each] : found)
        picked.push_back(each);
    return picked;
}

/// Returns the nearest of the components that PickAll finds, or null.
template <class T>
Ref<T> Pick(const Ref<stage::Set>& town, const Ref<GameObject>& among, glm::vec2 sheet, float height, float reach)
{
    const std::vector<Ref<T>> all = PickAll<T>(town, among, sheet, height, reach);
    return all.empty() ? nullptr : all.front();
}

}
