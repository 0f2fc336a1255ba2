#pragma once

#include "platform/data.h"

#include <optional>

namespace server {

/// JSON values under keys. An answer changes them as it likes: everything can be undone until it is accepted. Only the
/// values that an answer touches are copied.
class Ledger {
public:
    /// A key that changed, and its value before; null when the key is new.
    struct Change {
        std::string key;
        std::optional<json::value> before;
    };

    /// Sets `isTouched` whenever a value may have changed.
    explicit Ledger(bool& isTouched)
        : isTouched_(&isTouched)
    {
        MakeRoom();
    }

    const json::object& All() const { return values_; }
    /// The value of a key, for changing it; made when missing. The reference holds until the answer is accepted or undone: between
    /// answers there is always room for more new keys than one of them adds.
    json::value& Touch(std::string_view key);
    json::object& Object(std::string_view key);
    json::array& Array(std::string_view key);

    /// A value from a file, which counts as accepted.
    void Load(std::string_view key, json::value value);
    /// What has changed since the last call of `Accept`, in the order in which it was touched.
    const std::vector<Change>& Changes();
    bool HasChanges() { return !touched_.empty() && !Changes().empty(); }
    std::vector<Change> Accept();
    void Undo();

private:
    void MakeRoom() { values_.reserve(values_.size() + 32); }

    json::object values_;
    std::vector<Change> touched_;
    bool* isTouched_;
};

}
