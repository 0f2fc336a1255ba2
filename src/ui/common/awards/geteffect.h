#pragma once

#include "platform/ref.h"

#include <string>

struct Base_equip;
struct Base_ride;

/// A piece of equipment or a mount that is worth a show of its own.
struct GetAwardEffVo {
    int32_t type = 0; // 0 equipment, 1 a weapon, 2 a mount
    Ptr<Base_ride> base_Ride;
    Ptr<Base_equip> base_Equip;

    /// Returns what an award such as "e_30101:1" is celebrated with, or null when it is nothing special.
    static Ptr<GetAwardEffVo> Of(const std::string& award);
};

/// Shows the first of these awards that is worth it.
void ShowGetEffect(const std::string& awards);
