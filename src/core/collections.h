#pragma once

#include "platform/data.h"

#include <fmt/format.h>

#include <map>

namespace Qorv::Util::Collections {

/// A dictionary sorted by its keys. Unlike std::map, it can be a member that DESCRIBE lists; it is then written as two lists of the same
/// length.
template <class Key, class Value>
class SerializableDictionary {
public:
    /// Throws if the key already exists; operator[] replaces its value instead.
    void Add(const Key& key, Value value)
    {
        if (!entries_.try_emplace(key, std::move(value)).second)
            throw std::invalid_argument("the dictionary has this key already");
    }
    Value& operator[](const Key& key) { return entries_[key]; }
    /// Throws if there is no such key.
    const Value& At(const Key& key) const { return entries_.at(key); }
    bool ContainsKey(const Key& key) const { return entries_.contains(key); }
    /// Returns whether the key existed.
    bool Remove(const Key& key) { return entries_.erase(key) > 0; }
    void Clear() { entries_.clear(); }
    size_t Count() const { return entries_.size(); }
    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }

    void Read(const json::value& from)
    {
        std::vector<Key> keys;
        std::vector<Value> values;
        FromJson(keys, from.at("keys"));
        FromJson(values, from.at("values"));
        if (keys.size() != values.size())
            throw std::invalid_argument(fmt::format("a dictionary of {} keys and {} values", keys.size(), values.size()));
        SerializableDictionary read;
        for (size_t i = 0; i < keys.size(); ++i)
            read.Add(keys[i], values[i]);
        *this = std::move(read);
    }
    json::value Write() const
    {
        json::array keys, values;
        for (const auto& [key, value] : entries_) {
            keys.push_back(ToJson(key));
            values.push_back(ToJson(value));
        }
        return json::object { { "keys", std::move(keys) }, { "values", std::move(values) } };
    }

private:
    std::map<Key, Value> entries_;
};

}

/// A dictionary that can be read but not changed. Changes by its owner are visible.
template <class Key, class Value>
using ReadOnlyDictionary = Ptr<const Qorv::Util::Collections::SerializableDictionary<Key, Value>>;
