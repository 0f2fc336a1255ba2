#pragma once

#include "platform/gameobject.h"
#include "platform/stage/set.h"

namespace Town {

/// Returns the components of that kind that stand at a place of the sheet, the nearest first. `height` is that of their middles in metres,
/// and `reach` how far from there they can be touched, in points at a distance of one metre.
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

/// Returns the nearest of these components, or null.
template <class T>
Ref<T> Pick(const Ref<stage::Set>& town, const Ref<GameObject>& among, glm::vec2 sheet, float height, float reach)
{
    const std::vector<Ref<T>> all = PickAll<T>(town, among, sheet, height, reach);
    return all.empty() ? nullptr : all.front();
}

}
