#pragma once

#include "platform/ref.h"

class World;

namespace stage {

class Set;

/// Returns the first active Set of the world, or null. It caches the result, so it can be called in every frame.
Ref<Set> ShownIn(World& world);

}
