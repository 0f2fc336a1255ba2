#pragma once

#include "platform/world.h"

/// Returns the first active T of the world, or null. It caches the result, and searches again only when that object has died or become
/// inactive. So it can be called in every frame.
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
