#pragma once

#include "platform/data.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// What the player has looked at already. It is kept on the device for each player, so that a dot that went out stays out.
namespace RedMessage {

/// Texts by name.
class RedMessageDataManager {
public:
    /// Returns the text stored under a name for a player, or an empty one. -1 stands for the player who is logged in.
    static std::string GetFromLocal(std::string_view name, int32_t uid = -1);
    static void Save2Local(std::string_view name, std::string_view data, int32_t uid = -1);
    static void ClearData(std::string_view name, int32_t uid = -1);
    /// Returns a number that was stored, or nothing if there is none.
    static std::optional<int32_t> NumberFromLocal(std::string_view name);
    /// Returns an object that was stored as text, or an empty one if the text can't be read.
    static json::object ObjectFromLocal(std::string_view name);
};

/// Returns whether the player hasn't seen some news today that show once a day. Without a record they aren't shown.
bool IsDueToday(std::string_view name);
/// Stores that the player has seen these news. Their dot goes out until tomorrow.
void LookedToday(std::string_view name);
/// Returns when the next day of the server begins, in seconds of its clock.
int32_t Tomorrow();

/// Returns whether one of the times of day, in seconds, has come between two moments of the server's clock.
bool HasCome(const std::vector<int32_t>& timesOfDay, int32_t since, int32_t now);

}
