#pragma once

#include "features/social/model/socialport.h"
#include "platform/ui/above.h"
#include "ui/common/widgets/playerrow.h"

/// Returns the power, and beside it whether a player is here. Of those who are away it says since when, if `timeLogin` is known.
std::string Presence(int64_t power, bool isOnline, int32_t timeLogin = 0);
/// A player as rows of lists show one. With `showsPresence`, the power comes with that.
PlayerOfRow RowOf(const SocialFriendInfo& player, bool showsPresence = false);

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
