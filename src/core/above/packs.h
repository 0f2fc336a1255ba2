#pragma once

#include "core/above/provided.h"
#include "platform/data.h"

class GlobalData;

namespace above {

/// The downloaded asset packs. LoadManager, in assets/loading, provides them.
class Packs {
public:
    virtual ~Packs() = default;

    /// Returns the settings in the packs, or null if they aren't there yet.
    virtual Ptr<GlobalData> Settings() { return nullptr; }
};

inline constinit Provided<Packs> packs;

}
