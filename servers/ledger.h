#pragma once

#include "platform/data.h"

#include <functional>
#include <optional>
#include <set>
#include <unordered_map>

namespace server {

/// JSON values under keys, such as all data of a player. An answer may change them freely: everything can be undone until it is accepted,
/// and only the values that an answer touches are copied for that. Long values can "rest", which means that they leave memory and are read
/// from the file again when somebody needs them.
class Ledger {
public:
    /// A key whose value has changed, with the value before, which is nullopt when the key is new.
    struct Change {
        std::string key;
        std::optional<json::value> before;
        size_t length = 0; // the length of the value's text in the file, or 0 if it is too short to leave memory
    };

    /// Data that all ledgers of a game share.
    struct Common {
        std::set<int64_t> touched; // the owners of the ledgers in which a value may have changed
        size_t awake = 0; // the length of all long values in memory, as text; they take some ten times as many bytes
        int64_t turn = 0; // increases whenever a long value is loaded or changed
    };

    /// `read` returns the value of a key from the file. Without it, all values stay in memory.
    explicit Ledger(Common& common, int64_t owner = 0, std::function<json::value(const std::string& key)> read = {})
        : common_(&common)
        , owner_(owner)
        , read_(std::move(read))
    {
    }

    /// These functions work as for a JSON object. Their pointers and references are valid until the answer has ended.
    const json::value* if_contains(std::string_view key) const { return Find(key); }
    const json::value& at(std::string_view key) const;
    bool contains(std::string_view key) const { return values_.contains(key); }
    /// Returns an empty object or array if there is no such value, or one of another type.
    const json::object& Object(std::string_view key) const;
    const json::array& Array(std::string_view key) const;
    /// Returns all values whose keys begin with this text.
    std::vector<std::pair<std::string_view, const json::value*>> Beginning(std::string_view text) const;
    /// Returns a copy of all values, also of those that must be read from the file first.
    operator json::object() const;
    bool operator==(const json::object& other) const { return json::object(*this) == other; }
    /// Returns a number that changes with each accepted change, or 0 while an answer may be changing the values.
    uint64_t State() const { return touched_.empty() ? state_ : 0; }

    /// Returns the value of a key for changing it, and creates it if it is missing. The reference is valid until the answer is accepted or
    /// undone, however many keys are added meanwhile.
    json::value& Touch(std::string_view key);
    json::object& Object(std::string_view key);
    json::array& Array(std::string_view key);

    /// Adds a value from a file, which counts as accepted.
    void Load(std::string_view key, json::value value);
    /// Adds a value that stays in the file until it is needed. `length` is that of its text.
    void LoadOnDemand(std::string_view key, size_t length);
    /// Returns all changes since the last call of `Accept`, in the order in which the keys were touched. Leaves out keys that have
    /// their old value again, and new lists that are still empty.
    std::vector<Change>& Changes();
    bool HasChanges() { return !touched_.empty() && !Changes().empty(); }
    /// Makes all changes permanent, and returns them.
    std::vector<Change> Accept();
    void Undo();

    /// Returns the `Common::turn` in which a long value of this ledger was last loaded or changed, or 0 when none is in memory.
    int64_t Awake() const { return awake_; }
    /// Removes the long values from memory until they are needed. All changes must be accepted, and nobody may hold a reference.
    void Rest();

private:
    struct Long {
        std::string key;
        size_t length;
        bool rests;
    };

    /// Returns a value, which is read from the file if it isn't in memory, or null if there is none.
    json::value* Find(std::string_view key) const;
    /// Reads a value that isn't in memory from the file. If that throws, the value stays in the file.
    void Wake(std::string_view key, json::value& value) const;
    void Note(const std::string& key, size_t length);

    struct Hash {
        using is_transparent = void; // keys are looked up without copying them
        size_t operator()(std::string_view key) const { return std::hash<std::string_view>()(key); }
    };

    /// Null stands for a value that is only in the file. This is no json::object, as that moves its values when it grows.
    mutable std::unordered_map<std::string, json::value, Hash, std::equal_to<>> values_;
    mutable std::vector<Long> long_;
    mutable int64_t awake_ = 0;
    uint64_t state_ = 1;
    std::vector<Change> touched_;
    Common* common_;
    int64_t owner_;
    std::function<json::value(const std::string& key)> read_;
};

}
