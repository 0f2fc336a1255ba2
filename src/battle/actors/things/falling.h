#pragma once

#include "platform/bodies/freebody.h"

namespace M::Battle {

/// Returns the body with which an object falls, and makes it at the first call: the object then lies on the ground, and walls stop it.
Ref<bodies::FreeBody> FallingBody(GameObject& object);

}
