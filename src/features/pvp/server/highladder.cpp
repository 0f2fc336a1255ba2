#include "battle/net/battlekind.h"
#include "features/pvp/server/leftmatch.h"
#include "features/pvp/server/rivals.h"
#include "platform/values/numbers.h"
#include "servers/greeting.h"
#include "servers/matches.h"
#include "servers/unclaimed.h"

#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/dungeons/fightsofaday.h"
#include "data/heroes/rows.h"
#include "data/player/rows.h"
#include "data/pvp/rows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/utf8.h"

// The high ladder on the server. Points count for a season, and each day there are prizes for fighting and winning.

namespace {

using server::Player;

constexpr int32_t lowest = 1000;

/// Returns when the season ends that runs at this time. The table of the ladder's settings has its length in days.
int64_t SeasonEnd(int64_t now)
{
    const int64_t season = int64_t(std::max(1, Rows<Base_ladder_high_add>().All().front()->SeasonReset)) * 86'400;
    return (now / season + 1) * season;
}

/// Returns the level that belongs to this number of points.
Ptr<Base_ladder_high> LevelOf(int64_t points)
{
    Ptr<Base_ladder_high> level;
    for (const auto& row : Rows<Base_ladder_high>().All())
        if (!level || points >= values::Numbers(row->CRange).at(0))
            level = row;
    return level;
}

/// Returns the player's record on the ladder. A new record begins with the lowest number of points; residents (players whom the server
/// plays) get more for their level, and players who begin in the middle of the game have fought some matches already.
json::object& Standing(Player& player)
{
    json::object& mine = player.Record("highladder");
    if (!mine.contains("highCount")) {
        const json::object& user = player.All().at("user").as_object();
        const int64_t points = player.IsResident() ? lowest + player.FirstLevel() * 50 : player.HasHeadStart() ? 2320 : lowest;
        const bool isOld = player.HasHeadStart() && !player.IsResident();
        mine = { { "challengesNumber", isOld ? 5 : 0 }, { "uid", player.Uid() }, { "lv", user.at("lv") }, { "vip", player.Has("vip") },
            { "name", user.at("name") }, { "highCount", points }, { "gametimes", isOld ? 14 : 0 }, { "winReward_num", 0 },
            { "gameReward_num", 0 }, { "seasonReward_num", 0 }, { "winReward", "" }, { "battlelog", "" },
            { "gameReward", isOld ? "gold:10000" : "" }, { "highLv", LevelOf(points)->level }, { "wintimes", isOld ? 2 : 0 },
            { "allWins", isOld ? 9 : 0 }, { "battleBreak", 0 }, { "seasonReward", "" }, { "zoneid", 1 }, { "zoneid2", 1 } };
    }
    if (json::object& notes = player.Notes("highladder"); !notes.contains("end"))
        notes["end"] = SeasonEnd(player.Now());
    return mine;
}

/// Players who begin with some progress have a place on the ladder at once, all others after their first visit.
const server::Share ladder("highladder", [](Player& player) {
    if (player.HasHeadStart())
        Standing(player);
});

constexpr auto received = "SeasonReceive";

/// Ends the time in which a prize can be claimed. A prize that the player has earned but not claimed is sent by mail.
void Release(Player& player, std::string_view reward)
{
    const std::string waiting(std::exchange(Standing(player)[reward], "").as_string());
    if (waiting != received)
        server::SendUnclaimed(player, { "Ladder", "天梯赛" }, waiting);
}

/// Runs each day: sends the daily prizes that the player hasn't claimed, and renews the matches.
const server::Daily newDay("highladder", [](Player& player) {
    Release(player, "gameReward");
    Release(player, "winReward");
    for (const char* number : { "challengesNumber", "wintimes", "winReward_num", "gameReward_num" })
        Standing(player)[number] = 0;
});

/// Ends the player's season if its time is over. The prize depends on the last level. Half of the points above the lowest number are lost.
void Settle(Player& player)
{
    Standing(player); // This call also stores when the season ends, if that isn't known yet.
    if (player.Now() < player.Notes("highladder")["end"].to_number<int64_t>())
        return;
    json::object& mine = Standing(player);
    json::object& notes = player.Notes("highladder");
    notes["end"] = SeasonEnd(player.Now());
    const int64_t points = mine["highCount"].to_number<int64_t>();
    const bool hasFought = mine["gametimes"].to_number<int64_t>() > 0;
    notes["old"] = hasFought ? points : 0; // 0 leaves the player out of the last season's ranking
    // An unclaimed prize is sent only when a new one takes its place: the letter could expire while the player is away.
    if (hasFought || mine["seasonReward"] == received) {
        Release(player, "seasonReward");
        mine["seasonReward"] = hasFought ? LevelOf(points)->SeasonReward : "";
    }
    mine["highCount"] = lowest + (points - lowest) / 2;
    mine["highLv"] = LevelOf(mine["highCount"].to_number<int64_t>())->level;
    mine["gametimes"] = 0;
    mine["allWins"] = 0;
}

/// Calls Settle as soon as the season has ended, so that the player gets a red dot for the prize.
void SettleInTime(Player& player)
{
    const json::object& notes = std::as_const(player).Notes("highladder");
    if (notes.contains("end") && values::LongIn(notes, "end") <= player.Now())
        Settle(player);
}
/// Calls SettleInTime before and after each request of the player.
const server::InTime seasons(SettleInTime);

/// Returns the points that a match brings or costs. A victory over a stronger team brings more, and a defeat by a weaker one costs more,
/// but at least one point.
int64_t Worth(int64_t own, int64_t enemy, bool isWon)
{
    constexpr int64_t usual = 25, most = 15;
    const int64_t more = own > 0 ? std::clamp<int64_t>((enemy - own) * most / own, -most, most) : 0;
    return isWon ? usual + more : std::min<int64_t>(-1, -usual + most + more);
}

/// Updates the player's season after a match, and returns by how much the points have changed. They never fall below the lowest number.
int64_t Count(Player& player, const matches::Result& match, int64_t change)
{
    player.Did("ladder match");
    json::object& mine = Standing(player);
    const auto add
        = [&mine](const char* name, int64_t by) { return (mine[name] = mine[name].to_number<int64_t>() + by).to_number<int64_t>(); };
    const int64_t before = mine["highCount"].to_number<int64_t>(), points = std::max<int64_t>(lowest, before + change);
    const auto level = LevelOf(points);
    mine["highCount"] = points;
    mine["highLv"] = level->level;
    add("gametimes", 1);
    // A match that the player has left may count as one more than a day allows.
    const int64_t fights = std::min<int64_t>(FightsOfADay::HighLadder, add("challengesNumber", match.isOfToday ? 1 : 0));
    mine["challengesNumber"] = fights;
    // Stores the reward of the present level, which may change before it is claimed.
    if (fights >= level->GameRewardTerm && mine["gameReward_num"] == 0 && mine["gameReward"] == "")
        mine["gameReward"] = level->GameReward;
    if (match.isWon) {
        add("allWins", 1);
        if (add("wintimes", 1) >= level->WinRewardTerm && mine["winReward_num"] == 0 && mine["winReward"] == "")
            mine["winReward"] = level->WinReward;
    }
    return points - before;
}

/// Adds a match to the player's records. `enemy` describes the opponent with the keys of the client's request that ends a match.
void Log(Player& player, const json::object& enemy, bool isWon, int64_t change)
{
    const auto text = [&enemy](const char* key) { return values::Widened(values::TextIn(enemy, key, "0"), "|"); };
    json::object& mine = Standing(player);
    auto log = values::Split(mine["battlelog"].as_string(), '|');
    log.push_back(fmt::format("{},{},{},{},{},{},{}", text("EnemyLv"), text("EnemyPic"), text("EnemyName"), text("EnemyFight"),
        player.Now(), std::abs(change),
        isWon            ? 1
            : change < 0 ? 2
                         : 0));
    if (log.size() > 20)
        log.erase(log.begin());
    mine["battlelog"] = values::Join(log, "|");
}

/// Adds the opponent's level, name, picture and power to the data for Log. This is the power of all heroes, not only of those who fight.
void Describe(json::object& enemy, const Player& other)
{
    const json::object& user = other.All().at("user").as_object();
    enemy["EnemyLv"] = user.at("lv");
    enemy["EnemyName"] = user.at("name");
    enemy["EnemyFight"] = user.at("fight");
    const auto role = DBH().SelectFirstDB<Base_pet>("base_pet", "id=?", "", { user.at("roleId") });
    enemy["EnemyPic"] = role ? role->urlPic : "";
}

/// Counts a match by the power of both teams, and adds it to the player's records. Returns by how much the points have changed.
int64_t CountAndLog(Player& player, const matches::Result& match, const matches::Team& team, json::object enemy)
{
    const int64_t change = Count(player, match, Worth(team.power, team.enemyPower, match.isWon));
    if (team.enemyPower > 0)
        enemy["EnemyFight"] = team.enemyPower;
    if (enemy.contains("EnemyName")) // Without a name, the opponent left while the battle was being loaded, and can't be recorded.
        Log(player, enemy, match.isWon, change);
    return change;
}

/// Counts a match whose result the player doesn't see, and sends the result by mail.
const matches::WhenDuelLeft left(matches::rounds, [](Player& player, const matches::LeftDuel& match) {
    json::object enemy;
    if (match.other)
        Describe(enemy, *match.other);
    const int64_t change = CountAndLog(player, match, match.team, std::move(enemy));
    leftmatch::Report(player, { "Ladder", "天梯赛" }, match.isWon, change);
});

/// Returns the player's season. Before that, ends a match that the player has left, and a season whose time is over.
json::object Open(Player& player, const json::object&)
{
    if (!matches::GoesOn(player, matches::rounds))
        matches::EndLeftDuel(player, matches::rounds);
    Settle(player);
    return { { "highladder", Standing(player) }, { "MaxChallengesNumber", FightsOfADay::HighLadder },
        { "SeasonReset", player.Notes("highladder")["end"] }, { "SeasonRewardTerm", 1 }, { "BubbleTxt", "pvp/bubble" } };
}

/// Returns a row of the ranking.
json::object Line(Player& player, int64_t place, int64_t points)
{
    const json::object& user = player.All().at("user").as_object();
    return { { "ranking", place }, { "uid", player.Uid() }, { "name", user.at("name") }, { "zoneid", 1 }, { "lv", user.at("lv") },
        { "roleId", user.at("roleId") }, { "fight", user.at("fight") }, { "highLv", LevelOf(points)->level }, { "highCount", points } };
}

/// Returns the best fifty players of this season or the last one, and the player's own row.
std::pair<json::array, json::object> Ranking(Player& player, bool isOld)
{
    std::vector<std::pair<int64_t, int32_t>> all;
    for (Player& each : player.Everybody()) {
        if (!each.IsResident()) // A season also ends for players who are offline.
            SettleInTime(each);
        const json::object& standing = std::as_const(each).Record("highladder");
        const int64_t now = standing.contains("highCount") ? values::LongIn(standing, "highCount")
            : each.IsResident()                            ? lowest + each.FirstLevel() * 50
                                                           : 0;
        const json::value* old = isOld ? std::as_const(each).Notes("highladder").if_contains("old") : nullptr;
        const int64_t points = !isOld ? now : old ? old->to_number<int64_t>() : each.IsResident() ? now + each.Uid() % 7 * 40 : 0;
        if (points > 0)
            all.emplace_back(points, each.Uid());
    }
    std::ranges::sort(all, std::greater());
    json::array list;
    json::object own = Line(player, /*place=*/0, lowest);
    if (isOld)
        own["name"] = "";
    constexpr size_t shown = 50;
    for (size_t i = 0; i < all.size(); ++i) {
        const auto& [points, uid] = all[i];
        if (i >= shown && uid != player.Uid())
            continue;
        json::object line = Line(player.Other(uid), int64_t(i) + 1, points);
        if (uid == player.Uid())
            own = line;
        if (i < shown)
            list.push_back(std::move(line));
    }
    return { list, own };
}

/// Returns the rankings of this season and the last one, each with the player's own row.
json::object OpenRank(Player& player, const json::object&)
{
    const auto [now, own] = Ranking(player, /*isOld=*/false);
    const auto [old, oldOwn] = Ranking(player, /*isOld=*/true);
    return { { "myRank", own }, { "myOldRank", oldOwn }, { "list", now }, { "oldlist", old } };
}

/// Claims a reward: 0 for matches, 1 for victories, 2 for the season.
json::object GetReward(Player& player, const json::object& params)
{
    constexpr std::array names { "gameReward", "winReward", "seasonReward" };
    const auto type = params.at("type").to_number<size_t>();
    json::object& mine = Standing(player);
    const std::string reward(mine[names.at(type)].as_string());
    if (reward.empty() || reward == received)
        throw server::Refusal({ "Nothing is waiting for you.", "没有可领取的内容" });
    mine[names[type]] = type == 2 ? received : "";
    mine[fmt::format("{}_num", names[type])] = 1;
    return { { "addWards", player.Give(reward) } };
}

/// Throws a Refusal if the player has no matches left today.
void CheckFights(Player& player)
{
    if (Standing(player)["challengesNumber"].to_number<int64_t>() >= FightsOfADay::HighLadder)
        throw server::Refusal({ "No matches are left today.", "今日匹配次数已用完" });
}

/// Ends a match, and returns the player's points and how they have changed.
json::object EndMatch(Player& player, const json::object& params)
{
    const std::optional match = matches::EndWithReport(player, matches::rounds, params.at("win"));
    if (!match)
        return { { "ok", 1 }, { "highCount", Standing(player)["highCount"] }, { "changeCount", 0 } };
    matches::Team team = matches::TeamOf(player, matches::rounds);
    // The client may send a wrong power, for example if a player changes clothes as the match begins. So it counts only if the battle
    // server hasn't reported any, or if there was none.
    if (team.power <= 0) {
        team.power = values::LongIn(params, "OwnFight");
        team.enemyPower = values::LongIn(params, "EnemyFight");
    }
    json::object enemy = params;
    if (const json::value* uid = params.if_contains("EnemyUID"); uid && !values::Text(*uid).empty())
        Describe(enemy, player.Other(*uid));
    const int64_t change = CountAndLog(player, *match, team, std::move(enemy));
    return { { "ok", 1 }, { "highCount", Standing(player)["highCount"] }, { "changeCount", change } };
}

/// Returns the heroes of the player's line-up for the ladder, or the strongest ones if it is empty.
json::array Team(const Player& player)
{
    const auto most = size_t(M::Battle::RoomBattleKind::Of(matches::rounds).heroes);
    json::array team;
    const json::value* places = player.Record("user").if_contains("tiantiFormation");
    for (const std::string& pid : values::Split(places && places->is_string() ? places->get_string() : "")) {
        if (pid != "0" && team.size() < most && player.HasRow("user_pet", values::ParseInt(pid), "pid"))
            team.push_back(player.Row("user_pet", values::ParseInt(pid), "pid"));
    }
    if (!team.empty())
        return team;
    team = player.Card().at("pets").as_array();
    if (team.size() > most)
        team.resize(most);
    return team;
}

/// If the player buys a match, one match fewer counts as fought today.
const server::Watch bought("attempt LadderCompetition", [](Player& player, const server::Deed&) {
    json::object& mine = Standing(player);
    mine["challengesNumber"] = mine["challengesNumber"].to_number<int64_t>() - 1;
});

const server::Answers answers {
    { "LadderHigh.open", "", Open },
    { "LadderHigh.openRank", "", OpenRank },
    { "LadderHigh.randStart", "",
        [](Player& player, const json::object&) -> json::object {
            matches::EndLeftDuel(player, matches::rounds);
            CheckFights(player);
            return { { "pets", Team(player) } };
        } },
    { "LadderHigh.GetRobotPet", "known? list",
        [](Player& player, const json::object& params) -> json::object {
            CheckFights(player);
            return { { "player", rivals::Nearest(player, params) } };
        } },
    { "LadderHigh.getReward", "type 0-2", GetReward },
    { "LadderHigh.battleBegin", "unique_code? text 128",
        [](Player& player, const json::object& params) -> json::object {
            matches::EndLeftDuel(player, matches::rounds);
            CheckFights(player);
            matches::Begin(player, matches::rounds, params);
            return { { "ok", 1 }, { "FT", 1 } }; // "FT": the fight's number, which the client sends back
        } },
    { "LadderHigh.endBattle",
        "win 0-2, changeCount? -1000-1000, EnemyUID? text, EnemyLv? number, EnemyPic? text, EnemyName? text, EnemyFight? number, "
        "OwnFight? number",
        EndMatch },
};

}
