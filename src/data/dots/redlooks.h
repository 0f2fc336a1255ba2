#pragma once

#include "platform/data.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Stores on the device what each player has seen already, so that a red dot stays hidden after the player has clicked it.
namespace RedMessage {

/// Stored texts, by name and player.
class RedMessageDataManager {
public:
    /// Returns the text with this name, or an empty text. The `uid` -1 stands for the player who is logged in.
    static std::string GetFromLocal(std::string_view name, int32_t uid = -1);
    static void Save2Local(std::string_view name, std::string_view data, int32_t uid = -1);
    static void ClearData(std::string_view name, int32_t uid = -1);
    /// Returns a stored number, or nothing if there is none.
    static std::optional<int32_t> NumberFromLocal(std::string_view name);
    /// Returns a stored JSON object. It is empty if nothing valid is stored.
    static json::object ObjectFromLocal(std::string_view name);
};

/// Returns whether a red dot that appears once a day is due, because the player hasn't clicked it today. False if nothing is stored under
/// this name.
bool IsDueToday(std::string_view name);
/// Stores that the player has clicked such a red dot. It stays hidden until tomorrow.
void LookedToday(std::string_view name);
/// Returns when the next day of the server begins, in seconds of its clock.
int32_t Tomorrow();

/// Returns whether one of the times of day, in seconds, lies between two moments of the server's clock.
bool HasCome(const std::vector<int32_t>& timesOfDay, int32_t since, int32_t now);

}
