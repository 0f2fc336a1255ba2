#pragma once

#include "platform/routine.h"

#include <string>

/// A cover of one colour over the whole picture, interface included. There is one, and each fade goes on from what shows now.
namespace ScreenFade {

struct Look {
    std::string color = "#000000";
    bool takesTouches = false; // nothing behind it can be pressed meanwhile
    int32_t wait = 0; // frames until it begins; the cover is there already
};

/// Covers the picture (`isOut`), or uncovers it and removes the cover, in real time. Without an interface it only takes that time.
Routine Fade(bool isOut, float seconds, Look look = {});
/// Removes the cover at once.
void Remove();

}
