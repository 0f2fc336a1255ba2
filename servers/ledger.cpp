#include "servers/ledger.h"
#include "platform/values/members.h"

namespace server {

json::value* Ledger::Find(std::string_view key) const
{
    const auto found = values_.find(key);
    if (found == values_.end())
        return nullptr;
    if (found->second.is_null())
        Wake(key, found->second);
    return &found->second;
}

const json::value& Ledger::at(std::string_view key) const
{
    if (const json::value* value = if_contains(key))
        return *value;
    throw std::out_of_range(fmt::format("there is no \"{}\"", key));
}

const json::object& Ledger::Object(std::string_view key) const
{
    static const json::object none;
    const json::value* value = if_contains(key);
    return value && value->is_object() ? value->get_object() : none;
}

const json::array& Ledger::Array(std::string_view key) const
{
    static const json::array none;
    const json::value* value = if_contains(key);
    return value && value->is_array() ? value->get_array() : none;
}

std::vector<std::pair<std::string_view, const json::value*>> Ledger::Beginning(std::string_view text) const
{
    std::vector<std::pair<std::string_view, const json::value*>> found;
    for (const auto& [key, value] : values_)
        if (key.starts_with(text))
            found.emplace_back(key, Find(key));
    return found;
}

Ledger::operator json::object() const
{
    for (const Long& each : long_)
        Find(each.key);
    return json::object(values_.begin(), values_.end());
}

json::value& Ledger::Touch(std::string_view key)
{
    ++state_;
    json::value* value = Find(key);
    const auto isThis = [key](const Change& change) { return change.key == key; };
    // from the end, as mostly the latest one is changed again
    if (std::find_if(touched_.rbegin(), touched_.rend(), isThis) == touched_.rend()) {
        touched_.push_back({ std::string(key), value ? std::optional(*value) : std::nullopt });
        common_->touched.insert(owner_);
    }
    return value ? *value : values_.emplace(key, nullptr).first->second;
}

json::object& Ledger::Object(std::string_view key) { return values::AsObject(Touch(key)); }

json::array& Ledger::Array(std::string_view key) { return values::AsList(Touch(key)); }

void Ledger::Load(std::string_view key, json::value value)
{
    ++state_;
    values_.insert_or_assign(std::string(key), std::move(value));
}

void Ledger::LoadOnDemand(std::string_view key, size_t length)
{
    Load(key, nullptr);
    long_.push_back({ std::string(key), length, true }); // true: it is only in the file
}

std::vector<Ledger::Change> Ledger::Accept()
{
    for (const Change& change : touched_)
        Note(change.key, change.length);
    return std::exchange(touched_, {});
}

std::vector<Ledger::Change>& Ledger::Changes()
{
    std::erase_if(touched_, [this](const Change& change) {
        const auto now = values_.find(change.key);
        const bool wasOnlyLookedFor = !change.before && now->second.is_array() && now->second.get_array().empty();
        if (wasOnlyLookedFor)
            values_.erase(now);
        return wasOnlyLookedFor || change.before == now->second;
    });
    return touched_;
}

void Ledger::Undo()
{
    for (Change& change : std::exchange(touched_, {})) {
        if (change.before)
            values_[change.key] = std::move(*change.before);
        else
            values_.erase(change.key);
    }
}

void Ledger::Rest()
{
    for (Long& each : long_)
        if (!std::exchange(each.rests, true)) {
            values_.at(each.key) = nullptr;
            common_->awake -= each.length;
        }
    awake_ = 0;
}

void Ledger::Wake(std::string_view key, json::value& value) const
{
    const auto found = std::ranges::find(long_, key, &Long::key);
    if (found == long_.end() || !found->rests)
        return;
    value = read_(found->key);
    found->rests = false;
    common_->awake += found->length;
    awake_ = ++common_->turn;
}

/// Notes that a value was saved. `length` is that of its text if the value is long enough to leave memory, or else 0.
void Ledger::Note(const std::string& key, size_t length)
{
    if (const auto known = std::ranges::find(long_, key, &Long::key); known != long_.end()) {
        common_->awake -= known->length;
        long_.erase(known);
    }
    if (length == 0 || !read_)
        return;
    long_.push_back({ key, length, false }); // false: it is in memory
    common_->awake += length;
    awake_ = ++common_->turn;
}

}
