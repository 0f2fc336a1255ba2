#pragma once

#include "features/social/model/socialport.h"
#include "platform/ui/above.h"
#include "ui/common/widgets/playerrow.h"

/// A player as rows of lists show one. `showsLeave`: who is away has the time since then beside the power.
PlayerOfRow RowOf(const SocialFriendInfo& player, bool showsLeave = false);

/// Lets a callback of a port call an operation of a screen, unless the screen is gone by then.
template <class Screen, class Operation>
auto WhileThere(Screen& screen, Operation operation)
{
    return [there = Ref<Screen>(screen), operation](auto&&... args) {
        if (!there)
            return;
        if constexpr (std::invocable<Operation, Screen&, decltype(args)...>)
            std::invoke(operation, *there, args...);
        else
            std::invoke(operation, *there);
    };
}
