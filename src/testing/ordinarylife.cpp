#include "testing/ordinarylife.h"

#include "core/awards.h"
#include "core/gameconfig.h"
#include "data/base/baseidset.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/rows.h"
#include "data/equipment/rows.h"
#include "data/gems-items/rows.h"
#include "data/heroes/rows.h"
#include "data/missions/rows.h"
#include "data/player/rows.h"
#include "data/skills/rows.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <ranges>

namespace {

constexpr int32_t story = 1; // the value of Base_mission::isMain and Base_copy::type for the story
constexpr int32_t strengthening = 6; // the value of Base_item::type for strengthening items
constexpr int64_t towerOpens = 26; // at this level of the player
constexpr size_t places = 4; // in a line-up: three heroes fight, and the last one assists

/// Returns a number from a row, or 0 if it is missing.
int64_t Number(const json::object& row, std::string_view key)
{
    const json::value* value = row.if_contains(key);
    return value && value->is_number() ? value->to_number<int64_t>() : 0;
}

Ptr<Base_exp> Level(int64_t lv)
{
    return Rows<Base_exp>().First([lv](const Base_exp& row) { return row.lv == lv; });
}

/// Returns how much experience an award text contains.
int64_t ExperienceIn(std::string_view awards)
{
    int64_t sum = 0;
    for (const Award& award : ReadAwards(awards))
        sum += award.code == "exp" ? award.count : 0;
    return sum;
}

}

bool OrdinaryLife::Ask(std::string_view request, const json::object& params)
{
    const json::object reply = game_.Ask(player_, request, params).reply;
    return !reply.contains("err") && !reply.contains("err1") && !reply.contains("syserr");
}

/// Returns the player's rows under this key, without those that are marked as removed.
std::vector<json::object> OrdinaryLife::Own(std::string_view key) const
{
    std::vector<json::object> rows;
    if (const json::value* all = player_.All().if_contains(key))
        for (const json::value& row : all->as_array())
            if (!row.as_object().contains("remove"))
                rows.push_back(row.as_object());
    return rows;
}

void OrdinaryLife::RaiseTo(int32_t lv)
{
    Spend();
    while (player_.Has("lv") < lv) {
        if (!DoNextMission(lv))
            PlayAgain();
        if (player_.Has("lv") == lv)
            return;
        ClearNewStages();
        Spend();
    }
}

// ---- Simulating days ----

void OrdinaryLife::Visit()
{
    constexpr std::string_view greetings[] { "Main.test", "Action.Renew", "Sign.signWeek", "Sign.signDays", "Sign.signMonthDays",
        "Mail.OneKeyGetAll", "BoxFree.open" };
    for (const std::string_view request : greetings)
        Ask(request);
    for (int64_t supper = 0; supper < 3; ++supper)
        Ask("Activity.getActionAwards", { { "id", supper } });
    if (player_.Record("user_box").at("pokedexET").to_number<int64_t>() <= player_.Now())
        Ask("Box.pokedexCard", { { "type", 1 } }); // one draw a day is free
    constexpr int64_t captains = 13, price = 980, kept = 500; // the prices are in pearls
    while (player_.Has("spar") >= price + kept && Ask("Box.pump", { { "type", captains }, { "num", 1 } })) { }
    Spend();
    while (DoNextMission(GameConfig::PET_LV_MAX))
        Spend();
    FightInCampaign();
    WinMasks();
    do
        while (DoNextMission(GameConfig::PET_LV_MAX))
            Spend();
    while (FightForThings());
    DoDailyThings();
    Spend();
    while (FightForThings()) { } // uses the stamina that DoDailyThings has brought
}

/// Returns whether the power is so close to the advised one, from 70 to 120 percent, that only a real fight shows who wins.
bool OrdinaryLife::IsUncertain(int64_t advised) const { return power_ * 10 > advised * 7 && power_ * 10 < advised * 12; }

/// Returns whether a fight should be tried: for the first time, or again after a defeat if the power has grown by 3 percent.
bool OrdinaryLife::IsWorthATry(const std::string& fight) const
{
    const auto last = attempts_.find(fight);
    return last == attempts_.end() || (!last->second.isWon && power_ * 100 > last->second.power * 103);
}

/// Returns the fights that the player hasn't won yet: stages that are open, and those that come next in the story and in the tower.
OrdinaryLife::Challenges OrdinaryLife::Ahead() const
{
    constexpr int32_t stages = 3, floors = 3;
    Challenges ahead;
    for (const json::object& stage : Own("user_copy")) {
        auto row = Rows<Base_copy>().Find(int32_t(Number(stage, "copyID")));
        for (int32_t i = 0; Number(stage, "isPass") == 0 && row && row->openLv <= player_.Has("lv") && i < stages; ++i) {
            ahead.emplace_back(fmt::format("stage {}", row->id), row->fightAdvice);
            row = row->type == story ? Rows<Base_copy>().Find(row->nextPass) : nullptr;
        }
    }
    const auto tower = Own("user_tower");
    const int64_t climbed = tower.empty() || player_.Has("lv") < towerOpens ? INT32_MAX : Number(tower[0], "layer");
    for (const auto& row : Rows<Base_copyActivityTower, "layer">().All())
        if (row->layer > climbed && row->layer <= climbed + floors)
            ahead.emplace_back(fmt::format("tower {}", row->layer), row->fightAdvice);
    for (const json::object& battle : Own("user_copyactivity_campaign"))
        if (battle.at("ispass") == false)
            ahead.emplace_back(fmt::format("campaign {}", Number(battle, "cid")),
                Rows<Base_copyactivity_campaign>().Find(int32_t(Number(battle, "cid")))->fightAdvice);
    return ahead;
}

/// Returns whether the player wins a fight. If the power is too close to the advised one to decide that, the fight is played, together with
/// other uncertain ones that are coming.
bool OrdinaryLife::CanWin(const std::string& fight, int64_t advised)
{
    if (!power)
        return true;
    if (std::exchange(hasGrown_, false))
        power_ = power();
    if (!play || !IsUncertain(advised))
        attempts_[fight] = { power_, power_ >= advised };
    else if (IsWorthATry(fight))
        Try(fight);
    return attempts_.at(fight).isWon;
}

/// Plays this fight, and together with it others whose result is uncertain.
void OrdinaryLife::Try(const std::string& fight)
{
    std::vector<std::string> open { fight }, lines;
    for (const auto& [name, needs] : Ahead())
        if (name != fight && IsUncertain(needs) && IsWorthATry(name))
            open.push_back(name);
    for (const std::string& name : open)
        lines.push_back("battle " + name);
    const std::vector<tour::Fought> results = play(lines);
    for (size_t i = 0; i < open.size(); ++i)
        if (results[i].isOver || i == 0)
            attempts_[open[i]] = { power_, results[i].isWon };
}

/// Repeats a stage for its awards. Elite and hard stages come first, since they allow few fights a day. Returns whether there was one.
bool OrdinaryLife::FightForThings()
{
    std::vector<std::tuple<int32_t, int32_t, int32_t>> stages;
    for (const json::object& stage : Own("user_copy"))
        if (const auto row = Rows<Base_copy>().Find(int32_t(Number(stage, "copyID"))); Number(stage, "num") > 0
            && row->openLv <= player_.Has("lv") && row->Stamina() <= player_.Has("action")
            && (Number(stage, "isPass") == 1 || CanWin(fmt::format("stage {}", row->id), row->fightAdvice)))
            stages.emplace_back(row->type, row->openLv, row->id);
    std::ranges::sort(stages, std::greater());
    return std::ranges::any_of(stages, [this](const auto& stage) { return Fight(std::get<2>(stage)); });
}

/// Fights in the arena, in the tower and against the world boss, and collects the awards for daily tasks and achievements.
void OrdinaryLife::DoDailyThings()
{
    const auto lv = player_.Has("lv");
    if (lv >= 22) // the arena opens at this level
        FightInArena();
    if (lv >= towerOpens)
        ClimbTower();
    constexpr int64_t bossFights = 3;
    if (lv >= 28 && Ask("WorldBoss.init")) // the world boss opens at this level
        while (Number(player_.Notes("worldboss"), "times") < bossFights && Ask("WorldBoss.accept_self")
            && Ask("WorldBoss.endfight", { { "fid", 0 }, { "hurt", power_ * 8 / 5 } })) { }
    for (const json::object& mission : Own("user_mission_daily"))
        Ask("Mission.GetMissionDailyAward", { { "mid", mission.at("mid") } });
    for (int64_t box = 1; box <= 5; ++box)
        Ask("Mission.GetLivelyAward", { { "sort", box } });
    for (const json::object& feat : Own("user_achieve"))
        Ask("Achieve.getAwards", { { "id", feat.at("id") } });
}

/// Fights against all opponents that the arena offers.
void OrdinaryLife::FightInArena()
{
    const json::object reply = game_.Ask(player_, "Ladder.InitLadder", {}).reply;
    const json::value* arena = reply.if_contains("user_ladder");
    if (!arena)
        return;
    for (const json::value& other : arena->at("players").as_array()) {
        const bool isWon = !power || power_ >= other.at("fight").to_number<int64_t>();
        fights_ += Ask("Ladder.ReadyFight", { { "puid", other.at("uid") } })
            && Ask("Ladder.fightEnd", { { "puid", other.at("uid") }, { "isWin", isWon ? 1 : 0 } });
    }
}

/// Climbs the tower until a floor is too difficult.
void OrdinaryLife::ClimbTower()
{
    Ask("Tower.Open");
    Ask("Tower.Raids");
    const auto floor = [this] { return Number(Own("user_tower").at(0), "layer") + 1; };
    for (Ptr<Base_copyActivityTower> next;
        (next = Rows<Base_copyActivityTower, "layer">().First([layer = floor()](const auto& row) { return row.layer == layer; }))
        && CanWin(fmt::format("tower {}", next->layer), next->fightAdvice) && Ask("Tower.StartFight")
        && Ask("Tower.EndFight", { { "isWin", true }, { "fightpro", "" } });)
        ++fights_;
}

/// Uses all tickets for the most difficult campaign battle that the player can win.
void OrdinaryLife::FightInCampaign()
{
    constexpr int64_t campaign = 2; // the number of the campaign in these requests
    const auto fight = [&] {
        auto battles = Own("user_copyactivity_campaign");
        std::ranges::sort(battles, std::greater(), [](const json::object& battle) { return Number(battle, "cid"); });
        return std::ranges::any_of(battles, [&](const json::object& battle) {
            const auto row = Rows<Base_copyactivity_campaign>().Find(int32_t(Number(battle, "cid")));
            return (battle.at("ispass") == true || CanWin(fmt::format("campaign {}", row->id), row->fightAdvice))
                && Ask("CopyActivityCombat.start", { { "cid", row->id }, { "type", campaign } })
                && Ask("CopyActivityCombat.end",
                    { { "cid", row->id }, { "type", campaign }, { "win", 1 }, { "star", "1,1,1" }, { "awards", row->goldNum } });
        });
    };
    while (player_.Has("ticket") > 0 && fight())
        ++fights_;
}

/// Fights the opponents who wear masks, and buys those masks that the main role can use.
void OrdinaryLife::WinMasks()
{
    constexpr int32_t opening = 38;
    if (player_.Has("lv") < opening)
        return;
    const bool isMage = Rows<Base_pet>().Find(int32_t(player_.Has("roleId")))->career == 3;
    const auto column = [&](const char* name) { return values::Numbers(player_.All().at("user_flourish").at(name).as_string()); };
    const auto foes = column("fight"), masks = column("mask"), states = column("status");
    for (size_t i = 0; i < foes.size(); ++i) {
        if (states[i] != 0)
            continue;
        if (!Ask("Flourish.startFight", { { "fid", foes[i] } }) || !Ask("Flourish.endFight", { { "idx", i }, { "isWin", 1 } }))
            return;
        ++fights_;
        const std::string property = Rows<Base_flourish_mask>().Find(masks[i])->property;
        if (property != "{}" && property.find(isMage ? "pAtk" : "mAtk") == property.npos)
            Ask("Flourish.buyMask", { { "idx", i } });
    }
}

// ---- Fights and missions ----

/// Wins a stage. Returns false if the server refuses the fight, such as without stamina.
bool OrdinaryLife::Fight(int64_t stage)
{
    const bool isWon = Ask("Copy.goFight", { { "cid", stage }, { "frenzy", 0 } })
        && Ask("Copy.endFight", { { "cid", stage }, { "win", 1 }, { "star", "1,1,1" } });
    fights_ += isWon;
    return isWon;
}

/// Does the next mission of the story, unless its award would lift the player above the level `most`. Returns whether it was tried.
bool OrdinaryLife::DoNextMission(int32_t most)
{
    const auto missions = Own("user_mission");
    const auto mission = std::ranges::find_if(
        missions, [](const json::object& each) { return Rows<Base_mission>().Find(int32_t(Number(each, "mid")))->isMain == story; });
    if (mission == missions.end())
        return false;
    const auto row = Rows<Base_mission>().Find(int32_t(Number(*mission, "mid")));
    const auto beyond = Level(most + 1);
    if (beyond && Level(player_.Has("lv"))->exp2 + player_.Has("exp") + ExperienceIn(row->award) >= beyond->exp2)
        return false;
    if (mission->at("isReceive") == false)
        Ask("Mission.ReceiveMission", { { "mid", row->id } });
    if (player_.Has("lv") < row->lv)
        return false;
    if (const json::value* stage = row->idictProperty().if_contains("cid"); stage && mission->at("status") == 0)
        if (const auto cid = stage->to_number<int32_t>();
            !CanWin(fmt::format("stage {}", cid), Rows<Base_copy>().Find(cid)->fightAdvice) || !Fight(cid))
            return false;
    return Ask("Mission.GetMissionAward", { { "mid", row->id } });
}

/// Fights once in each elite and hard stage that the player's level has unlocked.
void OrdinaryLife::ClearNewStages()
{
    for (const json::object& stage : Own("user_copy"))
        if (Number(stage, "isPass") == 0 && Number(stage, "copyType") > 1 // elite and hard stages
            && Rows<Base_copy>().Find(int32_t(Number(stage, "copyID")))->openLv < player_.Has("lv"))
            Fight(Number(stage, "copyID"));
}

/// Raises the player by one level as if by repeating stages: the latest ones are swept, and the missing experience is given.
void OrdinaryLife::PlayAgain()
{
    constexpr int64_t times = 10, stages = 4;
    const auto known = Own("user_copy");
    std::vector<int64_t> latest;
    for (auto stage = known.rbegin(); stage != known.rend() && std::ssize(latest) < stages; ++stage)
        if (Number(*stage, "isPass") == 1 && Number(*stage, "copyType") == 1)
            latest.push_back(Number(*stage, "copyID"));
    const int64_t stamina = player_.Has("action"), feathers = player_.Has("i_1045");
    player_.Give("action:10000,i_1045:100"); // stamina and sweep items, which a player would collect within some days
    for (const int64_t stage : latest)
        if (Ask("Raids.StartRaids", { { "cid", stage }, { "modifiedNum", times } }))
            fights_ += times;
    player_.Record("user")["action"] = stamina;
    player_.Row("user_item", 1045, "iid")["num"] = feathers;
    player_.Give(fmt::format("exp:{}", Level(player_.Has("lv") + 1)->exp - player_.Has("exp")));
}

/// Collects the awards for titles, side missions and the stars of chapters.
void OrdinaryLife::Collect()
{
    for (const json::object& title : Own("user_title"))
        if (title.at("status") == 1 && title.at("isGet") == 0)
            Ask("Title.UpdateGetStatus", { { "tid", title.at("tid") } }); // as a client does after showing the new title
    for (const json::object& mission : Own("user_mission"))
        if (Number(mission, "status") == 1 && Rows<Base_mission>().Find(int32_t(Number(mission, "mid")))->isMain != story)
            Ask("Mission.GetMissionAward", { { "mid", Number(mission, "mid") } });
    std::map<std::tuple<int32_t, int32_t>, int64_t> stars, boxes;
    for (const json::object& stage : Own("user_copy"))
        stars[{ int32_t(Number(stage, "chapter")), int32_t(Number(stage, "copyType")) }]
            += std::ranges::count(stage.at("starMissionStatus").as_string(), '1');
    for (const auto& box : Rows<Base_area_starBox, "chapter, copyType, star">().All())
        if (const int64_t index = ++boxes[{ box->chapter, box->copyType }];
            stars[{ box->chapter, box->copyType }] >= box->star && opened_.insert(box->id).second)
            Ask("Copy.GetBoxPrize", { { "chapter", box->chapter }, { "copyType", box->copyType }, { "index", index } });
}

// ---- Making heroes stronger ----

void OrdinaryLife::Spend()
{
    hasGrown_ = true;
    Collect();
    JoinGuild();
    OpenChests();
    WearBest();
    LineUp();
    Feed();
    RaiseHeroes();
    Strengthen();
    RaiseSkills();
    CareForMounts();
}

/// Joins the guild "The Lanterns", whose leader Corvo admits everybody.
void OrdinaryLife::JoinGuild()
{
    constexpr int64_t lanterns = 7;
    if (player_.Has("gid") == 0 && player_.Has("lv") >= 18 && Ask("Guild.applyGuild", { { "gid", lanterns } })) // guilds open at level 18
        game_.Ask(game_.Named("Corvo"), "Guild.Audit", { { "fid", player_.Uid() }, { "type", 1 } });
}

/// Opens chests for which the player has a key, and summons heroes for whom there are enough cards.
void OrdinaryLife::OpenChests()
{
    constexpr std::pair<const char*, int32_t> keys[] { { "i_719001", 11 }, { "i_719002", 12 }, { "i_719003", 13 }, { "i_1218", 1 },
        { "i_1219", 2 } };
    for (const auto& [key, chest] : keys)
        while (player_.Has(key) > 0 && Ask("Box.pump", { { "type", chest }, { "num", 1 } })) { }
    for (const json::object& hero : Own("user_pet"))
        if (Number(hero, "lv") == 0 && Number(hero, "card") >= Rows<Base_pet>().Find(int32_t(Number(hero, "pid")))->need)
            Ask("Composite.SynthesisPet", { { "pid", Number(hero, "pid") } });
}

/// Puts on the equipment of the highest quality for each slot, and among equal pieces the one with the highest level.
void OrdinaryLife::WearBest()
{
    const int64_t role = player_.Has("roleId");
    const int32_t career = Rows<Base_pet>().Find(int32_t(role))->career;
    std::map<int32_t, std::tuple<int32_t, bool, int64_t, int64_t>> best; // by slot: quality, whether it is worn, level, id
    for (const json::object& piece : Own("user_equip")) {
        const auto row = Rows<Base_equip>().Find(int32_t(Number(piece, "eid")));
        if (row->career == 0 || row->career == career)
            best[row->type] = std::max(
                best[row->type], std::tuple(row->quality, Number(piece, "position") == role, Number(piece, "lv"), Number(piece, "id")));
    }
    std::vector<int64_t> news;
    for (const auto& [place, piece] : best)
        if (!std::get<1>(piece))
            news.push_back(std::get<3>(piece));
    if (!news.empty())
        Ask("Equip.equip", { { "eids", values::Join(news) }, { "pid", role } });
}

/// Uses strengthening items, and spare equipment of the lowest quality, for the worn piece with the lowest level. Pieces that have reached
/// their highest level evolve.
void OrdinaryLife::Strengthen()
{
    for (const json::object& item : Own("user_item"))
        if (const auto iid = int32_t(Number(item, "iid")); Rows<Base_item>().Find(iid)->type == strengthening)
            while (player_.Has(fmt::format("i_{}", iid)) > 0)
                if (!StrengthenWith("useid", fmt::format("i_{}:{}", iid, std::min<int64_t>(5, player_.Has(fmt::format("i_{}", iid))))))
                    break;
    std::vector<std::pair<int32_t, int64_t>> spare; // quality, id
    for (const json::object& piece : Own("user_equip"))
        if (Number(piece, "position") == 0)
            spare.emplace_back(Rows<Base_equip>().Find(int32_t(Number(piece, "eid")))->quality, Number(piece, "id"));
    std::ranges::sort(spare);
    constexpr size_t kept = 6;
    for (size_t i = 0; i + kept < spare.size(); ++i)
        StrengthenWith("stuffid", fmt::format("{}:1", spare[i].second));
}

/// Feeds these things to the worn piece with the lowest level.
bool OrdinaryLife::StrengthenWith(const char* kind, const std::string& things)
{
    json::object least;
    for (const json::object& piece : Own("user_equip")) {
        const auto row = Rows<Base_equip>().Find(int32_t(Number(piece, "eid")));
        const bool isGrown = Number(piece, "lv") >= row->maxlv;
        if (Number(piece, "position") == 0 || (isGrown && !Ask("Equip.RiseLv", { { "id", piece.at("id") } })))
            continue;
        if (least.empty() || Number(piece, "lv") < Number(least, "lv"))
            least = piece;
    }
    return !least.empty() && Ask("Equip.UpdateLv", { { "id", least.at("id") }, { kind, things } });
}

std::vector<int64_t> OrdinaryLife::Fighters() const
{
    std::vector<int64_t> fighters;
    for (const int32_t pid : values::Numbers(player_.All().at("user").at("adventureFormation").as_string()))
        if (pid != 0)
            fighters.push_back(pid);
    return fighters;
}

/// Puts the main role and the best other heroes into the line-ups.
void OrdinaryLife::LineUp()
{
    std::vector<std::tuple<int32_t, int64_t, int64_t>> others; // quality, level, id
    for (const json::object& hero : Own("user_pet"))
        if (const auto row = Rows<Base_pet>().Find(int32_t(Number(hero, "pid"))); row->lead == 0 && Number(hero, "lv") > 0)
            others.emplace_back(row->quality, Number(hero, "lv"), Number(hero, "pid"));
    std::ranges::sort(others, std::greater());
    std::vector<int64_t> lineup { player_.Has("roleId") };
    for (const auto& [quality, lv, pid] : others) {
        const auto place = Rows<Base_formation_open, "position">().First(
            [&](const Base_formation_open& each) { return each.position == int32_t(lineup.size()) + 1; });
        if (lineup.size() < places && place && player_.Has("lv") >= place->openlv)
            lineup.push_back(pid);
    }
    lineup.resize(places);
    const std::string text = values::Join(lineup);
    if (player_.All().at("user").at("adventureFormation") == json::value(text))
        return;
    Ask("Formation.SetFormation", { { "keystr", "adventureFormation" }, { "posstr", text } });
    lineup.back() = 0; // the other line-ups have no assisting hero
    for (const char* formation : { "challengeFormation", "tiantiFormation", "towerFormation" })
        Ask("Formation.SetFormation", { { "keystr", formation }, { "posstr", values::Join(lineup) } });
}

/// Gives potions to the heroes whose level is below the player's. The largest potions come first, as long as none of their experience is
/// wasted.
void OrdinaryLife::Feed()
{
    const int64_t lv = player_.Has("lv");
    for (const int64_t pid : Fighters()) {
        const json::object hero = player_.Row("user_pet", pid, "pid");
        if (pid == player_.Has("roleId") || Number(hero, "lv") >= lv)
            continue;
        int64_t missing = Level(lv)->pexp2 - Level(Number(hero, "lv"))->pexp2 - Number(hero, "exp");
        for (const int32_t potion : BaseIDSet::ITEM_EXP_BOTTLE | std::views::reverse) {
            const int64_t exp = Number(Rows<Base_item>().Find(potion)->propertyData(), "pexp");
            if (const int64_t count = std::min(player_.Has(fmt::format("i_{}", potion)), missing / exp); count > 0) {
                Ask("Pet.UpPetLv", { { "id", hero.at("id") }, { "iid", std::to_string(potion) }, { "num", std::to_string(count) } });
                missing -= count * exp;
            }
        }
    }
}

/// Raises the heroes who fight as far as their materials allow, and equips them with runes.
void OrdinaryLife::RaiseHeroes()
{
    for (const int64_t pid : Fighters()) {
        while (Ask("Pet.Upgrow", { { "pid", pid } })) { }
        while (Ask("Rune.EquipRune", { { "pid", pid }, { "index", -1 } }) && Ask("Rune.RiseRune", { { "pid", pid } })) { }
    }
}

/// Raises skills as long as a step costs less than a tenth of the player's gold.
void OrdinaryLife::RaiseSkills()
{
    for (const int64_t pid : Fighters()) {
        const auto row = Rows<Base_pet>().Find(int32_t(pid));
        // main roles have skills for each career, of which only those for their first one count
        const auto listed = [&](std::string_view careers) {
            for (const std::string& career : values::Split(careers, '|'))
                if (values::ParseInt(values::Entry(career, 0, ':')) == row->career)
                    return std::string(values::Entry(career, 1, ':'));
            return std::string();
        };
        const std::vector<int32_t> skills = values::Numbers(listed(row->skillProperty));
        const std::string learnt(player_.Row("user_pet", pid, "pid").at("skillnormal").as_string());
        const std::vector<int32_t> levels = values::Numbers(values::Entry(listed(learnt), 0, '#'));
        for (size_t i = 0; i < std::min(skills.size(), levels.size()); ++i) {
            const json::object params { { "career", row->career }, { "pid", pid }, { "skillid", skills[i] }, { "type", 0 } };
            for (int32_t lv = levels[i]; lv > 0 && Rows<Base_skill>().Find(skills[i])->GoldGet(lv) * 10 < player_.Has("gold"); ++lv)
                if (!Ask("Skill.UpdateSkillLv", params))
                    break;
        }
    }
}

/// Hatches and equips mounts, and raises the one that is equipped.
void OrdinaryLife::CareForMounts()
{
    for (const json::object& mount : Own("user_ride")) {
        const json::object params { { "rid", mount.at("rid") } };
        if (Number(mount, "lv") == 0)
            Ask("Ride.hatchEnd", { { "rid", std::to_string(Number(mount, "rid")) } });
        else if (std::ranges::none_of(Own("user_ride"), [](const json::object& each) { return Number(each, "equip") == 1; }))
            Ask("Ride.EquipRide", params);
        else if (Number(mount, "equip") == 1 && !Ask("Ride.cLvUp", params))
            Ask("Ride.RankUp", params);
    }
}
