#pragma once

#include "platform/world.h"

/// The first active T of the world, or null. For those who ask in every frame: it searches the world only when the last answer
/// isn't there any more.
template <class T>
Ref<T> LastFound(World& world)
{
    struct Last {
        explicit Last(World&) { }

        Ref<T> found;
    };
    Ref<T>& last = world.Get<Last>().found;
    if (!last || !last->object->ActiveInScene())
        last = world.Find<T>();
    return last;
}
