#pragma once

#include <cstdint>
#include <string_view>

/// Checks whether the player can pay for a mount or for its next form.
struct RideCosts {
    /// Returns the number of a text that names what the player lacks for a price such as "spar:200,i_1011:40", or 0. Missing items are
    /// reported before pearls and gold.
    static int32_t Lacking(std::string_view costs);
    /// Returns whether the player has enough pearls for a price. Other parts of the price are checked by the server.
    static bool HasSpar(std::string_view costs);
};
