#pragma once

#include "platform/bodies/freebody.h"

namespace M::Battle {

/// Returns the body that makes an object fall to the ground and stop at walls. The first call creates it.
Ref<bodies::FreeBody> FallingBody(GameObject& object);

}
