#include "servers/game.h"
#include "servers/residents.h"

#include "data/base/dbhandle.h"
#include "data/gems-items/rows.h"
#include "data/heroes/rows.h"
#include "data/player/rows.h"
#include "data/skills/opening.h"
#include "data/skills/rows.h"
#include "platform/values/lists.h"

namespace {

using server::Player;

/// Creates the skills in a hero's record from a table's list. That contains skills by career, "1:100200,100201|2:…"; the result has the
/// skills' levels and places: "1:8,8#0,1|2:…".
std::string Learnt(
    std::string_view skills, int32_t lv, int32_t firstPlace,
    const std::function<bool(int32_t place)>& isOpen = [](int32_t) { return true; })
{
    std::string text;
    for (const std::string& career : values::Split(skills, '|')) {
        const size_t colon = career.find(':');
        std::string levels, places;
        for (int32_t i = 0; i < std::ssize(values::Split(std::string_view(career).substr(colon + 1), ',')); ++i) {
            const char* comma = i > 0 ? "," : "";
            levels += fmt::format("{}{}", comma, isOpen(i) ? lv : 0);
            places += fmt::format("{}{}", comma, lv > 0 ? firstPlace + i : 0);
        }
        text += fmt::format("{}{}:{}#{}", text.empty() ? "" : "|", std::string_view(career).substr(0, colon), levels, places);
    }
    return text;
}

constexpr int32_t lieutenant = 4; // the place of the lieutenant, who only exists in the adventure's line-up

/// Creates the record of a hero. Level 0 means that the hero isn't summoned and the player only has its cards. `position` is the place in
/// the line-up, or 0.
json::object Hero(int32_t pid, int32_t lv, int32_t position)
{
    const int32_t fights = position < lieutenant ? position : 0;
    const auto known = DBH().GetBaseData<Base_pet>(pid);
    const auto row = known ? known : New<Base_pet>();
    const int32_t skillLv = lv > 0 ? 1 + lv / 3 : 0, grow = 1 + lv / 10;
    const auto isOpen = [&](int32_t place) { return IsSkillOpen(*row, place, lv, grow); };
    return { { "pid", pid }, { "lv", lv }, { "grow", grow }, { "upgrade", lv / 20 }, { "blood", 100 }, { "rune", "0,0,0,0,0,0" },
        { "card", 0 }, { "wh", 0 }, { "position", position }, { "positionLadder", fights }, { "positionTower", fights }, { "revival", 0 },
        { "exp", 0 }, { "property", "" }, { "tactics", "" }, { "equiplv", 0 },
        { "skillnormal", Learnt(row->skillProperty, skillLv, /*firstPlace=*/0, isOpen) },
        { "skillaoyi", Learnt(row->skillAoyiProperty, lv < 20 ? 0 : skillLv / 2, /*firstPlace=*/1) }, // no ultimates below level 20
        { "skillawake", Learnt(row->skillAwakeProperty, /*lv=*/0, /*firstPlace=*/0) } };
}

/// Adds a summoned hero with some cards. In position 1 it is the main role.
void AddHero(Player& player, int32_t pid, int32_t lv, int32_t position)
{
    json::object hero = Hero(pid, lv, position);
    hero["card"] = 12; // cards of the hero, which are needed for upgrades
    if (position == 1)
        hero["id"] = 1; // the first hero is the main role, whose id is always 1
    player.Add("user_pet", std::move(hero));
}

/// Awards that are counted in the hero's record: cards ("pf") and fuel for the soul ("wh").
const server::Goods cards("pf", "user_pet", "pid", "card", [](int32_t pid) { return Hero(pid, /*lv=*/0, /*position=*/0); });
const server::Goods fuel("wh", "user_pet", "pid", "wh", [](int32_t pid) { return Hero(pid, /*lv=*/0, /*position=*/0); });

/// Returns whether a hero's runes have reached the tier that unlocks its ultimate skill.
bool IsUltimateOpen(int32_t pid, int64_t tier)
{
    const auto opens = DBH().SelectFirstDB<Base_skill_aoyiopen>("base_skill_aoyiopen", "pid = ?", {}, { pid });
    return !opens || tier >= values::Numbers(opens->property).at(0);
}

/// Summons a hero. The player keeps the cards and the fuel for it.
void Join(Player& player, int32_t pid, int32_t lv)
{
    player.Give(fmt::format("pf_{}:0", pid));
    json::object& row = player.Row("user_pet", pid, "pid");
    for (auto& [name, value] : Hero(pid, lv, /*position=*/0))
        if (name != "card" && name != "wh")
            row[name] = value;
    if (!IsUltimateOpen(pid, row["upgrade"].to_number<int64_t>()))
        row["skillaoyi"] = Learnt(DBH().GetBaseData<Base_pet>(pid)->skillAoyiProperty, /*lv=*/0, /*firstPlace=*/1);
    player.Did("hero joins", 1, pid);
}

/// The award "p_1003:1" is a hero. The functions tell whether the player has the hero, summon it, and choose another award if he has it.
const server::Goods heroGoods(
    "p",
    [](const Player& player, int32_t pid) -> int64_t {
        return player.HasRow("user_pet", pid, "pid") && player.Row("user_pet", pid, "pid").at("lv") != 0;
    },
    [](Player& player, int32_t pid, int64_t) { Join(player, pid, /*lv=*/1); },
    // If the player has the hero already, he gets as many cards as are needed to summon it.
    [](const Player& player, int32_t pid, int64_t count) {
        const auto base = DBH().GetBaseData<Base_pet>(pid);
        return player.Has(fmt::format("p_{}", pid)) ? fmt::format("pf_{}:{}", pid, (base ? base->need : 0) * count) : "";
    });

/// Adds the main role and the first heroes: ten for accounts that begin with some progress, otherwise one.
void AddHeroes(Player& player, bool hasMetMany)
{
    const auto roleId = static_cast<int32_t>(player.Has("roleId"));
    const auto lv = static_cast<int32_t>(player.Has("lv"));
    AddHero(player, roleId, lv, /*position=*/1);
    std::vector<int32_t> lineup { roleId, 0, 0, 0 };
    int32_t position = 2;
    for (const auto& row : DBH().SelectDB<Base_pet>("base_pet", "lead = 0 and isShow = 1", "id")) {
        if (position > (hasMetMany ? 11 : 2))
            break;
        const bool isPlaced = position <= lieutenant;
        AddHero(player, row->id, std::max(1, lv - position), isPlaced ? position : 0);
        if (isPlaced)
            lineup[position - 1] = row->id;
        ++position;
    }
    json::object& user = player.Record("user");
    user["fightlv"] = player.HasHeadStart() ? 6 : 0;
    user["adventureFormation"] = values::Join(lineup);
    lineup.back() = 0;
    for (const char* formation : { "challengeFormation", "tiantiFormation", "towerFormation" })
        user[formation] = values::Join(lineup);
    for (const char* single : { "nanManFormation", "teamWarFormation", "rankingFormation", "rewardFormation" })
        user[single] = fmt::format("{},0", roleId); // these line-ups consist of one hero, without a lieutenant
}

/// Updates the levels of the player's bonds, which depend on the hero with the fewest stars in each bond.
void RenewBonds(Player& player)
{
    json::object& record = player.Record("user_fetters");
    std::vector<std::string> levels = values::SplitAll(record["lv"].as_string());
    for (const auto& bond : DBH().SelectDB<Base_fetters>("base_fetters", {}, "id")) {
        int64_t least = 1000; // more stars than any hero has
        for (const int32_t pid : values::Numbers(bond->hero)) {
            const bool isHere = player.Has(fmt::format("p_{}", pid)) > 0;
            least = std::min(least, isHere ? player.Row("user_pet", pid, "pid")["grow"].to_number<int64_t>() : 0);
        }
        const std::vector<int32_t> steps = values::Numbers(bond->lv_up);
        levels.resize(std::max(levels.size(), size_t(bond->id)), "0");
        levels[bond->id - 1] = std::to_string(std::ranges::count_if(steps, [least](int32_t step) { return least >= step; }));
    }
    record["lv"] = values::Join(levels);
}

/// The heroes, star parts and bonds with which a player begins.
const server::Share heroes("heroes", [](Player& player) {
    AddHeroes(player, player.HasHeadStart());
    if (player.HasHeadStart()) // the first three parts are worn, each at the place that the last digit of its id names
        for (const int32_t part : { 10041, 10042, 10043, 10044, 10045, 10081, 10086 })
            player.Add("user_pet_star_item",
                { { "sid", part }, { "pos", part < 10044 ? part % 10 : 0 }, { "refine_lv", part % 3 }, { "add_success", 0 } });
    player.Record("user_fetters") = { { "uid", player.Uid() }, { "fid", "1,2,3,4" }, { "lv", "" } };
    RenewBonds(player);
});

/// Residents, who are played by the server, get heroes of a higher level when they grow.
const server::Watch residents("resident grows", [](Player& player, const server::Deed&) {
    player.Rows("user_pet").clear();
    AddHeroes(player, player.Has("lv") >= 15);
    RenewBonds(player);
});

/// Returns the record of a hero that the player has summoned. Refuses the request for others.
json::object& HeroOf(Player& player, int64_t pid)
{
    json::object& hero = player.Row("user_pet", pid, "pid");
    if (hero["lv"] == 0)
        throw server::Refusal({ "That hero isn't with you yet.", "尚未拥有该武将" });
    return hero;
}

/// Exchanges the places of two main roles in all line-ups. `before` and `now` are their ids.
void ChangePlaces(Player& player, int64_t before, int64_t now)
{
    const std::string old = std::to_string(before), other = std::to_string(now);
    for (auto& [name, value] : player.Record("user"))
        if (std::string_view(name).ends_with("Formation") && value.is_string()) {
            std::vector<std::string> places = values::SplitAll(value.as_string());
            for (std::string& place : places)
                place = place == old ? other : place == other ? old : place;
            value = values::Join(places);
        }
    json::object &left = player.Row("user_pet", before, "pid"), &entered = player.Row("user_pet", now, "pid");
    for (const char* column : { "position", "positionLadder", "positionTower" }) {
        left.emplace(column, 0);
        entered.emplace(column, 0);
        std::swap(left.at(column), entered.at(column));
    }
}

/// Changes the main role that the player uses. If he doesn't have this role yet, it is added.
json::object ExchangeRole(Player& player, const json::object& params)
{
    const auto pid = params.at("pid").to_number<int32_t>();
    json::value& owned = player.Record("user")["haverole"];
    const auto row = DBH().GetBaseData<Base_pet>(pid);
    if (!row || !row->lead)
        throw server::Refusal({ "There is no such character.", "没有这个主角" });
    if (values::NamesId(owned.as_string(), pid)) {
        ChangePlaces(player, player.Has("roleId"), pid);
        player.Record("user")["roleId"] = pid;
        return {};
    }
    const std::vector<int32_t> levels = values::Numbers(player.Record("baseInit")["openRoleLv"].as_string());
    if (const size_t place = values::Split(owned.as_string()).size(); place >= levels.size() || player.Has("lv") < levels[place])
        throw server::Refusal({ "Your level is too low.", "等级不足" });
    owned = fmt::format("{},{}", std::string_view(owned.as_string()), pid);
    Join(player, pid, static_cast<int32_t>(player.Has("lv")));
    player.Row("user_pet", pid, "pid")["exp"] = player.Has("exp"); // all main roles have the experience of the player
    player.Give(fmt::format("pf_{}:12", pid));
    RenewBonds(player); // the new role may complete a bond
    player.Did("role joins", 1, pid);
    return {};
}

/// Stores a line-up. The places in three of them are also stored with each hero.
json::object SetFormation(Player& player, const json::object& params)
{
    constexpr std::string_view ending = "Formation";
    const std::string name(params.at("keystr").as_string());
    const std::string places(params.at("posstr").as_string());
    const std::vector<int32_t> heroes = values::Numbers(places);
    if (!name.ends_with(ending) || !player.Record("user").contains(name) || std::ssize(heroes) - std::ranges::count(heroes, 0) > lieutenant)
        throw server::Refusal({ "There is no such line-up.", "没有这个阵容" });
    if (std::ranges::count(heroes, 0) == std::ssize(heroes))
        throw server::Refusal({ "Put at least one hero into the line-up.", "阵容中至少需要一位武将" });
    for (const int32_t pid : heroes) {
        const auto row = DBH().GetBaseData<Base_pet>(pid);
        const bool isOtherRole = row && row->lead && pid != player.Has("roleId");
        if (pid != 0 && (isOtherRole || player.Has(fmt::format("p_{}", pid)) == 0 || std::ranges::count(heroes, pid) > 1))
            throw server::Refusal({ "Only heroes who are with you can stand in a line-up.", "只有已拥有的武将可以上阵" });
    }
    player.Record("user")[name] = places;
    const std::map<std::string_view, const char*> columns { { "adventureFormation", "position" },
        { "challengeFormation", "positionLadder" }, { "towerFormation", "positionTower" } };
    if (const auto column = columns.find(name); column != columns.end()) {
        for (json::value& hero : player.Rows("user_pet")) {
            const auto place = std::ranges::find(heroes, hero.at("pid").to_number<int32_t>());
            hero.as_object()[column->second] = place == heroes.end() ? 0 : place - heroes.begin() + 1;
        }
    }
    return {};
}

/// Summons a hero, which uses up its cards.
json::object Summon(Player& player, const json::object& params)
{
    const auto pid = params.at("pid").to_number<int32_t>();
    const auto row = DBH().GetBaseData<Base_pet>(pid);
    if (!row || row->lead || player.Has(fmt::format("p_{}", pid)))
        throw server::Refusal({ "That hero can't be summoned.", "该武将无法招募" });
    player.Take(fmt::format("pf_{}:{}", pid, row->need));
    const std::string awards = player.Give(fmt::format("p_{}:1", pid));
    RenewBonds(player);
    return { { "addWards", awards } };
}

/// Sells a hero that the player doesn't have yet.
json::object Buy(Player& player, const json::object& params)
{
    const auto pid = params.at("pid").to_number<int32_t>();
    const auto row = DBH().GetBaseData<Base_pet>(pid);
    if (!row || row->lead || row->price.empty() || player.Has(fmt::format("p_{}", pid)))
        throw server::Refusal({ "That hero isn't for sale.", "该武将不出售" });
    player.Take(row->price);
    return { { "addWards", player.Give(fmt::format("p_{}:1", pid)) } };
}

/// Creates a robot (a player controlled by the computer) of the player's level. `number` chooses its name, so that the robots of a team
/// have different names.
json::object Robot(Player& player, size_t number = 0)
{
    static constexpr server::Words names[] { { "Straw Guard", "稻草守卫" }, { "Barrel Guard", "木桶守卫" }, { "Canvas Guard", "帆布守卫" },
        { "Lantern Guard", "灯笼守卫" } };
    const auto lv = static_cast<int32_t>(player.Has("lv"));
    const auto all = DBH().SelectDB<Base_pet>("base_pet", "lead = 0 and isShow = 1", "id");
    json::array pets;
    for (size_t first = player.Chance().Below(all.size()), i = 0; i < 3; ++i) {
        json::object hero = Hero(all[(first + 5 * i) % all.size()]->id, std::max(1, lv - 2), 1 + static_cast<int32_t>(i));
        hero["id"] = static_cast<int32_t>(i) + 1;
        hero["uid"] = 0;
        pets.push_back(std::move(hero));
    }
    return { { "uid", 0 }, { "name", server::Say(names[number % std::size(names)]) }, { "lv", lv }, { "vip", 0 }, { "coe", "1,1,1,1,1" },
        { "pets", std::move(pets) } };
}

/// Returns a robot, or a team of robots if `params` contains "num".
json::object Robots(Player& player, const json::object& params)
{
    if (!params.contains("num"))
        return { { "player", Robot(player) } };
    json::array robots;
    const auto count = size_t(std::clamp<int64_t>(params.at("num").to_number<int64_t>(), 1, 10));
    while (robots.size() < count)
        robots.push_back(Robot(player, robots.size()));
    for (json::value& mate : robots) // the robots of a team are weaker, so that the player matters
        mate.as_object()["coe"] = server::teamMateFactors;
    return { { "player", std::move(robots) } };
}

// ---- Improving heroes ----

/// Adds experience to a hero. A hero can't have a higher level than the player. But each new level also gives the player experience, and a
/// new level of the player lets the hero continue.
void Train(Player& player, int64_t id, int64_t gain)
{
    const json::object& hero = player.Row("user_pet", id);
    int64_t exp = hero.at("exp").to_number<int64_t>() + gain, lv = hero.at("lv").to_number<int64_t>();
    const auto levels = DBH().SelectDB<Base_exp>("base_exp", {}, "lv");
    for (const auto& next : levels) {
        if (next->lv != lv + 1)
            continue;
        if (exp >= next->pexp && lv >= player.Has("lv"))
            exp = next->pexp - 1;
        if (exp < next->pexp)
            break;
        exp -= next->pexp;
        const auto left = std::ranges::find(levels, lv, [](const auto& each) { return int64_t(each->lv); });
        if (left != levels.end() && (*left)->addExp > 0)
            player.Give(fmt::format("exp:{}", (*left)->addExp));
        ++lv;
    }
    json::object& fed = player.Row("user_pet", id);
    const int64_t risen = lv - fed["lv"].to_number<int64_t>();
    fed["exp"] = std::min<int64_t>(exp, INT32_MAX);
    fed["lv"] = lv;
    if (risen > 0)
        player.Did("raise hero", risen);
}

/// The award "pexp_1003:30" is experience for one hero, such as after a fight.
const server::Goods practice(
    "pexp", [](const Player&, int32_t) -> int64_t { return 0; },
    [](Player& player, int32_t pid, int64_t change) {
        Train(player, player.Row("user_pet", pid, "pid").at("id").to_number<int64_t>(), change);
    });

/// Returns how much experience a hero can get until it would have a higher level than the player.
int64_t RoomFor(Player& player, const json::object& hero)
{
    int64_t room = -1 - hero.at("exp").to_number<int64_t>(); // -1: with the last point, the hero would reach the level above the player's
    for (const auto& level :
        DBH().SelectDB<Base_exp>("base_exp", "lv > ? and lv <= ?", {}, { hero.at("lv").to_number<int64_t>(), player.Has("lv") + 1 }))
        room += level->pexp;
    return std::max<int64_t>(0, room);
}

/// Uses potions on a hero. Those that would have no effect stay in the bag. The request succeeds nevertheless, because missions count it.
json::object Feed(Player& player, const json::object& params)
{
    const auto id = params.at("id").to_number<int64_t>();
    const std::vector<int32_t> items = values::Numbers(params.at("iid").as_string()),
                               counts = values::Numbers(params.at("num").as_string());
    if (player.Row("user_pet", id)["lv"] == 0 || items.empty() || items.size() != counts.size()
        || std::ranges::any_of(counts, [](int32_t count) { return count < 1; }))
        throw server::Refusal({ "No potion was used.", "没有使用经验药水" });
    for (size_t i = 0; i < items.size(); ++i) {
        const auto row = DBH().GetBaseData<Base_item>(items[i]);
        const json::value* taught = row ? row->propertyData().if_contains("pexp") : nullptr;
        const int64_t each = taught ? ReadWhole(*taught, 0, INT32_MAX) : 0;
        if (each < 1)
            throw server::Refusal({ "No potion was used.", "没有使用经验药水" });
        int64_t left = counts[i];
        while (const int64_t drunk = std::min(left, (RoomFor(player, player.Row("user_pet", id)) + each - 1) / each)) {
            player.Take(fmt::format("i_{}:{}", items[i], drunk));
            Train(player, id, drunk * each); // this may raise the player's level, so that the hero can use more potions
            left -= drunk;
        }
    }
    return {};
}

/// Gives a hero another star. Except for main roles, this also brings the player experience.
json::object RaiseStar(Player& player, const json::object& params)
{
    const auto pid = params.at("pid").to_number<int32_t>();
    const auto row = DBH().GetBaseData<Base_pet>(pid);
    const int64_t grow = HeroOf(player, pid)["grow"].to_number<int64_t>();
    const auto step = DBH().SelectFirstDB<Base_grow>("base_grow", fmt::format("grow = {}", grow));
    if (!step || !DBH().SelectFirstDB<Base_grow>("base_grow", fmt::format("grow = {}", grow + 1)))
        throw server::Refusal({ "All its stars shine already.", "星级已满" });
    if (HeroOf(player, pid)["lv"].to_number<int64_t>() < step->pet_lv)
        throw server::Refusal({ "Its level is too low for that.", "等级不足" });
    std::string costs = step->Material().at(row->quality - 1);
    if (const size_t cards = costs.find("pf:"); cards != costs.npos) // the table doesn't say whose cards are meant: those of this hero
        costs.insert(cards + 2, fmt::format("_{}", pid));
    player.Take(costs);
    HeroOf(player, pid)["grow"] = grow + 1;
    player.Did("raise star", 1, pid);
    RenewBonds(player);
    const std::vector<int32_t> gains = values::Numbers(step->addExp, '|');
    return row->lead ? json::object() : json::object { { "addWards", player.Give(fmt::format("exp:{}", gains.at(row->quality - 1))) } };
}

/// Returns the row with the runes that a hero needs for the next tier.
Ptr<Base_runeUpgrade> NextTier(const json::object& hero)
{
    const auto row = DBH().GetBaseData<Base_pet>(hero.at("pid").to_number<int32_t>());
    const auto tier = DBH().SelectFirstDB<Base_runeUpgrade>(
        "base_rune_grade", fmt::format("grow = {} and heroType = {}", hero.at("upgrade").to_number<int64_t>() + 1, row->heroType));
    return tier ? tier : throw server::Refusal({ "There is no higher tier.", "已达最高阶" });
}

/// Sets the rune of one slot, or all runes that the player has if the index is -1.
json::object WearRunes(Player& player, const json::object& params)
{
    const auto pid = params.at("pid").to_number<int64_t>(), index = params.at("index").to_number<int64_t>();
    const auto tier = NextTier(HeroOf(player, pid));
    std::vector<std::string> worn = values::Split(HeroOf(player, pid)["rune"].as_string());
    std::string taken;
    for (size_t i = 0; i < std::min(worn.size(), tier->runeIdList().size()); ++i) {
        const int32_t rune = tier->runeIdList()[i], needed = tier->runeNumList()[i];
        const auto row = DBH().GetBaseData<Base_rune>(rune);
        if ((index != -1 && index != int64_t(i)) || worn[i] != "0" || !row || HeroOf(player, pid)["lv"].to_number<int64_t>() < row->lv
            || player.Has(fmt::format("f_{}", rune)) < needed)
            continue;
        player.Take(fmt::format("f_{}:{}", rune, needed));
        taken += fmt::format("{}f_{}:{}", taken.empty() ? "" : ",", rune, needed);
        worn[i] = std::to_string(rune);
    }
    if (taken.empty())
        throw server::Refusal({ "No rune in your bag fits here.", "背包中没有合适的符文" });
    HeroOf(player, pid)["rune"] = values::Join(worn);
    return { { "subWards", taken } };
}

/// Raises a hero to the next tier, which uses up its six runes and may open the ultimate skill.
json::object RaiseTier(Player& player, const json::object& params)
{
    json::object& hero = HeroOf(player, params.at("pid").to_number<int64_t>());
    NextTier(hero);
    const std::vector<std::string> worn = values::Split(hero["rune"].as_string());
    if (std::ranges::count(worn, "0") > 0)
        throw server::Refusal({ "You need six runes for the next tier.", "需要六枚符文才能升阶" });
    hero["rune"] = "0,0,0,0,0,0";
    hero["upgrade"] = hero["upgrade"].to_number<int64_t>() + 1;
    if (IsUltimateOpen(hero["pid"].to_number<int32_t>(), hero["upgrade"].to_number<int64_t>())
        && hero["skillaoyi"].as_string().find(":0#") != std::string::npos) // the skill still has level 0
        hero["skillaoyi"]
            = Learnt(DBH().GetBaseData<Base_pet>(hero["pid"].to_number<int32_t>())->skillAoyiProperty, /*lv=*/1, /*firstPlace=*/1);
    return {};
}

/// Raises the player's renown as far as the power of his heroes allows.
json::object RaiseFightLevel(Player& player, const json::object& params)
{
    const int64_t fight = ReadWhole(params.at("fight"), 0, INT64_MAX);
    int64_t lv = player.Has("fightlv");
    for (const auto& row : DBH().SelectDB<Base_power_award>("base_power_award", {}, "lv"))
        if (row->fight <= fight)
            lv = std::max<int64_t>(lv, row->lv);
    player.Record("user")["fightlv"] = lv;
    return {};
}

const server::Answers answers {
    { "Pet.exchangeRole", "pid number", ExchangeRole },
    { "Composite.SynthesisPet", "pid number", Summon },
    { "Pet.buyPet", "pid number", Buy },
    { "Formation.SetFormation", "keystr text, posstr ids", SetFormation },
    { "Pet.UpPetLv", "id user_pet, iid numbers, num numbers", Feed },
    { "Pet.Upgrow", "pid user_pet.pid", RaiseStar },
    { "Rune.EquipRune", "pid user_pet.pid, index -1-5", WearRunes },
    { "Rune.RiseRune", "pid user_pet.pid", RaiseTier },
    { "Fight.UpdateHeroFight", "fight number", RaiseFightLevel },
    { "GuildMercenary.Departure", "pid user_pet.pid, fight number",
        [](Player& player, const json::object& params) -> json::object {
            const auto pid = params.at("pid").to_number<int64_t>();
            HeroOf(player, pid);
            player.Notes("heroes")["mercenary"] = { { "pid", pid }, { "fight", params.at("fight") } };
            return {};
        } },
    { "Skill.selectTactics", "pid user_pet.pid, id number, index number",
        [](Player& player, const json::object& params) -> json::object {
            HeroOf(player, params.at("pid").to_number<int64_t>())["tactics"]
                = fmt::format("{}|{}", params.at("id").to_number<int64_t>(), params.at("index").to_number<int64_t>());
            return {};
        } },
    { "PK.getRobotData", "num? number", Robots },
};

}
