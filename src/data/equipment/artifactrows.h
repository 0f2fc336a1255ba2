#pragma once

#include "data/base/row.h"

#include <array>

/// An artifact. The player activates its effects and raises its soul and its stars, which add attributes to the heroes.
struct Base_artifact {
    int32_t id = 0;
    std::string name, spec, award, open, param, line;
    int32_t status = 0;
    std::string content, info;

    /// Two pairs of a number of active effects and the bonus in percent that comes with it.
    const std::array<int32_t, 4>& ListAward() const;
    const std::vector<std::string>& listContent() const;

private:
    Kept<std::array<int32_t, 4>> award_;
    Kept<std::vector<std::string>> content_;
};

/// One soul level of an artifact.
struct Base_artifact_soul {
    int32_t id = 0, aid = 0, lv = 0, soul = 0;
    std::string property_role, property_pet;
    float sp = 0;
    int32_t cost = 0;
};

/// One special effect of an artifact.
struct Base_artifact_spec {
    int32_t id = 0, type = 0;
    std::string open, param, spec_role, spec_pet;
    int32_t tipType = 0;
};

/// A star on an artifact's disk, with its price and the attributes that it adds. `lv` is the grade of the disk, and `sort` the star's
/// number in it.
struct Base_artifact_star_upgrade {
    int32_t id = 0, aid = 0, sort = 0, lv = 0;
    std::string cost, property_role, property_hero;
    int32_t icon = 0, per = 0, luck = 0;
};

/// A grade of an artifact's disk: what it costs to reach it, and the attributes that it adds.
struct Base_artifact_upgrade {
    int32_t id = 0, aid = 0, lv = 0;
    std::string icon, cost, property_role, property_hero;
};

/// A wish that the player can make at an artifact. Its reward can be collected after some time.
struct Base_artifact_wish {
    int32_t id = 0, aid = 0, time = 0;
    std::string mustOP, rateOP, cost;
    int32_t open = 0, free = 0, sort = 0;
};

/// A level that the player reaches after `time` wishes at artifacts. It raises the rewards of wishes by the share `up`.
struct Base_artifact_wish_upgrade {
    int32_t lv = 0, time = 0;
    float up = 0;
};
