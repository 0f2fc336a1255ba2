#pragma once

#include "platform/routine.h"

#include <string>

/// Covers the whole picture, including the user interface, with one colour. There is only one cover, and each fade starts from its present
/// transparency.
namespace ScreenFade {

struct Look {
    std::string color = "#000000";
    bool takesTouches = false; // blocks touches during the fade
    int32_t wait = 0; // frames until the fade begins, while the cover already exists
};

/// Fades the cover in (`isOut`), or fades it out and removes it, in real time. Without a user interface, it only waits as long.
Routine Fade(bool isOut, float seconds, Look look = {});
/// Removes the cover at once.
void Remove();

}
