#include "servers/clientcopy.h"

#include <algorithm>
#include <unordered_set>

namespace server {

namespace {

/// The client updates the record "user" member by member, and replaces all other records as a whole.
constexpr std::string_view partial = "user";

json::value ChangedMembers(const json::object& before, const json::object& now)
{
    json::object changed;
    for (const auto& [name, value] : now)
        if (const json::value* old = before.if_contains(name); !old || *old != value)
            changed[name] = value;
    return changed;
}

/// Returns the new and changed rows. It looks them up by their hashes, as somebody may have thousands of pieces of equipment.
json::value ChangedRows(const json::array& before, const json::array& now)
{
    const auto hash = [](const json::value* row) { return std::hash<json::value>()(*row); };
    const auto isSame = [](const json::value* one, const json::value* other) { return *one == *other; };
    std::unordered_set<const json::value*, decltype(hash), decltype(isSame)> known;
    for (const json::value& row : before)
        known.insert(&row);
    json::array changed;
    for (const json::value& row : now)
        if (!known.contains(&row))
            changed.push_back(row);
    return changed;
}

/// Returns what a client that knows the value `before` needs to have the value `now`: the changed members or rows, or the whole value.
json::value Difference(std::string_view key, const std::optional<json::value>& before, const json::value& now)
{
    if (before && key == partial)
        return ChangedMembers(before->as_object(), now.as_object());
    if (before && before->is_array() && now.is_array())
        return ChangedRows(before->get_array(), now.get_array());
    return now;
}

/// Returns whether an answer names only some rows of a record, such as the event that a player looks at.
bool LeavesOutRows(const json::value& named, const json::value& all)
{
    const size_t rows = named.is_array() ? named.get_array().size() : 1;
    return all.is_array() && rows < all.get_array().size();
}

}

// Of several changes of a key, the first has the value that the client knows.
void ClientCopy::Add(Ledger::Change change)
{
    if (std::ranges::find(unsent_, change.key, &Ledger::Change::key) == unsent_.end())
        unsent_.push_back(std::move(change));
}

void ClientCopy::NoteAnswer(const json::object& own)
{
    answered_.clear();
    for (const auto& [key, value] : own)
        if (const json::value* now = data_.if_contains(key))
            answered_.push_back({ std::string(key), *now });
}

json::object ClientCopy::Reply(json::object own, std::optional<int64_t> dayZero)
{
    json::object reply;
    for (Ledger::Change& change : std::exchange(unsent_, {})) {
        const json::value* now = data_.if_contains(change.key);
        if (!now || change.before == *now)
            continue;
        if (const json::value* named = own.if_contains(change.key); !named)
            reply[change.key] = Difference(change.key, change.before, *now);
        else if (LeavesOutRows(*named, *now))
            unsent_.push_back(std::move(change)); // for the next reply
    }
    // what has changed after the answer read it goes out with the next reply
    for (Ledger::Change& named : std::exchange(answered_, {})) {
        if (const json::value* now = data_.if_contains(named.key); now && named.before != *now)
            Add(std::move(named));
    }
    if (dayZero && std::exchange(sentDay_, *dayZero) != *dayZero)
        reply["dayZero"] = *dayZero;
    if (std::exchange(isNewDay_, false))
        reply["fisrtEveryTime"] = 1;
    for (auto& [name, value] : own)
        reply[name] = std::move(value);
    return reply;
}

void ClientCopy::NoteSent(const json::object& reply, int64_t now)
{
    for (const auto& [key, value] : reply)
        if (data_.contains(key))
            sentTimes_[std::string(key)] = now;
}

void ClientCopy::SendAgain(int64_t now)
{
    constexpr int64_t longest = 180; // seconds until a client notices that its connection is dead
    for (const auto& [key, at] : std::exchange(sentTimes_, {}))
        if (at >= now - longest && data_.contains(key)) {
            std::erase_if(unsent_, [&key](const Ledger::Change& change) { return change.key == key; });
            unsent_.push_back({ key, std::nullopt });
        }
    sentDay_ = -1; // the client may also have missed that a new day has begun
}

void ClientCopy::Rest()
{
    answered_.clear();
    for (Ledger::Change& change : unsent_)
        if (change.length > 0)
            change.before.reset();
}

}
