#pragma once

#include "platform/ref.h"

#include <string>

namespace motion {
struct Clip;
}

namespace M::Common {

enum class WrapMode : int32_t { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 };

/// An animation clip with the name by which a fighter's moves refer to it, and how far it has been played. The records are reused, as a
/// fight begins with hundreds of them.
struct AnimationData {
    static Ptr<AnimationData> Allocate();
    /// Clears a record and keeps it for reuse, unless somebody else still holds it. Sets the pointer to null.
    static void Release(Ptr<AnimationData>& record);

    const motion::Clip* clip = nullptr;
    std::string clipName, stateName;
    WrapMode wrapMode = WrapMode::Default;
    float speed = 1, originalSpeed = 1, normalizedSpeed = 1;
    float transitionDuration = -1; // seconds; -1 for the usual duration
    bool applyRootMotion = false;
    float length = 1, secondsPlayed = 0, normalizedTime = 1, currentTick = 0;
    int32_t currentFrame = 0, timesPlayed = 0, stateHash = -1;
};

}
