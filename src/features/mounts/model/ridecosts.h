#pragma once

#include <cstdint>
#include <string_view>

/// Checks before a mount is bought or grows into its next form.
struct RideCosts {
    /// Returns the text that names what the player lacks of "spar:200,i_1011:40", or 0. Things come before pearls and gold.
    static int32_t Lacking(std::string_view costs);
    /// Returns whether the player has the pearls of a price. Other things are the server's to count.
    static bool HasSpar(std::string_view costs);
};
