#pragma once

#include <cstdint>

/// The argument of the stage map. It opens with the chapter and the difficulty of this stage.
struct Vo_CopySelect {
    int32_t copyID = 0;
    bool isOpenReady = true; // whether the preparation of this stage's fight opens, too
    bool isLastSeen = false; // whether this is just the stage that the player saw last, so that the map doesn't move to it
};
