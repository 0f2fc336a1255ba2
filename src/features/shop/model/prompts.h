#pragma once

#include <cstdint>

// Questions that sell one more of something, for screens that have no shop of their own.

/// Offers stamina, as the stamina screen does: `AddAction::Ask();`
struct AddAction {
    static void Ask();
    /// Returns how often a day a VIP level may buy stamina.
    static int32_t GetTotalAddAction(int32_t vip);
};

/// Offers five sweeps of stages.
struct AddRaids {
    static void Ask();
    static int32_t Cost();
};
