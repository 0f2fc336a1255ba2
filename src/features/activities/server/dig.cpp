#include "servers/game.h"

#include "data/base/dbhandle.h"
#include "data/dungeons/challengerows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

/// The gem digging game: 16 cells for each open level. What is buried in a cell is sent only after the player has dug there.
namespace {

using server::Player;

constexpr size_t cells = 16;
constexpr int32_t monster = 2001, boss = 2101; // ids in base_enemy

Ptr<Base_experience_dig> LevelOf(const json::object& params)
{
    const auto row = DBH().GetBaseData<Base_experience_dig>(values::ParsedInt(params.at("edid")));
    if (!row)
        throw server::Refusal({ "There is no such level.", "没有这一层" });
    return row;
}

/// Returns a member of a row as text.
std::string Text(const json::object& row, std::string_view key) { return values::TextForm(row.at(key)); }

/// Returns a random number from a range such as "4,6".
int32_t Number(Player& player, const std::string& range)
{
    const std::vector<int32_t> ends = values::Numbers(range);
    return ends.size() < 2 ? (ends.empty() ? 0 : ends[0]) : ends[0] + int32_t(player.Chance().Below(size_t(ends[1] - ends[0] + 1)));
}

/// Distributes the level's enemies and gems over the cells at random.
std::string Bury(Player& player, const Base_experience_dig& level)
{
    std::vector<std::string> contents;
    const auto put = [&](const std::string& range, const std::string& content) {
        for (int32_t i = Number(player, range); i > 0 && contents.size() < cells; --i)
            contents.push_back(content);
    };
    put(level.boss_num, fmt::format("3_{}", boss));
    put(level.monster_num, fmt::format("2_{}", monster));
    const std::vector<std::string> gems = values::Split(level.gem_award);
    for (int32_t i = Number(player, level.gem_num); i > 0 && contents.size() < cells && !gems.empty(); --i)
        contents.push_back(gems[player.Chance().Below(gems.size())]);
    contents.resize(cells, "0");
    for (size_t i = cells - 1; i > 0; --i)
        std::swap(contents[i], contents[player.Chance().Below(i + 1)]);
    return values::Join(contents);
}

/// Returns what a cell with this content gives. For an ordinary enemy ("2_") or a boss ("3_"), the level names the award.
std::string AwardOf(const std::string& content, const Base_experience_dig& level)
{
    return content.starts_with("2_") ? level.monster_award : content.starts_with("3_") ? level.boss_award : content;
}

/// Digs in a cell. The first time shows its content, the next time beats the enemy or takes the prize. Missing shovels are bought. The
/// status of a cell is 0 while it is covered, 1 if it is empty or has an enemy, 2 if it has a prize, and 3 when it is cleared.
json::object Dig(Player& player, const json::object& params)
{
    const auto level = LevelOf(params);
    json::object& record = player.Row("user_experience_dig", level->id, "edid");
    const size_t index = size_t(values::ParsedInt(params.at("index")));
    std::vector<std::string> status = values::Split(Text(record, "status")), content = values::Split(Text(record, "content"));
    const std::vector<std::string> buried = values::Split(values::TextForm(player.Notes("dig").at(std::to_string(level->id))));
    if (index >= cells || status.at(index) == "3" || (status[index] == "1" && content.at(index) == "0"))
        throw server::Refusal({ "There is nothing to dig here.", "此处没有可挖掘的东西" });
    const bool isEnemy = buried.at(index).starts_with("2_") || buried[index].starts_with("3_");
    int32_t cost = status[index] == "2" ? 0 : level->dig_cost; // an award that was dug up already is free
    if (status[index] == "1") // an enemy that was found but not beaten yet
        cost = buried[index].starts_with("2_") ? level->monster_cost : level->boss_cost;
    const int32_t held = values::ParsedInt(record.at("shovel"));
    if (cost > held) {
        const std::vector<std::string> price = values::SplitAll(values::TextForm(player.Record("baseInit").at("experience_shovel")), ':');
        player.Take(fmt::format("{}:{}", price.at(0), values::ParseInt(price.at(1)) * (cost - held)));
    }
    json::object reply;
    if (status[index] == "0") { // the first dig shows what is buried here
        content[index] = buried[index];
        status[index] = isEnemy || buried[index] == "0" ? "1" : "2"; // 2: a prize, which costs nothing to take
    } else {
        status[index] = "3";
        reply["addWards"] = player.Give(AwardOf(buried[index], *level));
    }
    json::object& changed = player.Row("user_experience_dig", level->id, "edid");
    changed["shovel"] = std::max(0, held - cost);
    changed["status"] = values::Join(status);
    changed["content"] = values::Join(content);
    return reply;
}

/// Ends a level, and gives the player the prizes that were uncovered but not yet taken.
json::object Close(Player& player, const json::object& params)
{
    const auto level = LevelOf(params);
    const json::object record = player.Row("user_experience_dig", level->id, "edid");
    const std::vector<std::string> status = values::Split(Text(record, "status")), content = values::Split(Text(record, "content"));
    std::vector<std::string> found;
    for (size_t i = 0; i < std::min(status.size(), content.size()); ++i)
        if (status[i] == "2") // dug up, but not collected
            found.push_back(AwardOf(content[i], *level));
    player.Remove("user_experience_dig", level->id, "edid");
    json::object reply { { "delete_user_experience_dig", { { "edid", level->id } } } };
    if (!found.empty())
        reply["addWards"] = player.Give(values::Join(found));
    return reply;
}

const server::Answers answers {
    { "ExperienceDig.init", "",
        [](Player& player, const json::object&) -> json::object {
            return { { "user_experience_dig", player.Rows("user_experience_dig") } };
        } },
    { "ExperienceDig.openTreasure", "edid number",
        [](Player& player, const json::object& params) -> json::object {
            const auto level = LevelOf(params);
            if (player.Has("lv") < level->open_lv || player.HasRow("user_experience_dig", level->id, "edid"))
                throw server::Refusal({ "This level can't be opened.", "这一层无法开启" });
            player.Take(level->need);
            player.Notes("dig")[std::to_string(level->id)] = Bury(player, *level);
            const std::string nothing = values::Zeros(cells);
            player.Add("user_experience_dig",
                { { "edid", level->id }, { "shovel", level->shovel }, { "status", nothing }, { "content", nothing }, { "content2", "" },
                    { "isopen", 1 } });
            return {};
        } },
    { "ExperienceDig.dig", "edid number, index 0-15", Dig },
    { "ExperienceDig.closeTreasure", "edid number", Close },
};

}
