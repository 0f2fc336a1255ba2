// Simulates a list of fights, each with several random seeds, and prints how many were won, how long they took, how much life was left, and
// how often each star was earned. Use it after changes in the tables of fighters or skills. `--help` explains the arguments. A line of the
// list contains the steps of a tour (an automated test of the game), separated by "|"; the last one begins the fight.
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dungeons/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/missions/rows.h"
#include "data/stronger/port.h"
#include "platform/values/convert.h"
#include "testing/diary.h"
#include "tools/balance/duels.h"
#include "tools/balance/processes.h"

#include <fstream>
#include <iomanip>
#include <iostream>
#include <ranges>

using tour::Fought;

namespace {

constexpr auto help = R"(balance                    all of tools/balance/fights.txt
balance fights.txt 8       another list, and 8 seeds instead of 4
balance fights.txt 8 roll  the same for a good player, who rolls out of heavy blows
balance days 30            how an ordinary player grows, and which fights are lost on the way
balance days 30 quick      the same without real fights: the advised power tells who wins
balance guide 40           the table of "Grow stronger" (base_guide_grade.tsv) by what an ordinary player has
balance advice 4 stage     all stages (or tower, campaign, tale) at the power that they advise, with 4 seeds
balance advice 8 stage 20501 20601  only these
balance duels 4            fights between players of equal power, with 4 seeds; a level or a kind may follow
balance residents          what their teams come to, now and in forty days, and what the servers say they do
)";

/// Plays a fight from the list with this random seed.
Fought Play(const std::string& line, int32_t seed, bool rolls)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    const size_t player = std::min(line.find('|'), line.size()); // the seed must be set before the second step
    tour::DoLine(run, line.substr(0, player));
    run.Do({ "seed", std::to_string(seed) });
    tour::DoLine(run, line.substr(std::min(player + 1, line.size())));
    return tour::FightByItself(run, rolls);
}

/// Prints the mean results of a fight with different seeds in one line.
void Print(const std::string& line, const std::vector<Fought>& results)
{
    if (results.empty())
        return fmt::print(stderr, "{} crashed\n", line);
    int32_t won = 0, over = 0;
    float seconds = 0, life = 0, damage = 0;
    std::array<int32_t, 3> stars {};
    for (const Fought& each : results) {
        won += each.isWon;
        over += each.isOver;
        seconds += each.seconds;
        life += each.isWon ? each.life : 0;
        damage += each.damage;
        for (size_t i = 0; i < stars.size(); ++i)
            stars[i] += each.stars[i];
    }
    const float count = float(results.size());
    fmt::print("{:<46} {:>6} / {:<6}  won {}/{}  {:>4.0f} s  life {:>3.0f} %  stars {}  damage {:.0f}{}\n", line, results[0].power,
        results[0].advised, won, results.size(), seconds / count, won > 0 ? 100 * life / float(won) : 0, fmt::join(stars, " "),
        damage / count, over < std::ssize(results) ? "  (some didn't end)" : "");
    std::fflush(stdout);
}

/// Plays the first days of a new player, and prints what the player has reached on each.
void PrintDays(int32_t count, bool hasFights)
{
    Client client;
    Diary diary(client, hasFights);
    fmt::print("day level  power    gold pearls fights  opened | lost | won at last\n");
    for (int32_t number = 1; number <= count; ++number) {
        const Diary::Day day = diary.Live();
        fmt::print("{:3} {:5} {:6} {:7} {:6} {:6}  {} | {} | {}\n", number, day.level, day.power, day.gold, day.pearls, day.fights,
            fmt::join(day.opened, ", "), fmt::join(day.lost, ", "), fmt::join(day.won, ", "));
        std::fflush(stdout);
    }
}

/// Measured values of an average player; the key is the player's level.
using Measured = std::map<int32_t, double>;

/// Returns the value for a level. Values between measured levels are interpolated. Above the last measured level, the value grows as in the
/// old table, `before`.
double At(const Measured& measured, int32_t lv, const std::function<double(int32_t)>& before)
{
    const auto next = measured.lower_bound(lv);
    if (next == measured.end()) {
        const auto [last, value] = *measured.rbegin();
        return before(last) > 0 ? value * before(lv) / before(last) : value;
    }
    if (next->first == lv || next == measured.begin())
        return next->second;
    const auto last = std::prev(next);
    return std::lerp(last->second, next->second, double(lv - last->first) / double(next->first - last->first));
}

/// Prints a new table of recommended power. Columns that can't be measured keep their old values.
void PrintGuide(int32_t days)
{
    constexpr std::pair<std::string_view, std::string Base_guide_grade::*> columns[] { { "roleStarUpgrade",
                                                                                           &Base_guide_grade::roleStarUpgrade },
        { "equipStrengthen", &Base_guide_grade::equipStrengthen }, { "equipRefine", &Base_guide_grade::equipRefine },
        { "roleSkill", &Base_guide_grade::roleSkill }, { "heroLevelUpgrade", &Base_guide_grade::heroLevelUpgrade },
        { "heroRune", &Base_guide_grade::heroRune }, { "heroStarUpgrade", &Base_guide_grade::heroStarUpgrade },
        { "heroSkill", &Base_guide_grade::heroSkill }, { "heroGod", &Base_guide_grade::heroGod }, { "roleGem", &Base_guide_grade::roleGem },
        { "heroGem", &Base_guide_grade::heroGem }, { "ride", &Base_guide_grade::ride }, { "maid", &Base_guide_grade::maid } };
    Client client;
    Diary diary(client, false); // false: without real fights
    server::Player& player = client.game.Find("raised");
    std::map<std::string_view, Measured> measured;
    const auto measure = [&] {
        const auto lv = int32_t(player.Has("lv"));
        // called first, because it loads the player's data, which the others need
        measured["strengthen"][lv] = double(Diary::PowerOf(player));
        for (const auto& [name, column] : columns)
            if (name != "heroGod" && name != "heroGem") {
                const float value = DataPort::guideStrengthen->GetPower(name);
                measured[name][lv] = std::isnan(value) ? 0 : value;
            }
        const auto heroes
            = std::ranges::count_if(DataPort::pet->GetAllUserPet(), [](const auto& hero) { return hero->lv > 0 && !hero->IsRole(); });
        measured["heroStarUpgrade"][lv] /= double(std::max<int64_t>(1, heroes)); // the table contains the value for a single hero
    };
    measure();
    for (int32_t lv = 4; lv <= 16; lv += 4) {
        diary.RaiseTo(lv);
        measure();
    }
    for (int32_t day = 0; day < days; ++day) {
        diary.Live();
        measure();
    }
    std::map<int32_t, Ptr<Base_guide_grade>> rows;
    for (const auto& row : Rows<Base_guide_grade, "lv">().All())
        rows[row->lv] = row;
    for (const auto& [lv, row] : rows) {
        const double power = At(measured["strengthen"], lv, [&](int32_t lv) { return double(rows.at(lv)->strengthen); });
        fmt::print("{}\t{:.0f}", row->lv, std::round(power / 100) * 100);
        for (const auto& [name, column] : columns) {
            const auto before = [&](int32_t lv) { return double(values::ParsedInt(json::parse((*rows.at(lv)).*column).at("data"))); };
            const bool isMeasured = std::ranges::any_of(measured[name], [](const auto& each) { return each.second > 0; });
            const double value = isMeasured ? At(measured[name], row->lv, before) : before(row->lv);
            fmt::print("\t{{\"data\":{}}}", std::max<int64_t>(1, std::llround(value)));
        }
        fmt::print("\n");
    }
}

/// Prints the power that the servers show for residents and what their teams really come to, now and in 40 days.
void PrintResidents()
{
    Client client;
    server::Player& player = client.game.Find("raised");
    client.game.Ask(player, "Main.test", { { "roleId", 1001 }, { "name", "Anna" } });
    for (const int32_t days : { 0, 40 }) {
        client.world.clock.WallNow(client.world.clock.WallNow() + 86'400. * days);
        for (server::Player& each : player.Everybody())
            if (each.IsResident())
                fmt::print("{:8} level {:2}  says {:6}, has {:6}\n", std::string_view(each.All().at("user").at("name").as_string()),
                    each.Has("lv"), each.Has("fight"), Diary::PowerOf(each));
    }
}

/// A fight that is available from some level on, with the steps that begin it.
struct Challenge {
    int32_t level;
    int64_t advised;
    std::string line;
};

/// Returns all fights of a kind, or those with the ids in `only`, beginning with the lowest advised power.
std::vector<Challenge> Challenges(const std::string& kind, const std::set<int64_t>& only)
{
    std::vector<Challenge> all;
    const auto add = [&](int32_t level, int32_t id, int64_t advised) {
        if (only.empty() || only.contains(id))
            all.push_back({ std::min(level, 70), advised, fmt::format("battle {} {} | power {}", kind, id, advised) });
    };
    if (kind == "stage")
        for (const auto& row : Rows<Base_copy>().All())
            add(row->openLv, row->id, row->fightAdvice);
    else if (kind == "tower")
        for (const auto& row : Rows<Base_copyActivityTower, "layer">().All())
            add(row->battleLv, row->layer, row->fightAdvice);
    else if (kind == "campaign")
        for (const auto& row : Rows<Base_copyactivity_campaign>().All())
            add(row->openLv, row->id, row->fightAdvice);
    else if (kind == "tale")
        for (const auto& row : Rows<Base_copyactivity_outcast>().All())
            if (only.empty() || only.contains(row->id)) // a tale lends its hero, so the player's power doesn't count
                all.push_back({ row->openLv, row->fightAdvice, fmt::format("battle tale {}", row->id) });
    std::ranges::stable_sort(all, {}, &Challenge::advised);
    return all;
}

/// Returns the player's data with all stages unlocked, and with attempts left at each.
json::object WithAllStages(json::object data)
{
    json::array& open = data.at("user_copy").as_array();
    for (json::value& stage : open)
        stage.as_object()["num"] = 9;
    for (const auto& row : Rows<Base_copy>().All())
        if (std::ranges::none_of(open, [&](const json::value& each) { return each.at("copyID") == row->id; })) {
            json::object stage = open.front().as_object();
            stage["copyID"] = stage["id"] = row->id;
            open.push_back(stage);
        }
    return data;
}

/// Simulates fights with an average player who has just reached the recommended power, including the usual skills and heroes. That player
/// should win with a third to half of the life left.
void PrintAdvice(int32_t seeds, const std::string& kind, const std::set<int64_t>& only)
{
    Client client;
    Diary diary(client, false); // false: without real fights
    server::Player& player = client.game.Find("raised");
    struct Group {
        std::vector<std::string> lines;
        std::vector<std::future<std::vector<Fought>>> results;
    };
    std::deque<Group> running;
    const auto finish = [&] {
        std::vector<std::vector<Fought>> results(running.front().lines.size());
        for (auto& each : running.front().results) {
            const std::vector<Fought> seed = each.get();
            for (size_t line = 0; line < results.size(); ++line)
                results[line].push_back(seed[line]);
        }
        for (size_t line = 0; line < results.size(); ++line)
            Print(running.front().lines[line], results[line]);
        running.pop_front();
    };
    constexpr int32_t most = 45; // the longest time that the player is simulated, in days
    int32_t days = 0;
    const std::vector<Challenge> all = Challenges(kind, only);
    for (auto first = all.begin(); first != all.end();) {
        diary.RaiseTo(first->level);
        for (; Diary::PowerOf(player) < first->advised && days < most; ++days)
            diary.Live();
        const int64_t power = days < most ? Diary::PowerOf(player) : INT64_MAX;
        const auto last = std::find_if(
            first + 1, all.end(), [&](const Challenge& each) { return each.level > player.Has("lv") || each.advised > power; });
        Group group;
        std::transform(first, last, std::back_inserter(group.lines), [](const Challenge& each) { return each.line; });
        for (int32_t seed = 1; seed <= seeds; ++seed)
            group.results.push_back(tour::Rehearse(WithAllStages(player.All()), group.lines, seed));
        running.push_back(std::move(group));
        if (running.size() > 2)
            finish();
        first = last;
    }
    while (!running.empty())
        finish();
}

using Words = std::vector<std::string>;

/// Returns the number at this place of the command line, or the usual one if the line ends before.
int32_t NumberAt(size_t place, const Words& words, int32_t usual) { return place < words.size() ? std::atoi(words[place].c_str()) : usual; }

/// Plays a list of fights. Returns the exit status of the program.
int PlayList(const Words& words)
{
    const std::string file = words.empty() ? "tools/balance/fights.txt" : words[0];
    const bool rolls = words.size() > 2 && words[2] == "roll";
    std::ifstream list(file);
    if (!list) {
        fmt::print(stderr, "there is no list {}; --help tells what else there is\n", file);
        return 1;
    }
    Words lines;
    for (std::string line; std::getline(list, line);)
        if (!line.empty() && line[0] != '#')
            lines.push_back(line);

    Processes<Fought> processes;
    for (const std::string& line : lines)
        processes.Add([line, rolls](int32_t seed) { return Play(line, seed, rolls); }, NumberAt(1, words, 4),
            [line](const std::vector<Fought>& results) { Print(line, results); });
    return 0;
}

/// What the program does, by the first word of the command line. Any other word is the file of a list.
const std::map<std::string, void (*)(const Words&)> kinds {
    { "--help", [](const Words&) { fmt::print("{}", help); } },
    { "days", [](const Words& words) { PrintDays(NumberAt(1, words, 30), /*hasFights=*/words.size() < 3); } },
    { "guide", [](const Words& words) { PrintGuide(NumberAt(1, words, 40)); } },
    { "advice",
        [](const Words& words) {
            std::set<int64_t> only;
            for (const std::string& id : words | std::views::drop(3))
                only.insert(std::atoi(id.c_str()));
            PrintAdvice(NumberAt(1, words, 4), words.size() > 2 ? words[2] : "stage", only);
        } },
    { "duels",
        [](const Words& words) {
            const auto only = words | std::views::drop(2);
            PrintDuels(NumberAt(1, words, 4), { only.begin(), only.end() });
        } },
    { "residents", [](const Words&) { PrintResidents(); } },
};

}

int main(int count, char** arguments)
{
    if (tour::RehearseFor(count, arguments))
        return 0;
    const Words words(arguments + 1, arguments + count);
    const auto kind = kinds.find(words.empty() ? "" : words[0]);
    if (kind == kinds.end())
        return PlayList(words);
    kind->second(words);
    return 0;
}
