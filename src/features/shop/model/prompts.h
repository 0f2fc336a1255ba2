#pragma once

#include <cstdint>

// Dialogs that offer to buy more of something. Screens open them when the player lacks it.

/// Offers stamina: `AddAction::Ask();`
struct AddAction {
    static void Ask();
    /// Returns how often a player with this VIP level can buy stamina on a day.
    static int32_t GetTotalAddAction(int32_t vip);
};

/// Offers five feathers, which are needed to sweep stages.
struct AddRaids {
    static void Ask();
    static int32_t Cost();
};
