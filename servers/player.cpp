#include "servers/game.h"
#include "servers/registry.h"

#include <charconv>

namespace server {

namespace {

bool Is(const json::value& row, std::string_view column, int64_t id)
{
    const json::value* value = row.as_object().if_contains(column);
    return value && value->is_int64() && value->as_int64() == id;
}

/// One entry of an award text: "i_1001:5" is five of item 1001, "gold:20" twenty of a currency.
struct Entry {
    std::string code;
    int32_t id = 0;
    int64_t count = 1;
};

int64_t Number(std::string_view text)
{
    int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size())
        throw std::invalid_argument(fmt::format("\"{}\" in an award is no number", text));
    return number;
}

Entry ReadEntry(std::string_view text)
{
    Entry entry;
    if (const size_t colon = text.find(':'); colon != text.npos) {
        entry.count = Number(text.substr(colon + 1));
        text = text.substr(0, colon);
    }
    const size_t line = text.find('_');
    entry.code = text.substr(0, line);
    if (line != text.npos)
        entry.id = static_cast<int32_t>(Number(text.substr(line + 1, text.find('_', line + 1) - line - 1)));
    return entry;
}

std::vector<Entry> ReadEntries(std::string_view text)
{
    std::vector<Entry> entries;
    while (!text.empty()) {
        const size_t comma = text.find(',');
        if (comma != 0)
            entries.push_back(ReadEntry(text.substr(0, comma)));
        text = comma == text.npos ? "" : text.substr(comma + 1);
    }
    return entries;
}

const Registry::Kind& KindOf(const Entry& entry)
{
    const auto& kinds = Known().goods;
    const auto kind = kinds.find(entry.id ? entry.code : "");
    if (kind == kinds.end())
        throw std::invalid_argument(fmt::format("no feature keeps awards of the code \"{}\"", entry.code));
    return kind->second;
}

int64_t Count(Player& player, const Entry& entry)
{
    if (!entry.id)
        return player.Record("user")[entry.code].is_int64() ? player.Record("user")[entry.code].as_int64() : 0;
    return KindOf(entry).count(player, entry.id);
}

void Change(Player& player, const Entry& entry, int64_t change)
{
    if (!entry.id)
        player.Record("user")[entry.code] = Count(player, entry) + change;
    else
        KindOf(entry).change(player, entry.id, change);
}

const Goods items("i", "user_item", "iid"); // the client drops a stack of 0

}

json::object& Player::Record(std::string_view key)
{
    json::value& record = kept_.state[key];
    return record.is_object() ? record.get_object() : record.emplace_object();
}

json::array& Player::Rows(std::string_view key)
{
    json::value& rows = kept_.state[key];
    return rows.is_array() ? rows.get_array() : rows.emplace_array();
}

json::object& Player::Row(std::string_view key, int64_t id, std::string_view column)
{
    for (json::value& row : Rows(key))
        if (Is(row, column, id))
            return row.get_object();
    throw Refusal(fmt::format("There is no {} {}.", key, id));
}

bool Player::HasRow(std::string_view key, int64_t id, std::string_view column)
{
    return std::ranges::any_of(Rows(key), [&](const json::value& row) { return Is(row, column, id); });
}

json::object& Player::Add(std::string_view key, json::object row)
{
    if (!row.contains("id"))
        row["id"] = ++kept_.lastId;
    if (!row.contains("uid"))
        row["uid"] = uid_;
    return Rows(key).emplace_back(std::move(row)).get_object();
}

void Player::Remove(std::string_view key, int64_t id, std::string_view column)
{
    json::array& rows = Rows(key);
    for (auto row = rows.begin(); row != rows.end(); ++row)
        if (Is(*row, column, id)) {
            rows.erase(row);
            return;
        }
}

json::object& Player::Notes(std::string_view feature)
{
    json::value& notes = kept_.notes[feature];
    return notes.is_object() ? notes.get_object() : notes.emplace_object();
}

std::string Player::Give(std::string_view awards)
{
    for (const Entry& entry : ReadEntries(awards))
        Change(*this, entry, entry.count);
    return std::string(awards);
}

void Player::Take(std::string_view costs)
{
    const auto entries = ReadEntries(costs);
    for (const Entry& entry : entries)
        if (Count(*this, entry) < entry.count)
            throw Refusal("You do not have enough of what this costs.");
    for (const Entry& entry : entries)
        Change(*this, entry, -entry.count);
}

int64_t Player::Has(std::string_view head) { return Count(*this, ReadEntry(head)); }

void Player::Push(std::string name, json::object content) { messages_.push_back({ std::move(name), std::move(content) }); }

void Player::PushToOthers(std::string name, json::object content) { messages_.push_back({ std::move(name), std::move(content), true }); }

int64_t Player::DayZero() const
{
    constexpr int64_t day = 86'400, timeZone = 8 * 3600; // the client's own before it hears of another
    return (now_ + timeZone) / day * day - timeZone;
}

void Player::TakeShares()
{
    for (const auto& [feature, give] : Known().shares)
        if (kept_.shares.insert(feature).second)
            give(*this);
}

}
