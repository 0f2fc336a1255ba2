#include "servers/game.h"

#include "data/base/rows.h"
#include "data/ports/search.h"
#include "data/tables/dbhandle.h"
#include "data/tables/dungeons.h"
#include "platform/values/lists.h"

namespace {

using server::Player;

std::string Stars(bool isPassed) { return isPassed ? "1,1,1" : "0,0,0"; }

json::object Stage(const Base_copy& row, bool isPassed)
{
    return { { "copyID", row.id }, { "chapter", row.part }, { "copyType", row.type }, { "share", "" }, { "isPass", isPassed ? 1 : 0 },
        { "isFirst", isPassed ? 0 : 1 }, { "num", row.num > 0 ? row.num : 99 }, { "resetNum", 0 }, { "score", 0 },
        { "starMissionStatus", Stars(isPassed) } };
}

/// A stage that was passed opens the next one. The last one of a chapter also opens the chapter's next difficulty.
void OpenNext(Player& player, const Base_copy& passed)
{
    for (const auto& row : Rows<Base_copy>().All()) {
        const bool follows = row->id == passed.nextPass
            || (passed.isBoss == 1 && row->part == passed.part && row->type == passed.type + 1 && row->pass == 1);
        if (follows && !player.HasRow("user_copy", row->id, "copyID"))
            player.Add("user_copy", Stage(*row, false));
    }
}

/// Somebody of this level has passed what one may enter below it.
void AddStages(Player& player)
{
    const int64_t lv = player.Has("lv");
    const auto passed = Where(Rows<Base_copy>().All(), [lv](const Base_copy& row) { return row.part > 0 && row.openLv < lv; });
    for (const auto& row : passed)
        player.Add("user_copy", Stage(*row, true));
    for (const auto& row : passed)
        OpenNext(player, *row);
    if (passed.empty())
        player.Add("user_copy", Stage(*Rows<Base_copy>().All().front(), false));
}

/// All stages up to the player's level, the last of them not yet passed.
template <class Row, class Make>
void AddStages(Player& player, std::string_view key, const char* table, Make make)
{
    const auto lv = static_cast<int32_t>(player.Has("lv"));
    const auto rows = DBH().SelectDB<Row>(table, "openLv <= ?", "id", { lv });
    for (const auto& row : rows)
        player.Add(key, make(*row, row != rows.back()));
}

const server::Share dungeons("dungeons", [](Player& player) {
    AddStages(player);
    if (!player.IsKnown())
        return;
    AddStages<Base_copyactivity_outcast>(
        player, "user_copyactivity_outcast", "base_copyactivity_outcast", [](const auto& row, bool isPassed) -> json::object {
            return { { "cid", row.id }, { "chapter", row.chapter }, { "stage", row.stage }, { "pass", row.pass }, { "ispass", isPassed },
                { "num", 0 }, { "resetNum", 0 }, { "starMissionStatus", Stars(isPassed) } };
        });
    AddStages<Base_copyactivity_campaign>(
        player, "user_copyactivity_campaign", "base_copyactivity_campaign", [](const auto& row, bool isPassed) -> json::object {
            return { { "cid", row.id }, { "chapter", row.chapter }, { "ispass", isPassed }, { "num", 1 },
                { "starMissionStatus", Stars(isPassed) } };
        });
    AddStages<Base_copyActivity>(player, "user_copyActivity", "base_copyActivity", [](const auto& row, bool isPassed) -> json::object {
        return { { "copyID", row.id }, { "chapter", row.part }, { "copyType", row.type }, { "share", "" }, { "isPass", isPassed ? 1 : 0 },
            { "isFirst", 0 }, { "num", 2 }, { "resetNum", 0 }, { "starMissionStatus", Stars(isPassed) } };
    });
    player.Add("user_tower",
        { { "name", player.Record("user")["name"] }, { "lv", player.Record("user")["lv"] }, { "fight", player.Record("user")["fight"] },
            { "rank", 12 }, { "part", 1 }, { "layer", 3 }, { "max_layer", 3 }, { "num", 2 }, { "box", 0 }, { "isget", false },
            { "passlayer", 3 }, { "ispass", false }, { "oldpart", 1 }, { "passtime", 84 }, { "fightpro", "" } });
    for (int32_t layer = 1; layer <= 3; ++layer)
        player.Add("user_copyActivity_tower", { { "towerid", layer }, { "layer", layer }, { "isPass", true }, { "fightPro", "" } });
    player.Record("user")["ticket"] = 12;
});

/// Pays for a fight and lets it begin.
json::object Begin(Player& player, std::string_view key, std::string_view column, const json::object& wish, int32_t action)
{
    player.Row(key, wish.at("cid").to_number<int64_t>(), column);
    player.Take(fmt::format("action:{}", action));
    return { { "ok", 1 }, { "FT", 1 }, { "halfAward", "gold:200&i_1000:1" } };
}

json::object Reset(Player& player, std::string_view key, std::string_view column, const json::object& wish, int32_t tries)
{
    json::object& stage = player.Row(key, wish.at("cid").to_number<int64_t>(), column);
    player.Take("spar:20");
    stage["num"] = tries;
    stage["resetNum"] = stage["resetNum"].as_int64() + 1;
    return { { "ok", 1 } };
}

/// What the heroes of the line-up learn. The first of them is the player's own role, which grows with the player.
void TrainHeroes(Player& player, int64_t exp)
{
    std::vector<int64_t> fighters;
    for (const json::value& hero : player.Rows("user_pet"))
        if (hero.at("position").to_number<int64_t>() > 1 && hero.at("lv").to_number<int64_t>() > 0)
            fighters.push_back(hero.at("pid").to_number<int64_t>());
    for (const int64_t pid : fighters)
        player.Give(fmt::format("pexp_{}:{}", pid, exp));
}

/// The better of two results, star by star.
std::string BestStars(const json::value& before, const json::value& now)
{
    std::vector<std::string> stars = values::Split(before.as_string()), earned = values::Split(now.as_string());
    stars.resize(3, "0");
    for (size_t i = 0; i < std::min(earned.size(), stars.size()); ++i)
        if (earned[i] == "1")
            stars[i] = "1";
    return fmt::format("{}", fmt::join(stars, ","));
}

struct Reward {
    int64_t expTeam = 0, expHero = 0, gold = 0;
    std::string things; // of which one is drawn
};

template <class Row>
Reward RewardOf(const char* table, int64_t cid)
{
    const auto row = DBH().SelectFirstDB<Row>(table, "id = ?", "", { cid });
    return { int64_t(row->expTeam), int64_t(row->expHero), int64_t(row->gold), row->awardShow };
}

/// A stage was fought. A victory counts as one try and brings its reward.
json::object End(Player& player, std::string_view key, std::string_view column, const json::object& wish, const Reward& reward)
{
    if (wish.at("win").to_number<int64_t>() != 1) {
        if (wish.contains("realLost") && wish.at("realLost").to_number<int64_t>() == 1)
            player.Record("user")["lostTips"] = player.Has("lostTips") + 1;
        return { { "ok", 1 } };
    }
    json::object& stage = player.Row(key, wish.at("cid").to_number<int64_t>(), column);
    stage["starMissionStatus"] = BestStars(stage["starMissionStatus"], wish.at("star"));
    if (stage.contains("isPass"))
        stage["isPass"] = 1;
    else
        stage["ispass"] = true;
    if (stage.contains("isFirst"))
        stage["isFirst"] = 0;
    if (const int64_t num = stage["num"].to_number<int64_t>(); num > 0)
        stage["num"] = num - 1;
    const auto cid = wish.at("cid").to_number<int64_t>();
    if (key == "user_copy")
        OpenNext(player, *Rows<Base_copy>().Find(int32_t(cid)));
    player.Did(fmt::format("clear {}", key), 1, cid);
    const auto things = values::Split(reward.things);
    const std::string rest = fmt::format(
        "gold:{}{}{}", reward.gold, things.empty() ? "" : ",", things.empty() ? "" : things[player.Chance().Below(things.size())]);
    player.Give(fmt::format("exp:{},{}", reward.expTeam, rest));
    TrainHeroes(player, reward.expHero);
    return { { "ok", 1 }, { "addWards", fmt::format("exp:{},pexp:{},{}", reward.expTeam, reward.expHero, rest) } };
}

json::object EndCombat(Player& player, const json::object& wish)
{
    const auto cid = wish.at("cid").to_number<int64_t>();
    const auto type = wish.at("type").to_number<int64_t>();
    if (type == 1) { // a famous hero, who gives a part of himself
        if (wish.at("win").to_number<int64_t>() != 1)
            return { { "ok", 1 } };
        const auto row = DBH().SelectFirstDB<Base_copyactivity_famous>("base_copyactivity_famous", "id = ?", "", { cid });
        return { { "ok", 1 }, { "addWards", player.Give(row->settlement) } };
    }
    if (type != 2)
        return End(player, "user_copyactivity_outcast", "cid", wish, RewardOf<Base_copyactivity_outcast>("base_copyactivity_outcast", cid));
    const auto row = DBH().SelectFirstDB<Base_copyactivity_campaign>("base_copyactivity_campaign", "id = ?", "", { cid });
    // In the first one the gold lies on the ground.
    const int64_t found = row->chapter == 1 ? std::clamp<int64_t>(wish.at("awards").to_number<int64_t>(), 0, row->goldNum) : row->goldNum;
    return End(player, "user_copyactivity_campaign", "cid", wish, { 0, 0, int32_t(found), row->awardShow });
}

/// The tower remembers who was left, and leads one floor up after a victory.
json::object EndFloor(Player& player, const json::object& wish)
{
    json::object& tower = player.Rows("user_tower").at(0).as_object();
    const bool isWon = wish.at("isWin").as_bool();
    tower["fightpro"] = isWon ? "" : wish.at("fightpro").as_string();
    if (!isWon)
        return { { "ok", 1 } };
    const int64_t layer = tower["layer"].to_number<int64_t>() + 1;
    tower["layer"] = layer;
    tower["passlayer"] = layer;
    tower["max_layer"] = std::max(layer, tower["max_layer"].to_number<int64_t>());
    return { { "ok", 1 }, { "addWards", player.Give(fmt::format("gold:{}", 100 * layer)) } };
}

/// Each time brings gold and one of the things that the stage shows, in turn.
template <class Row>
json::object Sweep(Player& player, std::string_view key, std::string_view column, const char* table, const json::object& wish, int32_t used)
{
    const auto times = std::clamp<int64_t>(wish.at("modifiedNum").to_number<int64_t>(), 1, 100);
    const auto cid = wish.at("cid").to_number<int64_t>();
    json::object& stage = player.Row(key, cid, column);
    const auto row = DBH().SelectFirstDB<Row>(table, "id = ?", "", { cid });
    player.Take(fmt::format("action:{},i_1045:{}", row->needAction * times, times));
    stage["num"] = stage["num"].as_int64() + used * times;
    player.Did(fmt::format("clear {}", key), times, cid);
    const auto things = values::Split(row->awardShow);
    json::array awards;
    for (int64_t i = 0; i < times; ++i)
        awards.emplace_back(player.Give(fmt::format("gold:{},{}", row->gold, things.at(size_t(i) % things.size()))));
    return { { "raidsAwards", awards } };
}

const server::Answers answers {
    { "Copy.goFight", [](Player& player, const json::object& wish) { return Begin(player, "user_copy", "copyID", wish, 6); } },
    { "Raids.StartRaids",
        [](Player& player, const json::object& wish) { return Sweep<Base_copy>(player, "user_copy", "copyID", "base_copy", wish, -1); } },
    { "Copy.AddChallengeNum", [](Player& player, const json::object& wish) { return Reset(player, "user_copy", "copyID", wish, 3); } },
    { "CopyActivity.goFight",
        [](Player& player, const json::object& wish) { return Begin(player, "user_copyActivity", "copyID", wish, 6); } },
    { "CopyActivityCombat.start",
        [](Player& player, const json::object& wish) {
            const bool isCampaign = wish.at("type").to_number<int64_t>() == 2;
            return Begin(player, isCampaign ? "user_copyactivity_campaign" : "user_copyactivity_outcast", "cid", wish, 10);
        } },
    { "CopyActivityCombat.outCcastSwept",
        [](Player& player, const json::object& wish) {
            return Sweep<Base_copyactivity_outcast>(player, "user_copyactivity_outcast", "cid", "base_copyactivity_outcast", wish, 1);
        } },
    { "CopyActivityCombat.resetChallenge",
        [](Player& player, const json::object& wish) { return Reset(player, "user_copyactivity_outcast", "cid", wish, 0); } },
    { "CopyActivityCombat.buy",
        [](Player& player, const json::object&) -> json::object {
            player.Take("spar:20");
            player.Record("user")["ticket"] = player.Has("ticket") + 1;
            return { { "ok", 1 } };
        } },
    // Asked before each end of a fight.
    { "W.CL", [](Player&, const json::object&) -> json::object { return {}; } },
    { "Copy.endFight",
        [](Player& player, const json::object& wish) {
            return End(player, "user_copy", "copyID", wish, RewardOf<Base_copy>("base_copy", wish.at("cid").to_number<int64_t>()));
        } },
    { "CopyActivity.endFight",
        [](Player& player, const json::object& wish) {
            const auto cid = wish.at("cid").to_number<int64_t>();
            return End(player, "user_copyActivity", "copyID", wish, RewardOf<Base_copyActivity>("base_copyActivity", cid));
        } },
    { "CopyActivityCombat.end", EndCombat },
    { "Tower.EndFight", EndFloor },
    { "Tower.StartFight", [](Player&, const json::object&) -> json::object { return { { "FT", 1 } }; } },
};

}
