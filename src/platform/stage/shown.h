#pragma once

#include "platform/ref.h"

class World;

namespace stage {

class Set;

/// The first active set of the world, or null. For those who ask in every frame: it searches the world only when the last answer
/// isn't there any more.
Ref<Set> ShownIn(World& world);

}
