#pragma once

#include "data/social/port.h"
#include "platform/ui/above.h"
#include "ui/common/widgets/playerrow.h"

/// Returns a text with a player's power, and whether the player is online. For others, the text says how long they have been away, if
/// `timeLogin` is known.
std::string Presence(int64_t power, bool isOnline, int32_t timeLogin = 0);
/// Returns the data for a row that shows this player. With `showsPresence`, the row contains the text of Presence.
PlayerOfRow RowOf(const SocialFriendInfo& player, bool showsPresence = false);

/// Returns a callback that calls an operation of a screen, or does nothing if the screen has been destroyed meanwhile.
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
