#pragma once

#include "platform/ref.h"

#include <cstdint>

struct User_pet;

/// The data with which the list of heroes, "HeroPet", can be opened.
struct HeroPetData {
    Ptr<User_pet> userPet; // this hero's panel opens at once
    int32_t selectTab = 1; // with this tab, counted from 1
    bool isDespairFormat = false; // the player chooses whom to send out as a mercenary
};
