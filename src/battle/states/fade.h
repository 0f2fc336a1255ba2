#pragma once

#include "platform/routine.h"

namespace M::Battle {

/// Fades the whole picture, including the interface, to black or back. Meanwhile no button can be pressed, unless `letsTouchesThrough` is
/// set. If there is no interface, this only waits.
Routine Fade(bool toBlack, float seconds, bool letsTouchesThrough = false);

}
