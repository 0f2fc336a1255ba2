/*
 * Turns layer names into numbers and masks by searching one fixed table, where the position of a
 * name is its number.
 */
#include "core/scene/layermask.h"

#include "core/constutility.h"

#include <fmt/format.h>

namespace {

using C = ConstUtility;

/// The names of the layers. The index of a name is the layer's number.
constexpr std::array<std::string_view, 32> names { "Default", C::LayerGround, C::LayerWall, C::LayerStageObject,
    C::LayerCharacterController, "UI", C::LayerBodyCollider, C::LayerBlockAreaCollider, C::LayerHitCollider, C::LayerHurtCollider,
    C::LayerHit, C::LayerHurt, C::LayerTopFX, C::LayerTargetTrigger, C::LayerGameEventTrigger, "", "", "", "", C::LayerTownStageObject };

}

int32_t LayerMask::NameToLayer(std::string_view name)
{
    // Unnamed layers are stored as empty texts, so without this check an empty name would match
    // the first of them, 15.
    const auto found = name.empty() ? names.end() : std::ranges::find(names, name);
    return found == names.end() ? -1 : int32_t(found - names.begin());
}

uint32_t LayerMask::GetMask(std::initializer_list<std::string_view> wanted)
{
    uint32_t mask = 0;
    for (const std::string_view name : wanted) {
        const int32_t layer = NameToLayer(name);
        if (layer < 0)
            throw std::invalid_argument(fmt::format("there is no layer '{}'", name));
        // Layers 1 and 2 give 2 | 4 = 6. The unsigned 1 keeps the shift to bit 31 well defined.
        mask |= 1u << layer;
    }
    return mask;
}

std::vector<std::string> LayerMaskExtensions::GetGetMaskNames()
{
    std::vector<std::string> shown(names.begin(), names.end());
    // The table has 32 entries, and those after the last listed name are empty. Layer 0 is kept in
    // any case.
    while (shown.size() > 1 && shown.back().empty())
        shown.pop_back();
    std::ranges::replace(shown.begin() + 1, shown.end(), "", " ");
    return shown;
}
