#pragma once

#include "platform/ref.h"

#include <cstdint>

struct Base_cost_get;

// Dialogs that offer to buy more of something. Screens open them when the player lacks it.

/// Offers stamina: `AddAction::Ask();`
struct AddAction {
    /// Offers the VIP screen instead if the player has no purchases left today, because higher levels allow more.
    static void Ask();
    /// Returns how often a player with this VIP level can buy stamina on a day.
    static int32_t GetTotalAddAction(int32_t vip);
    /// Returns the row with the price and the amount of a day's purchase. The first purchase is 1; after the last one, returns null.
    static Ptr<Base_cost_get> StepOf(int32_t purchase);
};

/// Offers five feathers, which are needed to sweep stages.
struct AddRaids {
    static void Ask();
    /// Returns the price. The first two purchases on a day are cheaper.
    static int32_t Cost();
};
