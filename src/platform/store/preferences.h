#pragma once

#include "platform/data.h"

class World;

namespace store {

/// Settings of this device: numbers and texts by key. Each change is on the disk when the call returns. If it can't be written,
/// the error is reported and the change lasts until the program ends.
class Preferences {
public:
    explicit Preferences(World& world);

    /// Returns a value, or `fallback` if it is missing or of another type.
    int32_t Get(std::string_view key, int32_t fallback) const;
    float Get(std::string_view key, float fallback) const;
    std::string Get(std::string_view key, std::string_view fallback) const;
    template <class T> void Set(std::string_view key, const T& value) { Put(key, json::value_from(value)); }

    bool Has(std::string_view key) const { return values_.contains(key); }
    void Remove(std::string_view key);

private:
    void Put(std::string_view key, json::value value);
    void Write() const;

    std::string file_;
    json::object values_;
};

}
