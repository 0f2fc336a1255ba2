#pragma once

#include "platform/ref.h"

#include <string>

struct Base_equip;
struct Base_ride;

/// A piece of equipment or a mount that the screen GetAwardEff celebrates.
struct GetAwardEffVo {
    int32_t type = 0; // 0 equipment, 1 a weapon, 2 a mount
    Ptr<Base_ride> base_Ride;
    Ptr<Base_equip> base_Equip;

    /// Returns the data for celebrating an award such as "e_30101:1", or null if its quality is below 3 or it is neither equipment nor
    /// a mount.
    static Ptr<GetAwardEffVo> Of(const std::string& award);
};

/// Celebrates the first of these awards that is special enough, if any.
void ShowGetEffect(const std::string& awards);
