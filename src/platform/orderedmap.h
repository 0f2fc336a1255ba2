#pragma once

#include <functional>
#include <map>
#include <stdexcept>
#include <utility>
#include <vector>

/// A map that iterates in insertion order. Assigning to an existing key keeps its position.
template <class Key, class Value>
class OrderedMap {
public:
    using Entry = std::pair<const Key, Value>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<std::pair<Key, Value>> entries)
    {
        for (const auto& [key, value] : entries)
            (*this)[key] = value;
    }
    OrderedMap(const OrderedMap& other)
        : entries_(other.entries_)
    {
        Index();
    }
    OrderedMap(OrderedMap&&) noexcept = default;
    OrderedMap& operator=(OrderedMap other) noexcept
    {
        entries_.swap(other.entries_);
        places_.swap(other.places_);
        return *this;
    }

    Value& operator[](const Key& key)
    {
        const auto [place, isNew] = places_.try_emplace(key, entries_.size());
        if (isNew)
            entries_.emplace_back(key, Value());
        return entries_[place->second].second;
    }
    Value& At(const Key& key) { return const_cast<Value&>(std::as_const(*this).At(key)); }
    const Value& At(const Key& key) const
    {
        const Value* found = Find(key);
        return found ? *found : throw std::out_of_range("no such key");
    }
    /// Returns null if there is no such key.
    Value* Find(const Key& key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }
    const Value* Find(const Key& key) const
    {
        const auto place = places_.find(key);
        return place == places_.end() ? nullptr : &entries_[place->second].second;
    }
    bool Has(const Key& key) const { return places_.contains(key); }

    /// Removes a key and keeps the order of the others. Returns false if there is no such key.
    bool Remove(const Key& key)
    {
        const auto place = places_.find(key);
        if (place == places_.end())
            return false;
        std::vector<Entry> kept;
        kept.reserve(entries_.size() - 1);
        for (size_t i = 0; i < entries_.size(); ++i)
            if (i != place->second)
                kept.push_back(std::move(entries_[i]));
        entries_.swap(kept);
        Index();
        return true;
    }
    void Clear() { entries_.clear(), places_.clear(); }

    size_t size() const { return entries_.size(); }
    bool empty() const { return entries_.empty(); }
    auto begin() { return entries_.begin(); }
    auto end() { return entries_.end(); }
    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }

private:
    void Index()
    {
        places_.clear();
        for (size_t i = 0; i < entries_.size(); ++i)
            places_.emplace(entries_[i].first, i);
    }

    std::vector<Entry> entries_;
    // a sorted map instead of a hash map, because a malicious sender could choose keys that all have the same hash
    std::map<Key, size_t> places_;
};
