#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/base/search.h"
#include "data/dungeons/fightsofaday.h"
#include "data/dungeons/rows.h"
#include "data/dungeons/sweepcosts.h"
#include "data/player/rows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "servers/fights.h"
#include "servers/greeting.h"
#include "servers/levels.h"

namespace {

using server::Player;

std::string Stars(bool isPassed) { return isPassed ? "1,1,1" : "0,0,0"; }

/// Returns the attempts for each day. For stages without a limit this is a number that nobody reaches.
int32_t TriesOfADay(const Base_copy& row) { return row.num > 0 ? row.num : 99; }

/// Returns a new record for a stage of the main story.
json::object Stage(const Base_copy& row, bool isPassed)
{
    return { { "copyID", row.id }, { "chapter", row.part }, { "copyType", row.type }, { "share", "" }, { "isPass", isPassed ? 1 : 0 },
        { "isFirst", isPassed ? 0 : 1 }, { "num", TriesOfADay(row) }, { "resetNum", 0 }, { "score", 0 },
        { "starMissionStatus", Stars(isPassed) } };
}

/// Stores the furthest stage of the main story in the player's record, where rankings read it.
void NoteFurthest(Player& player, const Base_copy& passed)
{
    constexpr int32_t story = 1;
    if (passed.type == story)
        player.Record("user")["copy2"] = std::max<int64_t>(player.Has("copy2"), passed.id);
}

/// Adds the stages that a won stage unlocks: the next one and, after the last one of a chapter, the first one of the same chapter in the
/// next difficulty.
void OpenNext(Player& player, const Base_copy& passed)
{
    NoteFurthest(player, passed);
    for (const auto& row : Rows<Base_copy>().All()) {
        const bool follows = row->id == passed.nextPass
            || (passed.isBoss == 1 && row->part == passed.part && row->type == passed.type + 1 && row->IsFirstOfChapter());
        if (follows && !player.HasRow("user_copy", row->id, "copyID"))
            player.Add("user_copy", Stage(*row, /*isPassed=*/false));
    }
}

/// Adds the stages of the main story for an account that begins at a higher level: those for lower levels are won, and the next ones are
/// unlocked.
void AddStages(Player& player)
{
    const int64_t lv = player.Has("lv");
    // Teaching stages have the `part` 0, as they belong to no chapter.
    const auto passed = Where(Rows<Base_copy>().All(), [lv](const Base_copy& row) { return row.part > 0 && row.openLv < lv; });
    for (const auto& row : passed)
        player.Add("user_copy", Stage(*row, /*isPassed=*/true));
    for (const auto& row : passed)
        OpenNext(player, *row);
    if (passed.empty())
        player.Add("user_copy", Stage(*Rows<Base_copy>().All().front(), /*isPassed=*/false));
}

/// Returns a new record for a level of the side stories.
json::object Tale(const Base_copyactivity_outcast& row, bool isPassed)
{
    return { { "cid", row.id }, { "chapter", row.chapter }, { "stage", row.stage }, { "pass", row.pass }, { "ispass", isPassed },
        { "num", 0 }, { "resetNum", 0 }, { "starMissionStatus", Stars(isPassed) } };
}

/// Returns a new record for a stage of the campaign.
json::object Campaign(const Base_copyactivity_campaign& row, bool isPassed)
{
    return { { "cid", row.id }, { "chapter", row.chapter }, { "ispass", isPassed }, { "num", 1 },
        { "starMissionStatus", Stars(isPassed) } };
}

/// Adds the stages of an activity that a player of this level can have reached. All but the last one are won if the account begins with
/// some progress.
template <class Row>
void AddStages(Player& player, std::string_view key, const char* table, int64_t lv, json::object (*make)(const Row&, bool))
{
    const auto rows = DBH().SelectDB<Row>(table, "openLv <= ?", "id", { lv });
    for (const auto& row : rows)
        if (!player.HasRow(key, row->id, "cid"))
            player.Add(key, make(*row, player.HasHeadStart() && row != rows.back()));
}

/// Adds the first stage of the campaign if the player has the level for it.
void OpenCampaign(Player& player)
{
    const auto first
        = DBH().SelectFirstDB<Base_copyactivity_campaign>("base_copyactivity_campaign", "openLv <= ?", "id", { player.Has("lv") });
    if (first && !player.HasRow("user_copyactivity_campaign", first->id, "cid"))
        player.Add("user_copyactivity_campaign", Campaign(*first, /*isPassed=*/false));
}

/// Adds the stage that follows a won stage.
template <class Row>
void OpenNext(Player& player, std::string_view key, const char* table, int64_t cid, json::object (*make)(const Row&, bool))
{
    const auto next = DBH().SelectFirstDB<Row>(table, "id in (select nextPass from " + std::string(table) + " where id = ?)", "", { cid });
    if (next && !player.HasRow(key, next->id, "cid"))
        player.Add(key, make(*next, /*isPassed=*/false));
}

// The functions that are called when a stage was won. They unlock what follows it in the main story, the side stories or the campaign.
void OpenStory(Player& player, int64_t passed) { OpenNext(player, *Rows<Base_copy>().Find(int32_t(passed))); }
void OpenTale(Player& player, int64_t passed) { OpenNext(player, "user_copyactivity_outcast", "base_copyactivity_outcast", passed, Tale); }
void OpenCampaignStage(Player& player, int64_t passed)
{
    OpenNext(player, "user_copyactivity_campaign", "base_copyactivity_campaign", passed, Campaign);
}

/// Describes where the player's stages of one mode are stored.
struct Stages {
    std::string_view key, column; // key of the records, and their column with the stage's id
    // adds the stages that a won stage unlocks; null if all are unlocked from the beginning
    void (*openNext)(Player& player, int64_t passed);
    bool countsUsed = false; // whether "num" is the number of used attempts instead of the remaining ones
};
/// The modes with stages: the main story, the trials (stages of activities), the side stories, and the campaign.
constexpr Stages story { "user_copy", "copyID", OpenStory }, trials { "user_copyActivity", "copyID", nullptr },
    tales { "user_copyactivity_outcast", "cid", OpenTale, true }, campaign { "user_copyactivity_campaign", "cid", OpenCampaignStage };

/// A mode whose stages share their attempts. `type` is the name of its screen.
struct Mode {
    const char* type;
    int32_t num, buynum;
    const char* cost;
};
constexpr Mode modes[] { { "WorldBoss", FightsOfADay::WorldBoss, 3, "spar:20,spar:40,spar:60" },
    { "Campaign", FightsOfADay::Campaign, 3, "spar:20,spar:40,spar:60" },
    { "HeroContents", FightsOfADay::FamousHero, 2, "spar:30,spar:60" },
    { "LadderCompetition", FightsOfADay::HighLadder, 5, "spar:20,spar:40,spar:60" },
    { "TeamBoss", FightsOfADay::TeamBoss, 1, "" } }; // for team bosses, the number that can be bought depends on the VIP level

/// Writes the rules of all modes into the player's data.
void WriteRules(Player& player)
{
    json::array& rules = player.Rows("base_copyactivity_num");
    rules.clear();
    for (const Mode& mode : modes)
        rules.push_back({ { "id", rules.size() + 1 }, { "type", mode.type }, { "num", mode.num }, { "buynum", mode.buynum },
            { "cost", mode.cost }, { "info", "" } });
}

/// The rules and the purchases with which a player begins.
const server::Share attempts("attempts", [](Player& player) {
    WriteRules(player);
    for (const Mode& mode : modes)
        player.Add("user_copyactivity_num", { { "type", mode.type }, { "buynum", 0 } });
});
/// Writes the rules at each login, as those in a stored world may be older.
const server::Greeting rules([](Player& player, json::object&) { WriteRules(player); });

/// The stages and tickets with which a player begins. Accounts that begin with some progress have won most of their stages.
const server::Share dungeons("dungeons", [](Player& player) {
    AddStages(player);
    player.Record("user")["ticket"] = FightsOfADay::Campaign;
    if (!player.HasHeadStart())
        return;
    AddStages(player, "user_copyactivity_outcast", "base_copyactivity_outcast", player.Has("lv"), Tale);
    AddStages(player, "user_copyactivity_campaign", "base_copyactivity_campaign", player.Has("lv") - 5, Campaign);
    OpenCampaign(player);
    for (const auto& row : DBH().SelectDB<Base_copyActivity>("base_copyActivity", "openLv <= ?", "id", { player.Has("lv") }))
        player.Add("user_copyActivity",
            { { "copyID", row->id }, { "chapter", row->part }, { "copyType", row->type }, { "share", "" }, { "isPass", 1 },
                { "isFirst", 0 }, { "num", row->num }, { "resetNum", 0 }, { "starMissionStatus", Stars(/*isPassed=*/true) } });
});

/// Stores the furthest stage for players of versions before 2026-12-29, which didn't do that.
const server::Repair furthest(3, [](Player& player) {
    for (const json::value& stage : player.Rows("user_copy"))
        if (const auto row = Rows<Base_copy>().Find(stage.at("copyID").to_number<int32_t>()); row && stage.at("isPass") == 1)
            NoteFurthest(player, *row);
});

/// Unlocks side stories and the campaign when the player reaches their level.
const server::Watch levels("level", [](Player& player, const server::Deed&) {
    for (const auto& row : DBH().SelectDB<Base_copyactivity_outcast>(
             "base_copyactivity_outcast", "openLv <= ? and stage = 1 and pass = 1", "id", { player.Has("lv") }))
        if (!player.HasRow("user_copyactivity_outcast", row->id, "cid"))
            player.Add("user_copyactivity_outcast", Tale(*row, /*isPassed=*/false));
    OpenCampaign(player);
});

/// Unlocks stages that a new version of the game has added after stages that the player has won.
void OpenNewChapters(Player& player)
{
    std::vector<Ptr<Base_copy>> passed;
    for (const json::value& stage : player.Rows("user_copy")) {
        const auto row = Rows<Base_copy>().Find(stage.at("copyID").to_number<int32_t>());
        if (row && stage.at("isPass") == 1)
            passed.push_back(row);
    }
    for (const auto& row : passed)
        OpenNext(player, *row);
}

/// On a new day, all attempts and purchases are available again, and the player has enough tickets for a day.
const server::Daily newDay("dungeons", [](Player& player) {
    OpenNewChapters(player);
    for (json::value& stage : player.Rows("user_copy")) {
        const auto row = Rows<Base_copy>().Find(stage.at("copyID").to_number<int32_t>());
        stage.as_object()["num"] = row ? TriesOfADay(*row) : 0;
        stage.as_object()["resetNum"] = 0;
    }
    for (json::value& trial : player.Rows("user_copyActivity")) {
        const auto row = Rows<Base_copyActivity>().Find(trial.at("copyID").to_number<int32_t>());
        trial.as_object()["num"] = row ? row->num : 0;
    }
    for (json::value& stage : player.Rows("user_copyactivity_outcast")) {
        stage.as_object()["num"] = 0;
        stage.as_object()["resetNum"] = 0;
    }
    for (json::value& mode : player.Rows("user_copyactivity_num"))
        mode.as_object()["buynum"] = 0;
    player.Record("user")["ticket"] = std::max<int64_t>(FightsOfADay::Campaign, player.Has("ticket"));
});

struct Reward {
    int64_t expTeam = 0, expHero = 0, gold = 0;
    std::string things; // an award text, from which some awards are drawn at random
    int64_t goldFactor = 1; // also for gold that is drawn
};

template <class Row>
Reward RewardOf(const char* table, int64_t cid)
{
    const auto row = DBH().SelectFirstDB<Row>(table, "id = ?", "", { cid });
    return { int64_t(row->expTeam), int64_t(row->expHero), int64_t(row->gold), row->awardShow };
}

/// Starts a fight after the player has paid for it.
json::object Begin(Player& player, const Stages& stages, const json::object& params, const std::string& cost)
{
    const auto cid = params.at("cid").to_number<int64_t>();
    player.Row(stages.key, cid, stages.column);
    fights::Begin(player, stages.key, cid, cost);
    return { { "ok", 1 }, { "FT", 1 }, { "halfAward", "gold:200&i_1000:1" } }; // "FT": the fight's number, which the client sends back
}

/// Throws a Refusal if no attempt is left.
void RequireTry(bool isLeft)
{
    if (!isLeft)
        throw server::Refusal({ "No fights are left today.", "今日挑战次数已用完" });
}

/// Stores for the end of the fight whether it is started in the frenzy mode, with stronger enemies and higher awards. Returns that, too.
bool NoteFrenzy(Player& player, const json::object& params)
{
    const bool isFrenzy = values::IntIn(params, "frenzy") == 1;
    player.Notes("stages")["frenzy"] = isFrenzy ? params.at("cid").to_number<int64_t>() : 0;
    return isFrenzy;
}

/// Returns the awards for a victory. In frenzy mode, all of the gold and the experience for heroes are doubled. The stored mark is removed,
/// so that it counts only once.
Reward Doubled(Player& player, const json::object& params, Reward reward)
{
    if (std::exchange(player.Notes("stages")["frenzy"], 0) == params.at("cid")) {
        reward.expHero *= 2;
        reward.goldFactor = 2;
    }
    return reward;
}

/// Returns the row of the stage that a request names. Throws a Refusal if there is none.
template <class Row>
Ptr<Row> StageRow(const char* table, const json::object& params)
{
    const auto row = DBH().SelectFirstDB<Row>(table, "id = ?", "", { params.at("cid").to_number<int64_t>() });
    if (!row)
        throw server::Refusal({ "There is no such stage.", "没有这个关卡" });
    return row;
}

/// Starts a fight of the main story.
json::object BeginStage(Player& player, const json::object& params)
{
    const auto row = StageRow<Base_copy>("base_copy", params);
    RequireTry(player.Row("user_copy", row->id, "copyID")["num"].to_number<int64_t>() > 0);
    const std::string frenzy = NoteFrenzy(player, params) && !row->frenzy.empty() ? "," + row->frenzy : "";
    return Begin(player, story, params, fmt::format("action:{}{}", row->Stamina(), frenzy));
}

/// Starts a fight against a famous hero. It has no price, but the number of fights is limited.
json::object BeginFamous(Player& player, int64_t cid)
{
    constexpr std::string_view key = "user_copyactivity_famous";
    RequireTry(!player.HasRow(key, cid, "cid") || player.Row(key, cid, "cid")["num"].to_number<int64_t>() < FightsOfADay::FamousHero);
    fights::Begin(player, key, cid);
    player.Did("meet famous hero", 1, cid);
    return { { "ok", 1 }, { "FT", 1 } }; // "FT": the fight's number, which the client sends back
}

/// Starts a fight against a famous hero (type 1), in the campaign (type 2) or in the side stories.
json::object BeginCombat(Player& player, const json::object& params)
{
    switch (params.at("type").to_number<int64_t>()) {
    case 1: return BeginFamous(player, params.at("cid").to_number<int64_t>());
    case 2: {
        const auto row = StageRow<Base_copyactivity_campaign>("base_copyactivity_campaign", params);
        return Begin(player, campaign, params, fmt::format("action:{},ticket:{}", row->action, row->need));
    }
    default: {
        const auto row = StageRow<Base_copyactivity_outcast>("base_copyactivity_outcast", params);
        RequireTry(player.Row("user_copyactivity_outcast", row->id, "cid")["num"].to_number<int64_t>() < row->num);
        NoteFrenzy(player, params);
        return Begin(player, tales, params, fmt::format("action:{}", row->Stamina()));
    }
    }
}

/// Buys new attempts at a stage. They cost more each time, and the VIP level limits how often this is possible. `used` is the value of
/// "num" if no attempts are left, and `fresh` its value afterwards.
json::object Reset(Player& player, const Stages& stages, const json::object& params, int32_t used, int32_t fresh)
{
    const auto cid = params.at("cid").to_number<int64_t>();
    const auto own = [&]() -> json::object& { return player.Row(stages.key, cid, stages.column); };
    if (own()["num"].to_number<int32_t>() != used)
        throw server::Refusal(
            { "You can still fight there today.", "今日挑战次数尚未用完" }); // a new day may have begun since the player was asked
    const auto resets = own()["resetNum"].to_number<int32_t>();
    server::RequireRight(player, &Base_vip::resetEliteT, resets, { "You can't do this again today.", "今日次数已用完" });
    server::PayNext(player, Base_cost_get::StageTries, resets);
    json::object& stage = own();
    stage["num"] = fresh;
    stage["resetNum"] = resets + 1;
    return { { "ok", 1 } };
}

/// Buys another fight against a team boss. Each boss has a count of its own. The VIP level limits the number, and each fight costs more
/// than the last.
json::object BuyTeamFight(Player& player, int64_t boss)
{
    if (!player.HasRow("user_teamboss", boss, "cid") || player.Row("user_teamboss", boss, "cid")["num"] == 0)
        throw server::Refusal(
            { "You can still fight there today.", "今日挑战次数尚未用完" }); // a new day may have begun since the player was asked
    const auto bought = player.Row("user_teamboss", boss, "cid")["buynum"].to_number<int32_t>();
    server::RequireRight(player, &Base_vip::team_num, bought, { "No more can be bought today.", "今日购买次数已用完" });
    server::PayNext(player, Base_cost_get::TeamBossFights, bought);
    player.Did("attempt TeamBoss", 1, boss);
    return { { "ok", 1 } };
}

/// Buys another attempt in a mode, for the price in `modes`.
json::object BuyAttempt(Player& player, const json::object& params)
{
    const std::string type(params.at("type").as_string());
    if (type == "TeamBoss")
        return BuyTeamFight(player, values::ParsedInt(params.at("cid")));
    const auto mode = std::ranges::find(modes, type, [](const Mode& each) { return std::string_view(each.type); });
    if (mode == std::end(modes))
        throw server::Refusal({ "You can't buy attempts for that.", "该玩法不出售次数" });
    const auto own = [&]() -> json::object& {
        for (json::value& row : player.Rows("user_copyactivity_num"))
            if (row.at("type") == json::value(type))
                return row.as_object();
        return player.Add("user_copyactivity_num", { { "type", type }, { "buynum", 0 } });
    };
    const auto bought = own()["buynum"].to_number<int64_t>();
    if (bought >= mode->buynum)
        throw server::Refusal({ "No more can be bought today.", "今日购买次数已用完" });
    const auto prices = values::Split(mode->cost);
    player.Take(prices[std::min(size_t(bought), prices.size() - 1)]);
    own()["buynum"] = bought + 1;
    if (type == "Campaign")
        player.Record("user")["ticket"] = player.Has("ticket") + 1;
    player.Did("attempt " + type, 1, values::IntIn(params, "cid")); // the mode's own feature adds the attempt
    return { { "ok", 1 } };
}

/// Gives experience to the heroes in the line-up. Main roles are left out, since they get the player's experience.
void TrainHeroes(Player& player, int64_t exp)
{
    const std::string roles(player.Record("user")["haverole"].as_string());
    std::vector<int64_t> fighters;
    for (const json::value& hero : player.Rows("user_pet")) {
        const auto pid = hero.at("pid").to_number<int64_t>();
        if (hero.at("position").to_number<int64_t>() > 0 && hero.at("lv").to_number<int64_t>() > 0 && !values::NamesId(roles, pid))
            fighters.push_back(pid);
    }
    for (const int64_t pid : fighters)
        player.Give(fmt::format("pexp_{}:{}", pid, exp));
}

/// Combines two results of a stage: a star counts if it was won in either of them.
std::string BestStars(const json::value& before, const json::value& now)
{
    std::vector<std::string> stars = values::Split(before.as_string()), earned = values::Split(now.as_string());
    stars.resize(3, "0");
    for (size_t i = 0; i < std::min(earned.size(), stars.size()); ++i)
        if (earned[i] == "1")
            stars[i] = "1";
    return values::Join(stars);
}

/// Returns the awards of a stage: its gold, and two random ones from the list. If gold is among these, it is added to the other gold, since
/// the client shows only one entry of each kind.
std::string Spoils(Player& player, int64_t gold, std::string_view things, int64_t goldFactor = 1)
{
    constexpr size_t count = 2;
    std::vector<std::string> drawn = values::Split(things);
    while (drawn.size() > count)
        drawn.erase(drawn.begin() + ptrdiff_t(player.Chance().Below(drawn.size())));
    std::string rest;
    for (const std::string& thing : drawn)
        thing.starts_with("gold:") ? void(gold += std::stoll(thing.substr(5))) : void(rest += "," + thing);
    return fmt::format("gold:{}{}", gold * goldFactor, rest);
}

/// Ends the fight of a stage. A victory uses up an attempt and brings the awards.
json::object End(Player& player, const Stages& stages, const json::object& params, const Reward& reward)
{
    const auto cid = params.at("cid").to_number<int64_t>();
    const bool isOfToday = fights::End(player, stages.key, cid);
    if (params.at("win").to_number<int64_t>() != 1) {
        if (params.contains("realLost") && params.at("realLost").to_number<int64_t>() == 1) // defeated, not just left
            player.Record("user")["lostTips"] = player.Has("lostTips") + 1;
        return { { "ok", 1 } };
    }
    json::object& stage = player.Row(stages.key, cid, stages.column);
    // In the first chapter of the campaign, the client always reports a victory, so that the player keeps the gold that he has found. But
    // only the first star means that the last wave was beaten, which unlocks the next stage.
    const bool isPassed = stages.key != campaign.key || params.at("star").as_string().starts_with('1');
    if (isPassed)
        stage["starMissionStatus"] = BestStars(stage["starMissionStatus"], params.at("star"));
    if (stage.contains("isPass"))
        stage["isPass"] = 1;
    else if (isPassed)
        stage["ispass"] = true;
    if (stage.contains("isFirst"))
        stage["isFirst"] = 0;
    const int64_t num = stage["num"].to_number<int64_t>();
    if (isOfToday)
        stage["num"] = stages.countsUsed ? num + 1 : std::max<int64_t>(0, num - 1);
    if (isPassed && stages.openNext)
        stages.openNext(player, cid);
    if (isPassed)
        player.Did(fmt::format("clear {}", stages.key), 1, cid);
    const std::string rest = Spoils(player, reward.gold, reward.things, reward.goldFactor);
    // the awards as the player gets them, with replacements for those that he already has
    const std::string given = player.Give(fmt::format("exp:{},{}", reward.expTeam, rest));
    TrainHeroes(player, reward.expHero);
    return { { "ok", 1 }, { "addWards", fmt::format("pexp:{},{}", reward.expHero, given) } };
}

/// Ends a fight against a famous hero (type 1), in the campaign (type 2) or in the side stories.
json::object EndCombat(Player& player, const json::object& params)
{
    const auto cid = params.at("cid").to_number<int64_t>();
    const auto type = params.at("type").to_number<int64_t>();
    if (type == 1) { // a fight against a famous hero
        fights::End(player, "user_copyactivity_famous", cid);
        if (params.at("win").to_number<int64_t>() != 1)
            return { { "ok", 1 } };
        const auto row = DBH().SelectFirstDB<Base_copyactivity_famous>("base_copyactivity_famous", "id = ?", "", { cid });
        player.Did("famous hero", 1, cid);
        return { { "ok", 1 }, { "addWards", player.Give(row->settlement) } };
    }
    if (type != 2) // type 2 is the campaign; all others are side stories
        return End(player, tales, params, Doubled(player, params, RewardOf<Base_copyactivity_outcast>("base_copyactivity_outcast", cid)));
    const auto row = DBH().SelectFirstDB<Base_copyactivity_campaign>("base_copyactivity_campaign", "id = ?", "", { cid });
    // In the first chapter, the player gets the gold that he has picked up during the fight.
    const int64_t found = row->chapter == 1 ? std::clamp<int64_t>(params.at("awards").to_number<int64_t>(), 0, row->goldNum) : row->goldNum;
    return End(player, campaign, params, { 0, 0, int32_t(found), row->awardShow }); // no experience, only gold and things
}

/// Sweeps a stage (repeats it without a fight). Each time brings the awards of a fight.
template <class Row>
json::object Sweep(Player& player, const Stages& stages, const char* table, const json::object& params)
{
    const auto times = std::clamp<int64_t>(params.at("modifiedNum").to_number<int64_t>(), 1, 100);
    const auto cid = params.at("cid").to_number<int64_t>();
    json::object& stage = player.Row(stages.key, cid, stages.column);
    const auto row = DBH().SelectFirstDB<Row>(table, "id = ?", "", { cid });
    const int64_t num = stage["num"].to_number<int64_t>(), left = stages.countsUsed ? row->num - num : num;
    // Only a stage with all three stars can be swept.
    if (times > left || std::ranges::count(values::Split(stage["starMissionStatus"].as_string()), "1") < 3)
        throw server::Refusal({ "You can't sweep that stage so many times today.", "该关卡今日扫荡次数不足" });
    player.Take(fmt::format("action:{},i_1045:{}", row->Stamina() * times, FeathersForSweep * times)); // 1045: "Sweep Feather"
    stage["num"] = stages.countsUsed ? num + times : num - times;
    player.Did(fmt::format("clear {}", stages.key), times, cid);
    json::array awards;
    for (int64_t i = 0; i < times; ++i)
        awards.emplace_back(player.Give(fmt::format("exp:{},{}", row->expTeam, Spoils(player, row->gold, row->awardShow))));
    TrainHeroes(player, times * row->expHero);
    return { { "raidsAwards", awards } };
}

const server::Answers answers {
    { "Copy.goFight", "cid user_copy.copyID, frenzy? 0-1", BeginStage },
    { "Raids.StartRaids", "cid user_copy.copyID, modifiedNum number",
        [](Player& player, const json::object& params) { return Sweep<Base_copy>(player, story, "base_copy", params); } },
    { "Copy.AddChallengeNum", "cid user_copy.copyID",
        [](Player& player, const json::object& params) {
            return Reset(player, story, params, 0, TriesOfADay(*StageRow<Base_copy>("base_copy", params)));
        } },
    { "CopyActivity.goFight", "cid user_copyActivity.copyID",
        [](Player& player, const json::object& params) {
            RequireTry(player.Row(trials.key, params.at("cid").to_number<int64_t>(), trials.column)["num"].to_number<int64_t>() > 0);
            return Begin(player, trials, params, "action:6");
        } },
    { "CopyActivityCombat.start", "cid number, type 0-2, frenzy? 0-1", BeginCombat },
    { "CopyActivityCombat.outCcastSwept", "cid user_copyactivity_outcast.cid, modifiedNum number",
        [](Player& player, const json::object& params) {
            return Sweep<Base_copyactivity_outcast>(player, tales, "base_copyactivity_outcast", params);
        } },
    { "CopyActivityCombat.resetChallenge", "cid user_copyactivity_outcast.cid",
        [](Player& player, const json::object& params) {
            const auto row = StageRow<Base_copyactivity_outcast>("base_copyactivity_outcast", params);
            return Reset(player, tales, params, row->num, 0); // "num" counts the used attempts here
        } },
    { "CopyActivityCombat.buy", "type text, cid? number", BuyAttempt },
    { "CopyActivityCombat.resetTicket", "", [](Player&, const json::object&) -> json::object { return { { "ok", 1 } }; } },
    { "Copy.endFight", "cid user_copy.copyID, win 0-1, star? text, realLost? 0-1",
        [](Player& player, const json::object& params) {
            const auto cid = params.at("cid").to_number<int64_t>();
            return End(player, story, params, Doubled(player, params, RewardOf<Base_copy>("base_copy", cid)));
        } },
    { "CopyActivity.endFight", "cid user_copyActivity.copyID, win 0-1, star? text, realLost? 0-1",
        [](Player& player, const json::object& params) {
            const auto cid = params.at("cid").to_number<int64_t>();
            return End(player, trials, params, RewardOf<Base_copyActivity>("base_copyActivity", cid));
        } },
    { "CopyActivityCombat.end", "cid number, type 0-2, win 0-1, star? text, awards? number", EndCombat },
};

}
