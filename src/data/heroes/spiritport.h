#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/heroes/rows.h"

struct User_pet;

/// A hero that a level of the hero spirit unlocks.
struct HeroSpriteVO_Base {
    Ptr<Base_pet> basePet;
    std::string pid;
    Ptr<Base_reiki> baseReiki;
    /// The player's hero, or null if the player doesn't own it yet.
    Ptr<User_pet> userPet;
};

/// The levels of the hero spirit.
class Port_Reiki : public Port {
public:
    Ptr<Base_reiki> GetReikiBuyLv(int32_t lv);
    Ptr<Base_reiki> GetReikiBuyPID(int32_t pid);
    Ptr<Base_reiki> GetBaseBuyPID(int32_t pid) { return GetReikiBuyPID(pid); }
    /// Lists the heroes that any level unlocks, in the order of the levels.
    std::vector<Ptr<HeroSpriteVO_Base>> ListBaseVO();

    CachedTable<Base_reiki> listBaseReiki { "base_reiki" };
};
