#include "features/activities/server/calendar.h"

#include "data/activities/rows.h"
#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/missions/rows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "servers/game.h"
#include "servers/levels.h"
#include "servers/unclaimed.h"

// Two activities whose goals the server counts: the early achievements ("feats"), and the puzzle with a hero's picture.

namespace {

using server::Player;

// ---- Early achievements ----

enum Feat : int32_t { Level = 1, Heroes = 2, Stages = 3, Floors = 4, Arena = 5 };

/// Returns how many of the player's records under `key` have a value above 0 in `member`.
int64_t CountRows(const Player& player, std::string_view key, const char* member)
{
    return std::ranges::count_if(player.Rows(key), [member](const json::value& row) {
        const json::value* value = row.as_object().if_contains(member);
        return value && value->is_number() && value->to_number<int64_t>() > 0;
    });
}

/// Returns a player's progress towards the achievements of a type. Only victories in the arena are counted here; the rest follows from the
/// player's records.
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

/// Updates the progress of all achievements. Those that are reached can then be claimed.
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

const server::Share feats("zfeats", server::After { "dungeons", "heroes", "tower" }, CountFeats);
const server::Watch levels("level", [](Player& player, const server::Deed&) { CountFeats(player); });
const server::Watch stages("clear user_copy", [](Player& player, const server::Deed&) { CountFeats(player); });
const server::Watch floors("clear user_tower", [](Player& player, const server::Deed&) { CountFeats(player); });
const server::Watch heroes("hero joins", [](Player& player, const server::Deed&) { CountFeats(player); });
const server::Watch arena("win arena", [](Player& player, const server::Deed&) {
    json::value& wins = player.Notes("feats")["arena"];
    wins = wins.is_int64() ? wins.get_int64() + 1 : 1;
    CountFeats(player);
});

/// Claims the prize of an achievement. Its status is 1 if that is possible, and 2 afterwards.
json::object ClaimFeat(Player& player, const json::object& params)
{
    json::object& record = player.Row("user_achieve", params.at("id").to_number<int64_t>());
    if (record["status"] != 1)
        throw server::Refusal({ "There is nothing to collect here.", "没有可领取的奖励" });
    record["status"] = 2;
    const auto feat = DBH().SelectFirstDB<Base_achieve>("base_achieve", "id = ?", {}, { record["aid"].to_number<int64_t>() });
    return { { "addWards", player.Give(feat->prizes) } };
}

// ---- The puzzle ----

const std::vector<Ptr<Base_puzzle>>& Pieces() { return Rows<Base_puzzle, "sort">().All(); }

/// Returns whether a piece's goal counts a player's action of this name.
bool IsFor(const Ptr<Base_puzzle>& piece, std::string_view deed)
{
    const std::vector<std::string> deeds = values::Split(piece->param, '|');
    return std::ranges::find(deeds, deed) != deeds.end();
}

/// Returns the hero of the picture as an award text.
std::string HeroOf(Player& player) { return fmt::format("p_{}:1", player.Record("baseInit")["puzzle"].to_number<int64_t>()); }

/// At the end of a season, sends the prizes that the player has earned but not claimed: those of pieces, and the hero if all pieces were
/// earned.
void SendPieces(Player& player, json::object& puzzle)
{
    const std::vector<std::string> status = values::Split(puzzle["status"].as_string());
    const auto rows = Pieces();
    std::vector<std::string> prizes;
    for (size_t i = 0; i < std::min(rows.size(), status.size()); ++i)
        if (status[i] == "1") // can be collected
            prizes.push_back(rows[i]->award);
    if (puzzle["isGet"] != 1 && std::ranges::find(status, "0") == status.end()) {
        puzzle["isGet"] = 1;
        prizes.push_back(HeroOf(player));
    }
    server::SendUnclaimed(player, { "Torn Picture", "拼图寻人" }, values::Join(prizes));
}

/// Completes the goal "raise heroes" for players whose heroes are all at the highest level, since they can't raise any.
void TurnOverHeroes(Player& player, json::object& puzzle)
{
    std::vector<std::string> status = values::Split(puzzle["status"].as_string()), counts = values::Split(puzzle["cur"].as_string());
    for (size_t i = 0; i < std::min({ Pieces().size(), status.size(), counts.size() }); ++i)
        if (status[i] == "0" && IsFor(Pieces()[i], "raise hero") && server::HasRaisedAllHeroes(player)) {
            status[i] = "1"; // the prize can be claimed
            counts[i] = std::to_string(Pieces()[i]->allnum);
            puzzle["status"] = values::Join(status);
            puzzle["cur"] = values::Join(counts);
        }
}

/// Returns the player's puzzle. It starts anew with each season, and earned prizes of the last one are sent to the player.
json::object& Puzzle(Player& player)
{
    constexpr int32_t theLamplighter = 1013; // the id of the hero on the puzzle
    if (!player.Record("baseInit").contains("puzzle"))
        player.Record("baseInit")["puzzle"] = theLamplighter;
    json::object& puzzle = player.Record("user_puzzle");
    const bool isOver = server::HasSeasonBegun(player, "puzzle");
    if (isOver && !puzzle.empty())
        SendPieces(player, puzzle);
    if (isOver || puzzle.empty())
        puzzle = { { "id", 1 }, { "uid", player.Uid() }, { "status", values::Zeros(Pieces().size()) },
            { "cur", values::Zeros(Pieces().size()) }, { "isGet", 0 } };
    TurnOverHeroes(player, puzzle);
    return puzzle;
}

/// Counts each action of a player for the pieces whose goals name it.
const server::Watch pieces("", [](Player& player, const server::Deed& deed) {
    if (player.IsResident() || !player.All().contains("user_puzzle"))
        return;
    const auto& rows = Pieces();
    if (std::ranges::none_of(rows, [&](const auto& piece) { return IsFor(piece, deed.name); }))
        return;
    json::object& puzzle = Puzzle(player);
    std::vector<std::string> status = values::Split(puzzle["status"].as_string()), counts = values::Split(puzzle["cur"].as_string());
    for (size_t i = 0; i < std::min({ rows.size(), status.size(), counts.size() }); ++i) {
        if (status[i] != "0" || !IsFor(rows[i], deed.name))
            continue;
        const int64_t count = std::min<int64_t>(values::ParseInt(counts[i]) + deed.count, rows[i]->allnum);
        counts[i] = std::to_string(count);
        status[i] = count >= rows[i]->allnum ? "1" : "0";
        puzzle["status"] = values::Join(status);
        puzzle["cur"] = values::Join(counts);
    }
});

const server::Share picture("zpicture", server::After { "heroes" }, [](Player& player) { Puzzle(player); });
const server::Daily newDay("picture", [](Player& player) { Puzzle(player); });

/// Claims the prize of a piece. Its status is "0" until the goal is reached, then "1", and "2" when the prize is claimed.
json::object ClaimPiece(Player& player, const json::object& params)
{
    json::object& puzzle = Puzzle(player);
    std::vector<std::string> status = values::Split(puzzle["status"].as_string());
    const auto index = size_t(params.at("num").to_number<int64_t>() - 1);
    if (index >= status.size() || status[index] != "1")
        throw server::Refusal({ "This piece is still missing.", "该拼图尚未达成" });
    status[index] = "2";
    puzzle["status"] = values::Join(status);
    return { { "user_puzzle", puzzle }, { "addWards", player.Give(Pieces().at(index)->award) } };
}

json::object ClaimHero(Player& player, const json::object&)
{
    json::object& puzzle = Puzzle(player);
    const std::vector<std::string> status = values::Split(puzzle["status"].as_string());
    if (puzzle["isGet"] == 1 || size_t(std::ranges::count(status, "2")) != status.size())
        throw server::Refusal({ "The picture isn't whole yet.", "拼图尚未完成" });
    puzzle["isGet"] = 1;
    return { { "addWards", player.Give(HeroOf(player)) } };
}

const server::Answers answers {
    { "Achieve.getAwards", "id user_achieve", ClaimFeat },
    { "Puzzle.init", "", [](Player& player, const json::object&) -> json::object { return { { "user_puzzle", Puzzle(player) } }; } },
    { "Puzzle.update_Puzzle", "num number", ClaimPiece },
    { "Puzzle.award_Puzzle", "", ClaimHero },
};

}
