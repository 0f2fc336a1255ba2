#include "features/activities/server/calendar.h"

#include "data/tables/activities.h"
#include "data/tables/dbhandle.h"
#include "data/tables/missions.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "servers/game.h"

// Goals that are counted: the first feats, the torn picture, and the rankings of those who rise.

namespace {

using server::Player;

std::string Zeros(size_t count) { return values::Join(std::vector<std::string>(count, "0")); }

// ---- Feats ----

enum Feat : int32_t { Level = 1, Heroes = 2, Stages = 3, Floors = 4, Arena = 5 };

int64_t CountRows(Player& player, std::string_view key, const char* number)
{
    return std::ranges::count_if(player.Rows(key), [number](const json::value& row) {
        const json::value* value = row.as_object().if_contains(number);
        return value && value->is_number() && value->to_number<int64_t>() > 0;
    });
}

int64_t Progress(Player& player, int32_t type)
{
    switch (type) {
    case Level: return player.Has("lv");
    case Heroes: return CountRows(player, "user_pet", "lv");
    case Stages: return CountRows(player, "user_copy", "isPass");
    case Floors: return int64_t(player.Rows("user_copyActivity_tower").size());
    default: {
        const json::object& notes = player.Notes("feats");
        return notes.contains("arena") ? notes.at("arena").to_number<int64_t>() : 0;
    }
    }
}

void CountFeats(Player& player)
{
    for (const auto& feat : DBH().SelectDB<Base_achieve>("base_achieve", "", "id")) {
        if (!player.HasRow("user_achieve", feat->id, "aid"))
            player.Add("user_achieve", { { "aid", feat->id }, { "type", feat->type }, { "progress", 0 }, { "status", 0 } });
        const int64_t progress = Progress(player, feat->type);
        json::object& record = player.Row("user_achieve", feat->id, "aid");
        if (record["progress"] != progress)
            record["progress"] = progress;
        if (record["status"] == 0 && progress >= feat->goal)
            record["status"] = 1;
    }
}

const server::Share feats("zfeats", CountFeats); // after those that bring heroes and stages
const server::Watch levels("level", [](Player& player, const server::Deed&) { CountFeats(player); });
const server::Watch stages("clear user_copy", [](Player& player, const server::Deed&) { CountFeats(player); });
const server::Watch floors("clear user_tower", [](Player& player, const server::Deed&) { CountFeats(player); });
const server::Watch heroes("Composite.SynthesisPet", [](Player& player, const server::Deed&) { CountFeats(player); });
const server::Watch chests("open chest", [](Player& player, const server::Deed&) { CountFeats(player); }); // with heroes in them
const server::Watch arena("win arena", [](Player& player, const server::Deed&) {
    json::value& wins = player.Notes("feats")["arena"];
    wins = wins.is_int64() ? wins.get_int64() + 1 : 1;
    CountFeats(player);
});

json::object ClaimFeat(Player& player, const json::object& params)
{
    json::object& record = player.Row("user_achieve", params.at("id").to_number<int64_t>());
    if (record["status"] != 1)
        throw server::Refusal(server::Say({ "There is nothing to collect here.", "没有可领取的奖励。" }));
    record["status"] = 2;
    const auto feat = DBH().SelectFirstDB<Base_achieve>("base_achieve", "id = ?", {}, { record["aid"].to_number<int64_t>() });
    return { { "addWards", player.Give(feat->prizes) } };
}

// ---- The torn picture ----

std::vector<Ptr<Base_puzzle>> Pieces() { return DBH().SelectDB<Base_puzzle>("base_puzzle", "", "sort"); }

json::object& Puzzle(Player& player)
{
    constexpr int32_t theLamplighter = 1013;
    if (!player.Record("baseInit").contains("puzzle"))
        player.Record("baseInit")["puzzle"] = theLamplighter;
    json::object& puzzle = player.Record("user_puzzle");
    if (puzzle.empty() || server::HasSeasonBegun(player, "puzzle"))
        puzzle = { { "id", 1 }, { "uid", player.Uid() }, { "status", Zeros(Pieces().size()) }, { "cur", Zeros(Pieces().size()) },
            { "isGet", puzzle.contains("isGet") ? puzzle["isGet"] : json::value(0) } };
    return puzzle;
}

const server::Watch pieces("", [](Player& player, const server::Deed& deed) {
    if (player.IsResident() || !player.All().contains("user_puzzle"))
        return;
    const auto rows = Pieces();
    json::object& puzzle = Puzzle(player);
    std::vector<std::string> status = values::Split(puzzle["status"].as_string()), counts = values::Split(puzzle["cur"].as_string());
    for (size_t i = 0; i < std::min({ rows.size(), status.size(), counts.size() }); ++i) {
        const std::vector<std::string> deeds = values::Split(rows[i]->param, '|');
        if (status[i] != "0" || std::ranges::find(deeds, deed.name) == deeds.end())
            continue;
        const int64_t count = std::min<int64_t>(values::ParseInt(counts[i]) + deed.count, rows[i]->allnum);
        counts[i] = std::to_string(count);
        status[i] = count >= rows[i]->allnum ? "1" : "0";
        puzzle["status"] = values::Join(status);
        puzzle["cur"] = values::Join(counts);
    }
});

const server::Share picture("zpicture", [](Player& player) { Puzzle(player); });

json::object ClaimPiece(Player& player, const json::object& params)
{
    json::object& puzzle = Puzzle(player);
    std::vector<std::string> status = values::Split(puzzle["status"].as_string());
    const auto index = size_t(params.at("num").to_number<int64_t>() - 1);
    if (index >= status.size() || status[index] != "1")
        throw server::Refusal(server::Say({ "This piece is still missing.", "该拼图尚未达成。" }));
    status[index] = "2";
    puzzle["status"] = values::Join(status);
    return { { "user_puzzle", puzzle }, { "addWards", player.Give(Pieces().at(index)->award) } };
}

json::object ClaimHero(Player& player, const json::object&)
{
    json::object& puzzle = Puzzle(player);
    const std::vector<std::string> status = values::Split(puzzle["status"].as_string());
    if (puzzle["isGet"] == 1 || size_t(std::ranges::count(status, "2")) != status.size())
        throw server::Refusal(server::Say({ "The picture isn't whole yet.", "拼图尚未完成。" }));
    puzzle["isGet"] = 1;
    const auto hero = player.Record("baseInit")["puzzle"].to_number<int64_t>();
    return { { "addWards", player.Give(fmt::format("p_{}:1", hero)) } };
}

// ---- The rankings ----

/// Which of the three rankings the player has cheered. Each season has its own prizes.
json::object& Cheers(Player& player)
{
    json::object& record = player.Record("user_newRank");
    if (server::HasSeasonBegun(player, "newRank") || record.empty())
        record = { { "id", 1 }, { "uid", player.Uid() }, { "type", "" }, { "status", Zeros(3) }, { "datetime", player.Now() } };
    return record;
}

const server::Share cheers("zcheers", [](Player& player) { Cheers(player); });
const server::Daily season("zcheers", [](Player& player) { Cheers(player); });

/// The three with the most of something.
std::vector<Player*> Best(Player& player, const char* number)
{
    std::vector<Player*> all;
    for (Player& each : player.Everybody())
        if (each.Has(number) > 0)
            all.push_back(&each);
    std::ranges::stable_sort(all, std::greater(), [number](Player* each) { return each->Has(number); });
    all.resize(std::min<size_t>(all.size(), 3));
    return all;
}

json::array People(Player& player, const char* number)
{
    json::array places;
    for (Player* each : Best(player, number)) {
        const json::object card = each->Card();
        const json::array& heroes = card.at("pets").as_array();
        places.push_back(json::object { { number, each->Has(number) }, { "name", each->Record("user")["name"] },
            { "pets", heroes.empty() ? json::value(json::object()) : heroes.front() }, { "dressid", each->Coat() },
            { "uid", each->Uid() } });
    }
    return places;
}

/// How much of the guild bosses' life a guild has taken, in hundredths of a boss. The residents' guilds fight as their level lets
/// them.
int64_t Harm(Player& player, const json::object& guild)
{
    int64_t harm = 0;
    for (const std::string& left : values::Split(guild.at("bossblood").as_string()))
        harm += 100 - values::ParseInt(left);
    const bool isPlayed = player.Other(guild.at("createuid")).IsResident();
    return std::max(harm, isPlayed ? 40 * guild.at("lv").to_number<int64_t>() : 0);
}

json::array Guilds(Player& player)
{
    std::vector<json::object> all;
    for (const auto& [id, guild] : player.Shared("guild")) {
        const json::object& record = guild.at("record").as_object();
        const int64_t harm = Harm(player, record);
        if (harm > 0)
            all.push_back({ { "count", harm }, { "gname", record.at("name") }, { "iconid", values::TextForm(record.at("iconid")) },
                { "border", values::TextForm(record.at("border")) }, { "bg", values::TextForm(record.at("bg")) } });
    }
    std::ranges::stable_sort(all, std::greater(), [](const json::object& each) { return each.at("count").to_number<int64_t>(); });
    all.resize(std::min<size_t>(all.size(), 3));
    return json::array(all.begin(), all.end());
}

const server::Answers answers {
    { "Achieve.getAwards", ClaimFeat },
    { "Puzzle.init", [](Player& player, const json::object&) -> json::object { return { { "user_puzzle", Puzzle(player) } }; } },
    { "Puzzle.update_Puzzle", ClaimPiece },
    { "Puzzle.award_Puzzle", ClaimHero },
    { "NewRank.init",
        [](Player& player, const json::object&) -> json::object {
            return { { "user_newRank", Cheers(player) },
                { "rankList", { People(player, "fight"), Guilds(player), People(player, "flower") } } };
        } },
    { "NewRank.award_NewRank",
        [](Player& player, const json::object& params) -> json::object {
            json::object& record = Cheers(player);
            std::vector<std::string> status = values::Split(record["status"].as_string());
            const auto type = size_t(params.at("type").to_number<int64_t>());
            if (type >= status.size() || status[type] != "0")
                throw server::Refusal(server::Say({ "You have this prize already.", "该奖励已领取。" }));
            status[type] = "1";
            record["status"] = values::Join(status);
            constexpr const char* prizes[] { "spar:30,gold:20000", "i_1218:1,gold:20000", "i_1043:3,gold:10000" };
            return { { "user_newRank", record }, { "addWards", player.Give(prizes[type % 3]) } };
        } },
};

}
