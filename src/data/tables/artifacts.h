#pragma once

#include "data/base/row.h"

#include <array>

/// One artifact.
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

/// One star step of an artifact's disk.
struct Base_artifact_star_upgrade {
    int32_t id = 0, aid = 0, sort = 0, lv = 0;
    std::string cost, property_role, property_hero;
    int32_t icon = 0, per = 0, luck = 0;
};

/// One level step of an artifact.
struct Base_artifact_upgrade {
    int32_t id = 0, aid = 0, lv = 0;
    std::string icon, cost, property_role, property_hero;
};

/// One wish of an artifact.
struct Base_artifact_wish {
    int32_t id = 0, aid = 0, time = 0;
    std::string mustOP, rateOP, cost;
    int32_t open = 0, free = 0, sort = 0;
};

/// One level of the wish upgrade.
struct Base_artifact_wish_upgrade {
    int32_t lv = 0, time = 0;
    float up = 0;
};
