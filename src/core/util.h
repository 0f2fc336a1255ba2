#pragma once

#include "core/theworld.h"
#include "platform/world.h"

#include <string>

namespace M::Common::Util {

/// Players' names may hold "\U" and eight digits for a character that a font or keyboard lacks. What stands for no
/// character stays as it is.
std::string DecodeUTF32(std::string_view text);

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
