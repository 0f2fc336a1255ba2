#pragma once

#include "battle/fighter/moves/enums.h"

#include "platform/object.h"

#include <vector>

namespace M {

struct Hit;

namespace Battle {

/// Counts how often the hits of one play of a move have struck each target, and stores when they may strike it again.
struct HitStageObjectInfo {
    /// How often the hit may still strike this target.
    int32_t currentHits(const Hit& hit, const Object& target) { return Find(hit, target).left; }
    /// Whether the target was struck so recently that this hit can't strike it yet.
    bool IsSpaced(const Hit& hit, const Object& target);
    /// Begins the pause before this hit may strike the target again. Does nothing after the last hit that the target may take.
    void Space(const Hit& hit, const Object& target);
    void Count(const Hit& hit, const Object& target) { --Find(hit, target).left; }
    /// Returns how often the hit has struck all targets together.
    int32_t Total(const Hit& hit) const;
    /// Whether the hit has reached its limit for all targets together.
    bool IsOver(const Hit& hit) const;
    void Forget(const Hit& hit);

private:
    struct Record {
        const Hit* hit;
        uint32_t target;
        int32_t total, left;
        double freeFrom = -1; // end of the pause, in seconds of the clock that applies to the hit
    };
    Record& Find(const Hit& hit, const Object& target);

    std::vector<Record> records_;
};

namespace BattleUtility {

/// Seconds between two hits of one kind on one target.
float GetSpaceBetweenHits(Enums::Sizes size, float custom);

}

}

}
