#pragma once

#include "core/theworld.h"
#include "platform/world.h"

#include <glm/vec2.hpp>

#include <string>

namespace M::Common::Util {

/// Decodes characters written as "\U" and eight digits, which names of players contain if a font or keyboard lacks the character. Invalid
/// codes stay unchanged.
std::string DecodeUTF32(std::string_view text);

/// Returns whether this position on the screen is on the element, even if another element covers it.
bool IsOverDownUI(glm::vec2 at, const GameObject& element);
/// Returns whether a touch at this position would hit an element other than the ignored ones and their children. Control sticks ignore such
/// touches.
bool IsOverDownUI(glm::vec2 at, const std::vector<Ref<GameObject>>& ignored);

struct Random {
    /// Returns a random element; all have the same probability. Throws for an empty list.
    template <class List>
    static auto GetRandom(const List& list)
    {
        if (std::size(list) == 0)
            throw std::out_of_range("nothing to choose from");
        return *std::next(std::begin(list), std::ptrdiff_t(TheWorld().random.Below(std::size(list))));
    }
};

}
