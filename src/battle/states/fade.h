#pragma once

#include "platform/routine.h"

namespace M::Battle {

/// Fades the whole picture to black, interface included, or back. Without an interface it only takes its time.
Routine Fade(bool toBlack, float seconds);

}
