#include "features/guild/server/guilds.h"

#include "core/awards.h"
#include "data/base/dbhandle.h"
#include "data/guild/rows.h"
#include "data/player/rows.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "servers/levels.h"

// The dice game: the player guesses whether three dice show a high sum (more than ten) or a low one. Three equal dice bring an additional
// award, and so does each third win in a row.

namespace {

using guilds::Guild;
using server::Player;

constexpr int64_t stake = 3000, consolation = 300; // gold for a right and for a wrong guess

/// Returns a setting of the dice game, such as "EXTRA_COST", or "0" if it doesn't exist.
std::string Setting(std::string_view type)
{
    const auto row = DBH().SelectFirstDB<Base_guild_craps>("base_guild_craps", "type = ?", {}, { std::string(type) });
    return row ? row->value : "0";
}

/// Returns the player's record of the game, which is created if it is missing.
json::object& Own(Player& player)
{
    json::object& own = player.Record("user_craps");
    if (own.empty()) {
        const json::value name = player.Record("user")["name"];
        player.Record("user_craps") = { { "num", 0 }, { "win", 0 }, { "serialWin", 0 }, { "award", "" }, { "awardMax", 0 },
            { "extraNum", 0 }, { "awardToday", 0 }, { "name", name } };
    }
    return player.Record("user_craps");
}

/// Returns how often a member has played today, and what he has won. For residents, who are played by the server, the numbers are made up.
std::pair<int64_t, int64_t> Today(Player& member)
{
    if (!member.IsResident()) {
        const json::object& own = Own(member);
        return { values::LongIn(own, "num"), values::LongIn(own, "awardToday") };
    }
    const int64_t luck = (member.Uid() * 13 + member.DayZero() / 86'400) % 7, throws = luck % 4;
    return { throws, throws == 0 ? 0 : stake * (luck % 3) + consolation * (throws - std::min<int64_t>(throws, luck % 3)) };
}

/// Returns what each member has won today, and the most that a member has ever won in a day.
json::object Ranking(Player& player)
{
    Guild guild = Guild::Of(player);
    json::array list;
    for (Player& member : guild.Members()) {
        const auto [num, won] = Today(member);
        list.push_back({ { "name", member.All().at("user").at("name") }, { "awardToday", won }, { "num", num } });
    }
    std::ranges::stable_sort(list, std::greater(), [](const json::value& row) { return row.at("awardToday").to_number<int64_t>(); });
    json::object reply;
    json::object& best = guild.Notes("dice"); // the guild's record: the most that any member has won on a day
    if (const json::object& first = list.front().as_object(); values::LongIn(first, "awardToday") > values::LongIn(best, "awardMax"))
        best = { { "name", first.at("name") }, { "awardMax", first.at("awardToday") } };
    if (values::LongIn(best, "awardMax") > 0)
        reply["rankMax"] = best;
    reply["rankList"] = std::move(list);
    return reply;
}

/// Throws three dice, and pays more if the player has guessed whether their sum is above 10. Three equal dice and every third win in a row
/// bring extra awards.
json::object Bet(Player& player, const json::object& params)
{
    const json::object before = Own(player);
    const int64_t allowed = values::ParseLong(Setting("CRAPS_TIMES")) + values::LongIn(before, "extraNum");
    if (values::LongIn(before, "num") >= allowed)
        throw server::Refusal({ "No guesses left today.", "今日竞猜次数已用完" });
    std::array<int32_t, 3> dice {};
    for (int32_t& die : dice)
        die = player.Chance().Between(1, 6);
    const int32_t total = dice[0] + dice[1] + dice[2];
    const bool isTriple = dice[0] == dice[1] && dice[1] == dice[2], isBig = total > 10;
    const bool isWin = isBig == (values::ParsedInt(params.at("bet")) == 1);
    const int64_t streak = isWin ? values::LongIn(before, "serialWin") + 1 : 0, gold = isWin ? stake : consolation;
    const std::string won = guilds::Give(player, fmt::format("gold:{},consCoin:{}", gold, isWin ? 10 : 2)),
                      triple = isTriple ? guilds::Give(player, "consCoin:30") : "",
                      series = streak > 0 && streak % 3 == 0 ? guilds::Give(player, "devote:20,gexp:100") : "";
    std::vector<std::string> all { won, triple, series };
    std::erase(all, "");
    const std::string given = values::Join(all);
    json::object& own = Own(player);
    own["num"] = values::LongIn(before, "num") + 1;
    own["win"] = values::LongIn(before, "win") + (isWin ? 1 : 0);
    own["serialWin"] = streak;
    own["award"] = SumAwards(fmt::format("{},{}", values::TextForm(before.at("award")), given));
    own["awardToday"] = values::LongIn(before, "awardToday") + gold;
    own["awardMax"] = std::max(values::LongIn(before, "awardMax"), values::LongIn(before, "awardToday") + gold);
    guilds::Count(player, guilds::Activity::Guess);
    json::object reply = Ranking(player);
    // cAward, dAward, eAward: for the guess, for three equal dice, and for the series of wins
    for (auto& [key, value] : json::object { { "craps", values::Join(dice) }, { "isWin", isWin ? 1 : 0 }, { "isDice", isTriple ? 1 : 0 },
             { "isBig", isBig ? 1 : 0 }, { "total", total }, { "cAward", won }, { "dAward", triple }, { "eAward", series } })
        reply[key] = value;
    return reply;
}

const server::Answers answers {
    { "Guild_craps.initCrops", "",
        [](Player& player, const json::object&) {
            json::object reply = Ranking(player);
            reply["user_craps"] = Own(player);
            return reply;
        } },
    { "Guild_craps.betCrops", "bet 0-1", Bet },
    { "Guild_craps.addCropsNum", "",
        [](Player& player, const json::object&) -> json::object {
            Guild::Of(player); // throws if the player has just been removed from the guild, before anything is paid
            server::RequireRight(player, &Base_vip::crapsNum, values::LongIn(Own(player), "extraNum"),
                { "No more guesses can be bought today.", "今日购买次数已用完" });
            const std::string costs = Setting("EXTRA_COST");
            player.Take(values::Entry(costs, 0));
            json::object& own = Own(player);
            own["extraNum"] = values::LongIn(own, "extraNum") + 1;
            return {};
        } },
};

const server::Daily newDay("guild.dice", [](Player& player) {
    if (player.IsResident())
        return;
    json::object& own = Own(player);
    own["num"] = 0;
    own["extraNum"] = 0;
    own["awardToday"] = 0;
    own["award"] = "";
});

}
