#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "servers/game.h"
#include "servers/levels.h"
#include "servers/registry.h"

// How the texts of awards and costs change what a player has.

namespace server {

namespace {

/// One entry of an award text: "i_1001:5" is five of item 1001, "gold:20" twenty of a currency.
struct Entry {
    std::string code;
    int32_t id = 0;
    int64_t count = 1;
};

/// Reads a number from an award text, which a client may have sent. The limit lets features multiply counts by a price without an overflow.
int64_t Number(std::string_view text, int64_t most)
{
    const auto number = values::FindNumber<int64_t>(text);
    if (!number)
        throw std::invalid_argument(fmt::format("\"{}\" in an award is no number", text));
    if (*number < 0 || *number > most)
        throw Refusal({ "The number {} is out of range.", "数量{}超出范围" }, "err1", *number);
    return *number;
}

/// Reads an entry such as "gold:100" or "i_1001:5".
Entry ReadEntry(std::string_view text)
{
    Entry entry;
    if (const size_t colon = text.find(':'); colon != text.npos) {
        entry.count = Number(text.substr(colon + 1), 1'000'000'000'000);
        text = text.substr(0, colon);
    }
    const size_t line = text.find('_');
    entry.code = text.substr(0, line);
    if (line != text.npos)
        entry.id = static_cast<int32_t>(Number(text.substr(line + 1, text.find('_', line + 1) - line - 1), INT32_MAX));
    return entry;
}

/// Reads an entry for a player. Cards ("pf:5") and fuel ("wh") without an id are for the current main role.
Entry ReadEntry(const Player& player, std::string_view text)
{
    Entry entry = ReadEntry(text);
    if (!entry.id && (entry.code == "pf" || entry.code == "wh"))
        entry.id = static_cast<int32_t>(player.All().at("user").at("roleId").to_number<int64_t>());
    return entry;
}

std::vector<Entry> ReadEntries(const Player& player, std::string_view text)
{
    std::vector<Entry> entries;
    while (!text.empty()) {
        const size_t comma = text.find(',');
        if (comma != 0)
            entries.push_back(ReadEntry(player, text.substr(0, comma)));
        text = comma == text.npos ? "" : text.substr(comma + 1);
    }
    return entries;
}

/// Returns how things with an id are stored. Currencies have no id, and aren't stored by any feature.
const Registry::Kind& KindOf(const Entry& entry)
{
    const auto& kinds = Known().goods;
    const auto kind = kinds.find(entry.id ? entry.code : "");
    if (kind == kinds.end())
        throw std::invalid_argument(fmt::format("no feature keeps awards of the code \"{}\"", entry.code));
    return kind->second;
}

/// Returns how much the player has of what the entry names. The entry's own count doesn't matter.
int64_t Count(const Player& player, const Entry& entry)
{
    if (entry.id)
        return KindOf(entry).count(player, entry.id);
    const json::value* count = player.Record("user").if_contains(entry.code);
    return count && count->is_int64() ? count->get_int64() : 0;
}

/// Returns how much of a currency a player may have. Clients store only gold, pearls and badges in 64 bits. With more of anything else they
/// couldn't read the player's record, and other players can increase some values, such as flowers.
int64_t MostOf(std::string_view currency)
{
    constexpr int64_t most = 1'000'000'000'000'000;
    return currency == "gold" || currency == "spar" || currency == "badge" ? most : INT32_MAX;
}

/// Adds `change` to what the player has of the thing that the entry names, or takes it away if it is negative.
void Change(Player& player, const Entry& entry, int64_t change)
{
    if (entry.code == "exp" && !entry.id)
        GainExperience(player, change);
    else if (!entry.id)
        player.Record("user")[entry.code] = std::min(Count(player, entry) + change, MostOf(entry.code));
    else
        KindOf(entry).change(player, entry.id, change);
}

/// Returns a refusal that says what the player has too little of. Some requests are sent without comparing the price first, and what they
/// ask for costs gold or pearls.
Refusal Lacking(const Entry& entry)
{
    if (entry.code == "gold")
        return Refusal({ "Not enough gold.", "金币不足" });
    if (entry.code == "spar")
        return Refusal({ "Not enough pearls.", "明珠不足" });
    return Refusal({ "You can't afford this.", "所需的物品不足" });
}

const Goods items("i", "user_item", "iid"); // empty stacks stay in the data: the client removes them

}

std::string Player::Give(std::string_view awards)
{
    std::vector<std::string> given;
    for (std::string& text : values::Split(awards)) {
        const Entry entry = ReadEntry(*this, text);
        const auto* instead = entry.id ? &KindOf(entry).instead : nullptr;
        const std::string other = instead && *instead ? (*instead)(*this, entry.id, entry.count) : "";
        if (!other.empty()) {
            given.push_back(Give(other));
        } else {
            Change(*this, entry, entry.count);
            given.push_back(std::move(text));
        }
    }
    return values::Join(given);
}

void Player::Take(std::string_view costs)
{
    const std::vector<Entry> entries = ReadEntries(*this, costs);
    const auto check = [this](const Entry& entry) {
        if (Count(*this, entry) < entry.count)
            throw Lacking(entry);
    };
    std::ranges::for_each(entries, check); // checked before anything is taken, as an answer may catch the refusal and continue
    for (const Entry& entry : entries) {
        check(entry); // checked again, as the text may name the same thing twice
        Change(*this, entry, -entry.count);
        if (!entry.id)
            Did("spend " + entry.code, entry.count);
    }
}

int64_t Player::Has(std::string_view head) const
{
    Asked* before = AskedBefore();
    if (before)
        for (const auto& [currency, count] : before->currencies)
            if (currency == head)
                return count;
    const Entry entry = ReadEntry(*this, head);
    const int64_t count = Count(*this, entry);
    if (before && entry.id == 0)
        before->currencies.emplace_back(head, count);
    return count;
}

}
