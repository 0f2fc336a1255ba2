#pragma once

#include "features/red-dots/model/redmessage.h"

/// The lists behind Port_RedMessage.
namespace RedMessage {

/// A key such as "card/hero".
struct PathKey {
    std::string_view name;
    /// The key whose check is run when this one is asked for.
    std::string_view check = name;
    /// The key whose news the dots with this one follow; empty if they show none.
    std::string_view shows = name;
    /// False for keys that are looked at only together with all others.
    bool isAsked = true;
    /// A click puts the dots out at once, without a check.
    bool goesOut = false;
};
/// Returns null for a key that doesn't exist.
const PathKey* FindKey(std::string_view key);

/// Returns the keys below a key, the innermost first.
std::vector<std::string_view> PartsOf(std::string_view key);

struct KeyCheck {
    KeyRule rule;
    std::function<std::optional<int32_t>()> value;
};
/// Returns null for a key without a check.
const KeyCheck* FindCheck(std::string_view key);

/// What an entry of the server's list concerns.
struct ServerNews {
    RedType type;
    /// Whether the entry is kept under the first key until the player has seen it.
    bool isKept;
    std::vector<std::string_view> keys;
};
/// Returns null for an entry that concerns nothing.
const ServerNews* FindServerNews(RedType type);

}
