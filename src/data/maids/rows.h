#pragma once

#include "data/base/row.h"
#include "data/fights/property.h"

/// A maid. The game has no screens for maids: players who begin with some progress have them, and the bonus of their levels
/// (Base_maidExp) counts. Prices, presents and limits do nothing.
struct Base_maid {
    int32_t id = 0;
    std::string name;
    int32_t preid = 0, nextid = 0, max = 0, openGift = 0, giftNum = 0, spar = 0, highSpar = 0, conSpar = 0, exp = 0;
    std::string talk1, pic1, talk2, pic2, resName;
};

/// The bonus of one maid level.
struct Base_maidExp {
    int32_t id = 0, mid = 0, lv = 0, exp = 0;
    std::string proRole, proPet;
    int32_t talentlv = 0;
    std::string info;

    /// Returns the attributes that the level adds to the heroes, or if there are none for them, to the main role. Null if there are
    /// neither.
    const Ptr<Property>& GetProperty() const;
    bool isRole() const { return proPet.empty(); } // whether the level improves the main role, not the heroes
    /// Returns a text with the names and values of all attributes above 0.
    std::string getProInfo() const;

private:
    Kept<Ptr<Property>> property_;
};

/// The maid settings.
struct Base_maidOther {
    int32_t id = 0;
    float speedup = 0;
    int32_t openHigh = 0, openCon = 0;
};

/// One talent level of the maids with its costs and award. The game doesn't use this table.
struct Base_maidTalent {
    int32_t id = 0, lv = 0, gold = 0, gift = 0, box = 0;
    std::string award;
};
