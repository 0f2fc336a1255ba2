#pragma once

#include "platform/data.h"

#include <functional>
#include <optional>
#include <set>

namespace server {

/// JSON values under keys. An answer changes them as it likes: everything can be undone until it is accepted. Only the
/// values that an answer touches are copied. Long values leave memory while they rest, and are read again as soon as somebody asks for
/// them.
class Ledger {
public:
    /// A key that changed, and its value before; null when the key is new.
    struct Change {
        std::string key;
        std::optional<json::value> before;
        size_t length = 0; // of the value's text in the file, if it may rest
    };

    /// What all ledgers of a game have in common.
    struct Common {
        std::set<int64_t> touched; // the owners of those in which a value may have changed
        size_t awake = 0; // the letters of all long values in memory, which take some ten times as much there
        int64_t turn = 0; // goes up whenever a long value has come or changed
    };

    /// `read` returns the value of a key from the file. Nothing rests without it.
    explicit Ledger(Common& common, int64_t owner = 0, std::function<json::value(const std::string& key)> read = {})
        : common_(&common)
        , owner_(owner)
        , read_(std::move(read))
    {
        MakeRoom();
    }

    /// These read like a JSON object. The pointers and references hold until the answer is over.
    const json::value* if_contains(std::string_view key) const;
    const json::value& at(std::string_view key) const;
    bool contains(std::string_view key) const { return values_.contains(key); }
    /// An empty one if there is none, or something else.
    const json::object& Object(std::string_view key) const;
    const json::array& Array(std::string_view key) const;
    /// All values whose keys begin so.
    std::vector<std::pair<std::string_view, const json::value*>> Beginning(std::string_view text) const;
    /// A copy of all values.
    operator json::object() const;
    bool operator==(const json::object& other) const { return json::object(*this) == other; }
    /// A number for what all values are now. Returns 0 while an answer may be changing them.
    uint64_t State() const { return touched_.empty() ? state_ : 0; }

    /// The value of a key, for changing it; made when missing. The reference holds until the answer is accepted or undone: between
    /// answers there is always room for more new keys than one of them adds.
    json::value& Touch(std::string_view key);
    json::object& Object(std::string_view key);
    json::array& Array(std::string_view key);

    /// A value from a file, which counts as accepted.
    void Load(std::string_view key, json::value value);
    /// One that rests, with the length of its text.
    void LoadResting(std::string_view key, size_t length);
    /// What has changed since the last call of `Accept`, in the order in which it was touched.
    std::vector<Change>& Changes();
    bool HasChanges() { return !touched_.empty() && !Changes().empty(); }
    std::vector<Change> Accept();
    void Undo();

    /// The turn in which the latest of its long values came or changed; 0 when none of them is in memory.
    int64_t Awake() const { return awake_; }
    /// Its long values leave memory. Everything must be accepted, and nobody may hold a reference.
    void Rest();

private:
    struct Long {
        std::string key;
        size_t length;
        bool rests;
    };

    void MakeRoom() { values_.reserve(values_.size() + 32); }
    /// Brings a value back that rests. Throws when it can't be read; then it goes on resting.
    void Wake(std::string_view key, json::value& value) const;
    void Note(const std::string& key, size_t length);

    mutable json::object values_; // null stands for what rests
    mutable std::vector<Long> long_;
    mutable int64_t awake_ = 0;
    uint64_t state_ = 1;
    std::vector<Change> touched_;
    Common* common_;
    int64_t owner_;
    std::function<json::value(const std::string& key)> read_;
};

}
