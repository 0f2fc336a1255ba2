#pragma once

#include "data/dots/redmessage.h"

/// The lists of keys that Port_RedMessage uses.
namespace RedMessage {

/// A key of a red dot, such as "card/hero", and its properties.
struct PathKey {
    std::string_view name;
    /// The key whose check is run when an update of this key is requested.
    std::string_view check = name;
    /// The key whose state the red dots with this key show. If empty, they are never visible.
    std::string_view shows = name;
    /// False for keys that are checked only by UpdateAll.
    bool isAsked = true;
    /// Whether a click hides the red dots at once, without a check.
    bool goesOut = false;
};
/// Returns the properties of a key, or null if the key doesn't exist.
const PathKey* FindKey(std::string_view key);

/// Returns all keys below this one, the innermost first.
std::vector<std::string_view> PartsOf(std::string_view key);

struct KeyCheck {
    KeyRule rule;
    std::function<std::optional<int32_t>()> value;
};
/// Returns the check of a key, or null if it has none.
const KeyCheck* FindCheck(std::string_view key);

/// An entry in the server's list of red dots, and the keys that depend on it.
struct ServerNews {
    RedType type;
    /// Whether the first key keeps the entry's state until the player has seen it.
    bool isKept;
    std::vector<std::string_view> keys;
};
/// Returns the entry of this type with the keys that depend on it, or null if there are none.
const ServerNews* FindServerNews(RedType type);

}
