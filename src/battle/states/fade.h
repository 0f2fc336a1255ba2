#pragma once

#include "platform/routine.h"

namespace M::Battle {

/// Fades the whole picture to black, interface included, or back. Nothing can be pressed meanwhile, unless `letsTouchesThrough` is set.
/// Without an interface it only takes its time.
Routine Fade(bool toBlack, float seconds, bool letsTouchesThrough = false);

}
