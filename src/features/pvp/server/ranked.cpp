#include "features/pvp/server/leftmatch.h"
#include "features/pvp/server/rivals.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "servers/greeting.h"
#include "servers/matches.h"
#include "servers/speaker.h"
#include "servers/unclaimed.h"

#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/dungeons/fightsofaday.h"
#include "data/equipment/rows.h"
#include "data/heroes/rows.h"
#include "data/pvp/rows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"

// Ranked matches on the server. Points raise the player's level, lost matches lower it, and several victories in a row bring more points.

namespace {

using server::Player;

/// Returns the length of a season in seconds. The table of the settings for ranked matches has it in days.
int64_t Season() { return int64_t(std::max(1, Rows<Base_matching_add>().All().front()->seasonReset)) * 86'400; }

Ptr<Base_matching> LevelOf(int64_t id)
{
    return Rows<Base_matching>().First([id](const Base_matching& row) { return row.lvId == id; });
}

int64_t Number(const json::object& from, std::string_view key) { return from.at(key).to_number<int64_t>(); }

/// Returns the level of a resident (simulated player) who hasn't fought yet.
int64_t FirstLevel(Player& player) { return std::min(15, 1 + player.FirstLevel() / 6); }

/// Returns the player's record of ranked matches. If a new season has begun, closes the last one first: the player gets its reward and
/// loses a level.
json::object& Standing(Player& player)
{
    json::object& mine = player.Notes("ranked");
    const int64_t mark = player.Now() / Season();
    if (!mine.contains("matchLv"))
        mine = { { "uid", player.Uid() }, { "zoneid", 1 }, { "consVictory", 0 }, { "history_victory", 0 }, { "victoryTime", 0 },
            { "seasonReward", "" }, { "seasonWinReward", "" }, { "showScore", player.IsResident() ? player.Uid() % 5 : 0 },
            { "matchLv",
                player.IsResident()         ? FirstLevel(player)
                    : player.HasHeadStart() ? 4
                                            : 1 },
            { "battleBreak", 0 }, { "seasonReset", (mark + 1) * Season() }, { "seasontime", mark }, { "IsProtect", 1 },
            { "numL", FightsOfADay::Ranked }, { "matches", player.HasHeadStart() ? 1 : 0 } };
    // Residents don't fight here, and would lose levels with each new season.
    if (Number(mine, "seasontime") == mark || player.IsResident())
        return mine;
    if (!mine.contains("matches") || Number(mine, "matches") > 0) {
        player.Notes("rankedlast")
            = { { "season", mine["seasontime"] }, { "matchLv", mine["matchLv"] }, { "showScore", mine["showScore"] } };
        // An unclaimed reward is sent only when a new one takes its place: the letter could expire while the player is away.
        server::SendUnclaimed(player, { "Hall of Glory", "荣耀战殿" }, std::string_view(mine["seasonReward"].as_string()));
        mine["seasonReward"] = LevelOf(Number(mine, "matchLv"))->seasonReward;
    }
    mine["matches"] = 0;
    mine["matchLv"] = std::max<int64_t>(1, Number(mine, "matchLv") - 1);
    mine["showScore"] = 0;
    mine["consVictory"] = 0;
    mine["seasontime"] = mark;
    mine["seasonReset"] = (mark + 1) * Season();
    json::object& renewed = player.Notes("ranked");
    player.Push("sig_boUser", { { "sigType", "Match" }, { "Match", renewed } });
    return renewed;
}

/// Returns the same as Standing. Faster, since it changes nothing unless a new season has begun.
const json::object& StandingNow(Player& player)
{
    const json::object& mine = std::as_const(player).Notes("ranked");
    const bool isNow = mine.contains("matchLv") && (player.IsResident() || Number(mine, "seasontime") == player.Now() / Season());
    return isNow ? mine : Standing(player);
}

/// Begins the new season in time, so that the player gets a red dot for the prize of the last one.
const server::InTime seasons([](Player& player) {
    const json::object& mine = std::as_const(player).Notes("ranked");
    if (mine.contains("seasontime") && Number(mine, "seasontime") != player.Now() / Season())
        Standing(player);
});

/// Renews the number of matches each day.
const server::Daily newDay("ranked", [](Player& player) { Standing(player)["numL"] = FightsOfADay::Ranked; });

/// If a prize waits, the reply to the login contains the season. Otherwise the client requests it when the screen opens.
const server::Greeting prizes([](Player& player, json::object& reply) {
    const json::object& mine = Standing(player);
    if (mine.at("seasonReward") != "" || mine.at("seasonWinReward") != "")
        reply["Match"] = mine;
});

/// Claims the reward for victories (`type` 0) or for the season.
json::object GetReward(Player& player, const json::object& params)
{
    json::value& reward = Standing(player)[params.at("type") == 0 ? "seasonWinReward" : "seasonReward"];
    const std::string awards(reward.as_string());
    if (awards.empty())
        throw server::Refusal({ "Nothing is waiting for you.", "没有可领取的内容" });
    reward = "";
    return { { "addWards", player.Give(awards) }, { "Match", Standing(player) } };
}

struct Place {
    int64_t level, points;
    int32_t uid;
};

/// Returns the best fifty players as rows for the client.
json::array Ranking(const Player& player, std::vector<Place> all)
{
    std::ranges::sort(all, std::greater(), [](const Place& each) { return std::tuple(each.level, each.points, each.uid); });
    json::array list;
    for (size_t i = 0; i < std::min<size_t>(50, all.size()); ++i) {
        const json::object& user = player.Other(all[i].uid).All().at("user").as_object();
        list.push_back({ { "uid", all[i].uid }, { "matchLv", all[i].level }, { "showScore", all[i].points }, { "fight", user.at("fight") },
            { "name", user.at("name") }, { "lv", user.at("lv") }, { "roleId", user.at("roleId") } });
    }
    return list;
}

/// Returns the ranking of this season, and that of the last one, which contains only players who took part.
json::object GetRank(Player& player, const json::object&)
{
    std::vector<Place> now, last;
    for (Player& each : player.Everybody()) {
        const json::object& mine = StandingNow(each);
        now.push_back({ Number(mine, "matchLv"), Number(mine, "showScore"), each.Uid() });
        const json::object& before = std::as_const(each).Notes("rankedlast");
        if (before.contains("season") && Number(before, "season") == player.Now() / Season() - 1)
            last.push_back({ Number(before, "matchLv"), Number(before, "showScore"), each.Uid() });
        else if (each.IsResident())
            last.push_back({ FirstLevel(each), each.Uid() % 4, each.Uid() }); // their points are made up, as they don't fight here
    }
    return { { "ranklist", Ranking(player, std::move(now)) }, { "oldranklist", Ranking(player, std::move(last)) } };
}

/// Counts a lost match. It costs points, and a level when no points are left; on some levels a protection prevents that once. Returns by
/// how much the points have changed.
int64_t Lose(json::object& mine, const Base_matching& level)
{
    mine["consVictory"] = 0;
    const int64_t before = Number(mine, "showScore"), points = before - level.lossCutCount;
    const bool isProtected = level.IsProtect == 1 && mine.at("IsProtect") == 1;
    if (points >= 0 || level.lvId == 1 || isProtected) {
        mine["showScore"] = std::max<int64_t>(0, points);
        if (points < 0)
            mine["IsProtect"] = 0;
        return Number(mine, "showScore") - before;
    }
    mine["matchLv"] = level.lvId - 1;
    mine["showScore"] = LevelOf(level.lvId - 1)->showCount - 1;
    return -level.lossCutCount;
}

/// Counts a victory, which can bring the next level and a reward. Returns the number of points gained.
int64_t Win(json::object& mine, const Base_matching& level)
{
    const int64_t streak = Number(mine, "consVictory") + 1;
    int64_t gained = level.winGetCount;
    for (const auto& bonus : DBH().SelectDB<Base_matching_consVitory>("base_matching_consvitory"))
        if (bonus->cons == streak)
            gained += bonus->addCount;
    mine["consVictory"] = streak;
    mine["history_victory"] = std::max(streak, Number(mine, "history_victory"));
    mine["showScore"] = Number(mine, "showScore") + gained;
    if (Number(mine, "showScore") >= level.showCount && LevelOf(level.lvId + 1)) {
        mine["matchLv"] = level.lvId + 1;
        mine["showScore"] = Number(mine, "showScore") - level.showCount;
        mine["IsProtect"] = 1;
    }
    const auto rules = DBH().SelectFirstDB<Base_matching_add>("base_matching_add");
    mine["victoryTime"] = Number(mine, "victoryTime") + 1;
    if (rules && Number(mine, "victoryTime") >= rules->winCount) {
        mine["victoryTime"] = 0;
        const std::string waiting(mine["seasonWinReward"].as_string());
        mine["seasonWinReward"] = waiting.empty() ? level.winTimesReward : fmt::format("{},{}", waiting, level.winTimesReward);
    }
    return gained;
}

/// Throws a Refusal if the player has no matches left today.
void CheckFights(Player& player)
{
    if (Number(Standing(player), "numL") < 1)
        throw server::Refusal({ "No matches are left today.", "今日匹配次数已用完" });
}

/// Adds `by` to the number of this career in a text such as "1:3,2:0", where the career stands before the colon.
std::string Raised(const json::value& pairs, int64_t career, int64_t by)
{
    std::map<int64_t, int64_t> numbers;
    for (const std::string& pair : values::Split(values::Text(pairs)))
        numbers[values::ParseInt(values::Entry(pair, 0, ':'))] = values::ParseInt(values::Entry(pair, 1, ':'));
    numbers[career] += by;
    std::string text;
    for (const auto& [each, number] : numbers)
        text += fmt::format("{}{}:{}", text.empty() ? "" : ",", each, number);
    return text;
}

/// Creates a new player's record of matches: how many were fought and won with each career, and the experience from them.
const server::Share proficiency("proficiency", [](Player& player) {
    const int64_t won = player.HasHeadStart() ? player.FirstLevel() / 4 : 0;
    json::object& mine = player.Record("user_pk_match");
    mine = { { "id", player.Uid() }, { "uid", player.Uid() }, { "win", fmt::format("1:{}", won) },
        { "totalnum", fmt::format("1:{}", 2 * won) }, { "exp", fmt::format("1:{}", 20 * won) } };
});

/// Returns the career with which a hero fights. The career of the main hero depends on the weapon.
int32_t CareerOf(const Player& player, int64_t hero)
{
    // the "position" of a piece is the hero who wears it
    for (const json::value& piece : hero == player.Has("roleId") ? player.Rows("user_equip") : json::array()) {
        const auto row = Rows<Base_equip>().Find(values::ParsedInt(piece.at("eid")));
        if (row && row->IsWeapon() && values::ParsedLong(piece.at("position")) == hero)
            return row->career;
    }
    const auto row = Rows<Base_pet>().Find(int32_t(hero));
    return row ? row->career : 0;
}

/// Counts a match for the career of the hero who fought. 0 stands for the main hero.
void Practise(Player& player, int64_t pid, bool isWon)
{
    constexpr int64_t forWin = 20, forLoss = 5;
    const int32_t career = CareerOf(player, pid > 0 ? pid : player.Has("roleId"));
    json::object& mine = player.Record("user_pk_match");
    if (career == 0 || !mine.contains("win"))
        return;
    mine["totalnum"] = Raised(mine["totalnum"], career, 1);
    mine["exp"] = Raised(mine["exp"], career, isWon ? forWin : forLoss);
    if (isWon)
        mine["win"] = Raised(mine["win"], career, 1);
}

/// Counts a match, and returns by how much the points have changed.
int64_t Count(Player& player, const matches::Result& match)
{
    json::object& mine = Standing(player);
    const auto level = LevelOf(Number(mine, "matchLv"));
    if (match.isOfToday)
        mine["numL"] = std::max<int64_t>(0, Number(mine, "numL") - 1);
    mine["matches"] = (mine.contains("matches") ? Number(mine, "matches") : 0) + 1;
    return match.isWon ? Win(mine, *level) : Lose(mine, *level);
}

/// Counts a match whose result the player doesn't see, and sends the result by mail.
const matches::WhenDuelLeft left(matches::duel, [](Player& player, const matches::LeftDuel& match) {
    const auto level = LevelOf(Number(Standing(player), "matchLv"));
    const int64_t change = Count(player, match);
    Practise(player, 0, match.isWon); // The server doesn't know which hero fought, so it assumes the main hero.
    leftmatch::Report(player, { "Hall of Glory", "荣耀战殿" }, match.isWon, change, match.isWon ? level->winReward : "");
});

/// Ends a match. The reply contains the change of the points, the level, the points, and how many the next level needs.
json::object EndFight(Player& player, const json::object& params)
{
    const std::optional match = matches::EndWithReport(player, matches::duel, params.at("win"));
    const auto level = LevelOf(Number(Standing(player), "matchLv"));
    if (!match)
        return { { "ok", 1 }, { "score1", 0 }, { "score2", level->lvId }, { "score3", Standing(player)["showScore"] },
            { "score4", level->showCount } };
    Practise(player, values::LongIn(params, "pid"), match->isWon);
    const int64_t change = Count(player, *match);
    const json::object& mine = Standing(player);
    const auto now = LevelOf(Number(mine, "matchLv"));
    return { { "ok", 1 }, { "score1", change }, { "score2", now->lvId }, { "score3", mine.at("showScore") }, { "score4", now->showCount },
        { "addWards", player.Give(match->isWon ? level->winReward : level->lossReward) } };
}

const server::Answers answers {
    { "Matching.open", "",
        [](Player& player, const json::object&) -> json::object {
            if (!matches::GoesOn(player, matches::duel)) // While the match goes on, the player's team may still win it.
                matches::EndLeftDuel(player, matches::duel);
            return { { "Match", Standing(player) } };
        } },
    { "Matching.getReward", "type 0-1", GetReward },
    { "Matching.getRank", "", GetRank },
    { "Matching.beginFight", "unique_code? text 128",
        [](Player& player, const json::object& params) -> json::object {
            matches::EndLeftDuel(player, matches::duel);
            CheckFights(player);
            matches::Begin(player, matches::duel, params);
            return { { "ok", 1 }, { "FT", 1 } }; // "FT": the fight's number, which the client sends back
        } },
    { "Matching.GetRobotPet", "known? list",
        [](Player& player, const json::object& params) -> json::object {
            CheckFights(player);
            return { { "player", rivals::Nearest(player, params) } };
        } },
    { "Matching.callResidents", "room_id text 128, num 1-5",
        [](Player& player, const json::object& params) -> json::object {
            server::RefuseFlood(player);
            rivals::Join(player, values::TextForm(params.at("room_id")), params.at("num").to_number<size_t>());
            return { { "ok", 1 } };
        } },
    { "Matching.endFight", "win 0-2, pid? number", EndFight },
};

}
