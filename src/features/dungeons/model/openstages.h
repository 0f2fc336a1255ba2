#pragma once

#include <cstdint>

/// The stage map opens on the chapter and difficulty of this stage.
struct Vo_CopySelect {
    int32_t copyID = 0;
    bool isOpenReady = true; // and shows what it takes to fight there
    bool isLastSeen = false; // the map has noted it itself, to come back to
};
