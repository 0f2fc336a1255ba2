#pragma once

#include "core/theworld.h"
#include "platform/world.h"

#include <glm/vec2.hpp>

#include <string>

namespace M::Common::Util {

/// Players' names may hold "\U" and eight digits for a character that a font or keyboard lacks. What stands for no
/// character stays as it is.
std::string DecodeUTF32(std::string_view text);

/// Whether a finger there meets the element itself, whatever lies above it.
bool IsOverDownUI(glm::vec2 at, const GameObject& element);
/// Whether it meets anything of the interface but these and what is in them: sticks leave such touches alone.
bool IsOverDownUI(glm::vec2 at, const std::vector<Ref<GameObject>>& ignored);

struct Random {
    /// Any of them, each as often. An empty list throws.
    template <class List>
    static auto GetRandom(const List& list)
    {
        if (std::size(list) == 0)
            throw std::out_of_range("nothing to choose from");
        return *std::next(std::begin(list), std::ptrdiff_t(TheWorld().random.Below(std::size(list))));
    }
};

}
