#include "features/guild/server/guilds.h"

#include "data/base/dbhandle.h"
#include "data/guild/records.h"
#include "data/guild/rows.h"
#include "features/guild/model/guildrules.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"

// Requests for the guild's fields of research ("sciences"), to which members donate, and for the members' personal researches.

namespace {

using namespace guilds;
using server::Refusal;

constexpr int32_t perGift = 100; // the experience that a field gains for one donation
constexpr std::string_view thanks = "consCoin:30,devote:30,gexp:100,strength:20"; // the award for a donation
constexpr size_t mostGifts = 50; // the number of donations that the log keeps

/// Reads a list of numbers, with one for each field of research, from a text field of the guild. It is filled up with zeros.
std::vector<int32_t> Numbers(Guild& guild, const char* field, size_t least)
{
    std::vector<int32_t> numbers = values::Numbers(guild.Text(field));
    numbers.resize(std::max(numbers.size(), least));
    return numbers;
}

/// Returns how many pictures the guild's emblem can have.
int64_t Pictures(const Guild& guild)
{
    User_guild record;
    record.SetData(guild.Record());
    const auto parts = DBH().SelectDB<Base_guildIcon>("base_guild_icon", fmt::format("icon_type={}", int32_t(GuildRules::Picture)));
    return std::ranges::count_if(parts, [&](const auto& part) { return GuildRules::IsUnlocked(*part, &record); });
}

/// Returns the log of donations, the latest first.
json::array& Gifts(Guild& guild) { return values::AsList(guild.Notes("science")["gifts"]); }

/// Adds a donation to one of the guild's fields of research, which gains a level when it has enough experience.
json::object Donate(Player& player, const json::object& params)
{
    Guild guild = Guild::Of(player);
    const auto science = DBH().GetBaseData<Base_guild_science>(values::ParsedInt(params.at("id")));
    if (!science)
        throw Refusal({ "The guild has no such research.", "没有这项科技" });
    const size_t place = size_t(science->id) - 1;
    std::vector<int32_t> levels = Numbers(guild, "slv", place + 1), experience = Numbers(guild, "sexp", place + 1);
    const size_t next = size_t(levels[place]) + 1;
    if (next >= science->ListExp().size())
        throw Refusal({ "This research has reached its highest level.", "该公会科技已满级" });
    if (guild.Number("lv") < values::ParseInt(science->ListGuildLv().at(next)))
        throw Refusal({ "The guild's level is too low.", "公会等级不足" });
    player.Take(science->cost);
    experience[place] += perGift;
    if (const int32_t needed = values::ParseInt(science->ListExp()[next]); experience[place] >= needed) {
        experience[place] -= needed;
        ++levels[place];
        guild.WriteScience(science->id, levels[place]);
    }
    const int64_t pictures = Pictures(guild);
    guild.Record()["slv"] = values::Join(levels);
    if (Pictures(guild) > pictures)
        guild.Record()["newicon"] = true;
    guild.Record()["sexp"] = values::Join(experience);
    json::array& gifts = Gifts(guild);
    gifts.insert(gifts.begin(),
        json::object {
            { "uid", player.Uid() }, { "name", player.Record("user")["name"] }, { "science", science->id }, { "time", player.Now() } });
    if (gifts.size() > mostGifts)
        gifts.resize(mostGifts);
    Count(player, Activity::Science);
    Give(player, thanks);
    guild.Tell();
    return {};
}

/// Returns the log of donations.
json::object ShowGifts(Player& player, const json::object&)
{
    Guild guild = Guild::Of(player);
    json::array lines = Gifts(guild);
    for (json::value& each : lines) {
        json::object& gift = each.as_object();
        const json::value* id = gift.if_contains("science");
        const auto science = id ? DBH().GetBaseData<Base_guild_science>(values::ParsedInt(*id)) : nullptr;
        // The science's name must be in the language of the current player. Lines from versions before 2026-12-27 contain the name itself.
        if (science)
            gift
                = { { "content",
                        fmt::format("{},{},{},{}", values::TextForm(gift["uid"]), values::TextForm(gift["name"]), science->name, perGift) },
                      { "time", gift["time"] } };
    }
    return { { "sciencelogs", std::move(lines) } };
}

/// Raises one of the player's personal researches by a level.
json::object Study(Player& player, const json::object& params)
{
    Guild guild = Guild::Of(player);
    std::vector<int32_t> levels = values::Numbers(values::TextForm(player.Record("user")["plv"]));
    const auto index = static_cast<size_t>(values::ParsedLong(params.at("index")));
    if (index >= levels.size())
        throw Refusal({ "There is no such research.", "没有这项研究" });
    const auto next = DBH().SelectFirstDB<Base_science_person_lv>("base_science_person_lv", fmt::format("lv={}", levels[index] + 1));
    if (!next)
        throw Refusal({ "This study has reached its highest level.", "该项研究已满级" });
    if (guild.Number("lv") < next->guildLv)
        throw Refusal({ "The guild's level is too low.", "公会等级不足" });
    player.Take(next->cost);
    ++levels[index];
    player.Record("user")["plv"] = values::Join(levels);
    return {};
}

constexpr int64_t dailyStrength = 200; // the strength that each player gets for personal researches

const server::Share research("guild.research", [](Player& player) {
    const size_t count = DBH().SelectDB<Base_science_person>("base_science_person").size();
    player.Record("user")["plv"] = values::Join(std::vector(count, player.HasHeadStart() ? 2 : 0));
    player.Record("user")["strength"] = player.HasHeadStart() ? 5 * dailyStrength : dailyStrength;
});
const server::Daily strength(
    "guild.research", [](Player& player) { player.Record("user")["strength"] = player.Has("strength") + dailyStrength; });

const server::Answers answers { { "Guild.donation", "id number", Donate }, { "Guild.scienceLog", "", ShowGifts },
    { "Guild.updatePlv", "index number", Study } };

}
