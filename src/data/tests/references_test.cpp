#include "core/awards.h"
#include "core/gameconfig.h"
#include "data/activities/gamerecords.h"
#include "data/base/build.h"
#include "data/player/rows.h"
#include "data/social/ranktype.h"
#include "platform/store/folder.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <regex>
#include <set>

// Rows of the sample content refer to other rows by id. These tests check that all those rows exist, and that texts and rewards fit them.

namespace {

using Cells = std::map<std::string, std::string>;

std::map<std::string, std::vector<Cells>> ReadRows()
{
    std::map<std::string, std::vector<Cells>> tables;
    for (const auto& folder : tables::ContentFolders("src"))
        for (const auto& file : std::filesystem::directory_iterator(folder)) {
            if (file.path().extension() != ".tsv")
                continue;
            std::istringstream lines(store::ReadAll(file.path()));
            std::vector<std::string> columns;
            for (std::string line; std::getline(lines, line);) {
                const std::vector<std::string> cells = values::SplitAll(line, '\t');
                if (columns.empty()) {
                    columns = cells;
                    continue;
                }
                Cells& row = tables[file.path().stem()].emplace_back();
                for (size_t i = 0; i < cells.size() && i < columns.size(); ++i)
                    row[columns[i]] = cells[i];
            }
        }
    return tables;
}

/// The prefixes of things in rewards and costs, such as "i" in "i_1001:5", and the tables with these things.
const std::map<std::string, std::string> things { { "i", "base_item" }, { "e", "base_equip" }, { "ef", "base_equip" }, { "g", "base_gem" },
    { "p", "base_pet" }, { "pf", "base_pet" }, { "d", "base_dress" }, { "df", "base_dress" }, { "r", "base_ride" }, { "rf", "base_ride" },
    { "f", "base_rune" }, { "rb", "base_ride_beast" }, { "ei", "base_plan_egg_item" }, { "si", "base_pet_star_item" } };

/// Columns that contain one or several ids: the table, its column, and the table with the rows of these ids.
constexpr std::array<std::array<const char*, 3>, 45> columns { {
    { "base_copy", "nextPass", "base_copy" },
    { "base_copy", "fightID", "base_fight" },
    { "base_copy", "eid", "base_enemy" },
    { "base_copyActivity", "fightID", "base_fight" },
    { "base_copyActivityDig", "fightID", "base_fight" },
    { "base_copyActivityDig", "fightBossID", "base_fight" },
    { "base_copyActivity_tower", "fightID", "base_fight" },
    { "base_copyactivity_campaign", "nextPass", "base_copyactivity_campaign" },
    { "base_copyactivity_campaign", "fightID", "base_fight" },
    { "base_copyactivity_outcast", "nextPass", "base_copyactivity_outcast" },
    { "base_copyactivity_outcast", "fightID", "base_fight" },
    { "base_copyactivity_outcast", "pid", "base_pet" },
    { "base_copyactivity_famous", "pid", "base_pet" },
    { "base_enemy", "ai", "base_ai" },
    { "base_enemy", "summon", "base_enemy" },
    { "base_enemy", "attacks", "base_skill" },
    { "base_enemy", "skill", "base_skill" },
    { "base_formula", "link", "base_formula" },
    { "base_pet", "ai", "base_ai" },
    { "base_pet", "tacticsSkill", "base_skill_tactics" },
    { "base_pet", "info_weapon", "base_equip" },
    { "base_skill", "buffIds", "base_skill_buff" },
    { "base_skill", "damageIds", "base_skill_damage" },
    { "base_skill_buff", "type", "base_skill_bufftype" },
    { "base_skill_ani", "skillID", "base_skill" },
    { "base_skill_tactics", "skills", "base_skill" },
    { "base_skill_awakeopen", "openSkill", "base_skill" },
    { "base_equip", "skillid", "base_skill" },
    { "base_equip_suit", "eids", "base_equip" },
    { "base_gem", "prevStoneID", "base_gem" },
    { "base_gem", "nextStoneID", "base_gem" },
    { "base_mission", "pre_mission", "base_mission" },
    { "base_mission", "open_mission", "base_mission" },
    { "base_mission", "npc", "base_npc" },
    { "base_ride", "exId", "base_ride" },
    { "base_ride", "nextId", "base_ride" },
    { "base_ride", "beast", "base_ride_beast" },
    { "base_title", "nextId", "base_title" },
    { "base_guild_boss", "pid", "base_enemy" },
    { "base_guild_boss", "fid", "base_fight" },
    { "base_rewardorder_enemy", "eid", "base_enemy" },
    { "base_fetters", "hero", "base_pet" },
    { "base_cardShow", "pid", "base_pet" },
    { "base_pet_star_item", "pid", "base_pet" },
    { "base_dress", "suitId", "base_dress_suit" },
} };

}

TEST(SampleRows, NameOnlyRowsThatExist)
{
    const auto tables = ReadRows();
    std::map<std::string, std::set<std::string>> ids;
    for (const auto& [name, rows] : tables)
        for (const Cells& row : rows)
            if (row.contains("id")) // missions refer to persons by `nid`, their place in the towns
                ids[name].insert(row.at(name == "base_npc" ? "nid" : "id"));

    const std::regex thing(R"((?:^|[^\w])([a-z]{1,2})_(\d+))"), number(R"(\d+)");
    for (const auto& [name, rows] : tables)
        for (const Cells& row : rows)
            for (const auto& [column, cell] : row)
                for (std::sregex_iterator found(cell.begin(), cell.end(), thing), end; found != end; ++found)
                    if (const auto kind = things.find((*found)[1]); kind != things.end()) {
                        const std::string& target = name == "base_formula" ? name : kind->second; // formulas refer to other formulas
                        EXPECT_TRUE(ids[target].contains((*found)[2])) << name << ' ' << column << ": " << cell;
                    }

    for (const auto& [name, column, target] : columns) {
        ASSERT_TRUE(tables.contains(name) && tables.at(name).front().contains(column)) << name << ' ' << column;
        for (const Cells& row : tables.at(name)) {
            const auto cell = row.find(column);
            if (cell == row.end() || cell->second == "-1")
                continue;
            for (std::sregex_iterator found(cell->second.begin(), cell->second.end(), number), end; found != end; ++found)
                EXPECT_TRUE(found->str() == "0" || ids[target].contains(found->str())) << name << ' ' << column << ": " << cell->second;
        }
    }
}

namespace {

/// Returns the source code of the local game server, which also gives, sells and takes things.
std::string ServerSources()
{
    std::string text;
    for (const auto& file : std::filesystem::recursive_directory_iterator("src/features"))
        if (file.path().extension() == ".cpp" && file.path().string().find("server") != std::string::npos)
            text += store::ReadAll(file.path());
    return text;
}

void Collect(const std::string& text, const std::regex& pattern, std::set<std::string>& into)
{
    for (std::sregex_iterator found(text.begin(), text.end(), pattern), end; found != end; ++found)
        into.insert((*found)[1]);
}

/// What players need for costs (`asked`), what they can get repeatedly (`given`), and what the server takes (`taken`), such as "i_1010" or
/// "gold".
struct Supply {
    std::set<std::string> asked, given, taken;

    Supply()
    {
        const std::regex cost("cost|need|compose|resource|material|gradeRune", std::regex::icase);
        const std::regex head(R"(\b([a-zA-Z]+(?:_\d+)?):\d)"), rune(R"((f_\d+))"), sold(R"re("(\w+_\d+)(?::\d+)?[",])re");
        const std::regex server(R"re(Give\((?:fmt::format\()?"(?:\w+:[^"]*,)?([a-z]+):)re"), used(R"((i_\d+):(?:\{|1"))");
        for (const auto& [name, rows] : ReadRows())
            for (const Cells& row : rows)
                for (const auto& [column, cell] : row) {
                    const bool isCost = std::regex_search(column, cost);
                    // missions and the tutorial give their rewards only once
                    if (isCost || (name != "base_mission" && name != "base_mission_drama" && name != "base_newbie"))
                        Collect(cell, head, isCost ? asked : given);
                    if (column == "gradeRune")
                        Collect(cell, rune, asked);
                }
        const std::string sources = ServerSources();
        Collect(sources, server, given);
        Collect(sources, used, taken);
        Collect(store::ReadAll("src/features/shop/server/shops.cpp"), sold, given);
    }
};

}

/// Everything that players need for costs can be got repeatedly. Equipment ("e"), heroes' cards ("pf") and their fuel ("wh") have sources
/// that `Supply` doesn't find.
TEST(SampleRows, AskOnlyForWhatCanBeHad)
{
    Supply supply;
    for (const std::string& head : supply.asked)
        EXPECT_TRUE(head.starts_with("e_") || head == "pf" || head == "wh" || supply.given.contains(head)) << "nothing gives " << head;
    const auto tables = ReadRows();
    for (const Cells& hero : tables.at("base_pet"))
        if (hero.at("isShow") == "1" && hero.at("lead") == "0")
            EXPECT_TRUE(supply.given.contains("pf_" + hero.at("id"))) << "nothing gives cards of " << hero.at("name");
    std::set<std::string> families; // sets and parts of costumes whose pieces can be got; the pieces fit the costumes of both main roles
    for (const Cells& costume : tables.at("base_dress"))
        if (supply.given.contains("df_" + costume.at("id")))
            families.insert(costume.at("suitId") + "/" + costume.at("part"));
    for (const Cells& costume : tables.at("base_dress"))
        if (costume.at("gain_merge") != "-1")
            EXPECT_TRUE(families.contains(costume.at("suitId") + "/" + costume.at("part")))
                << "nothing gives pieces of " << costume.at("name");
}

TEST(SampleRows, GiveOnlyWhatHasAUse)
{
    const std::string kindsToUse = "136"; // types of items that players open (1), compose equipment from (3) or strengthen it with (6)
    const Supply supply;
    const auto tables = ReadRows();
    for (const Cells& item : tables.at("base_item"))
        if (const std::string head = "i_" + item.at("id"); supply.given.contains(head))
            EXPECT_TRUE(kindsToUse.find(item.at("type")) != std::string::npos || supply.asked.contains(head) || supply.taken.contains(head))
                << "nothing takes " << item.at("name");
}

TEST(SampleRows, StarPartsGiveBackNoMoreSoulsThanTheyTook)
{
    int32_t taken = 0;
    const auto tables = ReadRows();
    for (const Cells& level : tables.at("base_pet_refine")) {
        EXPECT_LE(values::ParseInt(level.at("add_decomposition")), taken) << "at level " << level.at("refine_lv");
        taken += values::ParseInt(level.at("soul_num"));
    }
}

/// The quality of a star part decides how far it can be refined. Each step up to there needs a chance, and each level its attributes.
TEST(SampleRows, StarPartsCanReachTheirHighestLevel)
{
    const auto tables = ReadRows();
    const auto steps
        = std::ranges::count_if(tables.at("base_pet_refine"), [](const Cells& level) { return level.at("success_rate") != "0"; });
    std::map<std::string, int64_t> highest;
    for (const Cells& quality : tables.at("base_pet_basis")) {
        const int64_t lv = highest[quality.at("quality")] = values::ParseInt(quality.at("max_lv"));
        EXPECT_LE(lv, steps) << "of quality " << quality.at("quality");
    }
    for (const Cells& part : tables.at("base_pet_star_item"))
        EXPECT_GT(std::ssize(values::Split(part.at("property"), '|')), highest.at(part.at("quality"))) << part.at("name");
}

/// The numbers in a description have to be those in the row's data.
TEST(SampleRows, SayWhatTheyGive)
{
    const auto tables = ReadRows();
    const auto numbersIn = [](const std::string& text) {
        static const std::regex number(R"(\d+)");
        return std::vector<std::string>(std::sregex_token_iterator(text.begin(), text.end(), number), {});
    };
    for (const char* table : { "base_gem", "base_item" })
        for (const Cells& row : tables.at(table)) {
            const std::vector<std::string> given = numbersIn(row.at("property"));
            for (const char* text : { "info", "info_lang_hans" })
                for (const std::string& number : numbersIn(row.at(text)))
                    EXPECT_TRUE(std::ranges::count(given, number) > 0) << row.at("name") << ": " << row.at(text);
        }
    for (const auto& [member, table] : { std::pair("eid", "base_equip"), { "pid", "base_pet" } }) // what fragments and letters become
        for (const Cells& item : tables.at("base_item")) {
            const json::value property = json::parse(item.at("property").empty() ? "{}" : item.at("property"));
            const int32_t id = values::IntIn(property.as_object(), member);
            for (const Cells& thing : tables.at(table))
                for (const char* name : { "name", "name_lang_hans" })
                    EXPECT_TRUE(thing.at("id") != std::to_string(id) || item.at(name).find(thing.at(name)) != std::string::npos)
                        << item.at(name) << " becomes " << thing.at(name);
        }
    for (const Cells& level : tables.at("base_vip_power"))
        for (const Cells& rights : tables.at("base_vip")) {
            if (rights.at("lv") != level.at("lv"))
                continue;
            std::vector<std::string> given;
            for (const std::string right : { "buyPhyT", "goldenTotal", "shopTimes", "friendLimit", "skillTimes", "ladder_num", "team_num",
                     "signNum", "manitoNum", "crapsNum" }) {
                if (right != "skillTimes" || std::stoi(level.at("lv")) >= 2) // skill points can be bought from VIP level 2 on
                    given.push_back(rights.at(right));
            }
            for (const char* text : { "info", "info_lang_hans" })
                EXPECT_EQ(numbersIn(level.at(text)), given) << level.at(text);
        }
    for (const Cells& title : tables.at("base_title")) {
        if (title.at("num") == "0") // titles for the best players, which have no number to reach
            continue;
        EXPECT_EQ(title.at("condition"), title.at("num")) << title.at("name");
        for (const char* text : { "info", "info_lang_hans" })
            EXPECT_EQ(numbersIn(title.at(text)), std::vector { title.at("num") }) << title.at(text);
    }
    for (const Cells& places : tables.at("base_prize_rank")) {
        const std::set<std::string> ends { places.at("s"), places.at("e") };
        for (const char* name : { "name", "name_lang_hans" }) {
            const std::vector<std::string> said = numbersIn(places.at(name));
            EXPECT_EQ(std::set(said.begin(), said.end()), ends) << places.at(name);
        }
    }
    for (const Cells& text : tables.at("base_explain"))
        for (const char* content : { "content", "content_lang_hans" })
            if (text.at("id") == "718005")
                EXPECT_EQ(numbersIn(text.at(content)), std::vector { std::to_string(User_chest::mostADay) }) << text.at(content);
    for (const Cells& level : tables.at("base_experience_dig"))
        for (const char* hidden : { "gem_award", "monster_award", "boss_award" })
            for (const Award& award : ReadAwards(level.at(hidden)))
                EXPECT_NE(("," + level.at("outAward")).find("," + award.Head() + ":"), std::string::npos)
                    << level.at("name") << " doesn't show " << award.Head();
    // The pages of heroes show `mov` as "Speed", so it has to be the speed in fights.
    for (const Cells& hero : tables.at("base_pet"))
        EXPECT_EQ(hero.at("mov"), hero.at("RunForwardSpeed")) << hero.at("name");
}

/// Some rules stand in the code as well as in tables. Where a row for a player's level is missing, buttons do nothing.
TEST(SampleRows, AgreeWithTheCode)
{
    const auto tables = ReadRows();
    const auto highest = [&tables](const char* table, const char* column) {
        int32_t most = 0;
        for (const Cells& row : tables.at(table))
            most = std::max(most, values::ParseInt(row.at(column)));
        return most;
    };
    for (const char* table : { "base_exp", "base_guide_grade", "base_flourish_fight", "base_rewardorder_fight" })
        EXPECT_GE(highest(table, "lv"), GameConfig::PET_LV_MAX) << table;
    EXPECT_GE(highest("base_mission_drama", "maxlv"), GameConfig::PET_LV_MAX);
    EXPECT_EQ(highest("base_flower_ranking", "max"), RankedPlaces);
    for (const Cells& step : tables.at("base_cost_get"))
        if (step.at("type") == std::to_string(Base_cost_get::SkillPoints)) {
            const auto& shown = GameConfig::SKILL_BUY_COST;
            const auto place = std::min(size_t(values::ParseInt(step.at("num"))), shown.size()) - 1;
            EXPECT_EQ(values::ParseInt(step.at("cost")), shown[place]) << "purchase " << step.at("num");
        }
}

/// A feature may have several rows, and missions have levels of their own. A mission that comes before its screen is open can't be done.
/// What opens the companion's place and the awakened skills stands in other tables, too.
TEST(SampleRows, OpenScreensBeforeTheirMissions)
{
    const auto tables = ReadRows();
    std::map<std::string, std::string> levels, opens; // by the feature, and by its screen
    for (const Cells& rule : tables.at("base_openfunc")) {
        EXPECT_EQ(levels.emplace(rule.at("typeID"), rule.at("lv")).first->second, rule.at("lv")) << rule.at("name");
        if (!rule.at("viewName").empty())
            opens.emplace(rule.at("viewName"), rule.at("lv"));
    }
    for (const char* table : { "base_mission", "base_mission_daily" })
        for (const Cells& mission : tables.at(table))
            if (const auto screen = opens.find(mission.at("jump")); screen != opens.end())
                EXPECT_GE(std::stoi(mission.at("lv")), std::stoi(screen->second)) << mission.at("name");
    const std::string &companion = levels.at("901"), &awakening = levels.at("1001");
    for (const Cells& place : tables.at("base_formation_open"))
        EXPECT_TRUE(place.at("position") != "4" || place.at("openlv") == companion) << "the companion's place";
    const Cells first
        = std::ranges::min(tables.at("base_skill_awakeopen"), {}, [](const Cells& hero) { return std::stoi(hero.at("needLv")); });
    EXPECT_EQ(first.at("needLv"), awakening) << "the first heroes who awaken";
    for (const Cells& mission : tables.at("base_mission"))
        EXPECT_TRUE(mission.at("property").find("awaken skill") == std::string::npos || std::stoi(mission.at("lv")) >= std::stoi(awakening))
            << mission.at("name");
}

/// The panel before a fight shows the enemies of the row `fightID`, but the stage's `enemyData` decides which enemies appear. Both have to
/// name the same ones.
TEST(SampleRows, ShowWhoWaitsInAStage)
{
    using Enemies = std::map<int32_t, int32_t>;
    const auto tables = ReadRows();
    std::map<std::string, Enemies> shown;
    for (const Cells& fight : tables.at("base_fight")) {
        const json::value data = json::parse(fight.at("data"));
        if (const json::value* waves = data.as_object().if_contains("wave"))
            for (const json::value& wave : waves->as_array())
                for (const json::value& enemy : wave.at("enemys").as_array())
                    shown[fight.at("id")][values::IntIn(enemy.as_object(), "eid")] += values::IntIn(enemy.as_object(), "num", 1);
    }
    for (const char* table : { "base_copy", "base_copyActivity_tower" })
        for (const Cells& stage : tables.at(table)) {
            Enemies coming;
            const json::value waves = json::parse(stage.at("enemyData"));
            for (const auto& [spawner, wave] : waves.as_object())
                for (const json::value& enemy : wave.is_array() ? wave.as_array() : json::array())
                    coming[values::IntIn(enemy.as_object(), "id")] += values::IntIn(enemy.as_object(), "amount", 1);
            EXPECT_EQ(shown[stage.at("fightID")], coming) << table << ' ' << stage.at("id");
        }
}

/// The game only logs what is missing here. Players see a helmet in place of a face, or wait in a room for an enemy that never comes.
TEST(SampleRows, HeroesAndEnemiesAreWhole)
{
    const auto tables = ReadRows();
    const std::string looks = store::ReadAll("src/ui/common/ui/RoleLooks.xml");
    for (const Cells& hero : tables.at("base_pet")) {
        const std::string &id = hero.at("id"), &name = hero.at("name");
        EXPECT_NE(looks.find("<roles id=\"" + id + "\""), looks.npos) << name << " has no figure";
        EXPECT_TRUE(std::filesystem::exists("src/features/heroes/content/icon/hero/" + hero.at("urlPic") + ".png"))
            << name << " has no portrait";
        EXPECT_TRUE(std::ranges::any_of(tables.at("base_pet_skill"), [&](const Cells& row) { return row.at("id") == id; }))
            << name << "'s card says nothing about skills";
    }
    const std::string rooms = store::ReadAll("src/battle/net/ui/RoomnetNetStringID.xml");
    const std::regex fighter(R"re(<Object name="(\w+)"[^>]* pack="(battle/\w+/\w+)")re");
    for (const char* file : { "src/battle/roster/ui/Heroes.xml", "src/battle/roster/ui/Enemies.xml" }) {
        const std::string fighters = store::ReadAll(file);
        for (std::sregex_iterator found(fighters.begin(), fighters.end(), fighter), end; found != end; ++found)
            EXPECT_NE(rooms.find(fmt::format("{}|{}", found->str(2), found->str(1))), rooms.npos)
                << found->str(1) << " can't come in rooms";
    }
}

TEST(SampleTexts, AreThereForEveryNumberInTheCode)
{
    std::set<std::string> known;
    const auto tables = ReadRows();
    for (const char* table : { "texts", "base_language" })
        for (const Cells& text : tables.at(table))
            known.insert(text.at("id"));
    const std::regex number(R"(Language::(?:Debug)?Get\((\d+)[,)])");
    for (const auto& file : std::filesystem::recursive_directory_iterator("src")) {
        std::set<std::string> numbers;
        if (file.path().extension() == ".cpp" && file.path().string().find("/tests/") == std::string::npos)
            Collect(store::ReadAll(file.path()), number, numbers);
        for (const std::string& id : numbers)
            EXPECT_TRUE(known.contains(id)) << "there is no text " << id << " for " << file.path();
    }
}
