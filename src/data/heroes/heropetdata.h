#pragma once

#include "platform/ref.h"

#include <cstdint>

struct User_pet;

/// The argument of the list of heroes, the screen "HeroPet".
struct HeroPetData {
    Ptr<User_pet> userPet; // if set, the panel of this hero opens at once
    int32_t selectTab = 1; // the tab of that panel, counted from 1
    bool isDespairFormat = false; // whether the player chooses a hero to send out as a mercenary
};
