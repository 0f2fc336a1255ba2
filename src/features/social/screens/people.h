#pragma once

#include "features/social/model/socialport.h"
#include "ui/common/widgets/playerrow.h"

/// A player as rows of lists show one. `showsLeave`: who is away has the time since then beside the power.
PlayerOfRow RowOf(const SocialFriendInfo& player, bool showsLeave = false);

/// The nearest component of that class above a widget, such as the page that a row belongs to.
template <class T>
Ref<T> Above(const Widget& widget)
{
    for (Ref<Widget> each = widget.Parent(); each; each = each->Parent())
        if (const Ref<T> found = each->object->template Find<T>())
            return found;
    return nullptr;
}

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
