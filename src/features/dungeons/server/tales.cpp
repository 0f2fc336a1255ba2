#include "servers/game.h"

#include "data/base/dbhandle.h"
#include "data/dungeons/rows.h"
#include "platform/values/lists.h"

// Requests for the boxes that players get for stars in the side stories.

namespace {

using server::Player;

/// Opens a box if the player has won enough stars in its stage.
json::object OpenBox(Player& player, const json::object& params)
{
    const auto chapter = params.at("chapter").to_number<int64_t>(), stage = params.at("stage").to_number<int64_t>();
    const auto index = params.at("index").to_number<size_t>() - 1;
    const auto isOfStage = [&](const json::value& row) { return row.at("chapter") == chapter && row.at("stage") == stage; };
    int64_t stars = 0;
    for (const json::value& pass : player.Rows("user_copyactivity_outcast"))
        if (isOfStage(pass))
            stars += std::ranges::count(values::Split(pass.at("starMissionStatus").as_string()), "1");
    const auto rows = DBH().SelectDB<Base_copyactivity_outcast_box>(
        "base_copyactivity_outcast_box", "chapter = ? and stage = ?", "star", { chapter, stage });
    if (index >= rows.size() || stars < rows[index]->star)
        throw server::Refusal({ "This chest needs more stars.", "星数不足，无法开启该宝箱" });
    json::array& records = player.Rows("user_copyactivity_outcast_box");
    const auto found = std::ranges::find_if(records, isOfStage);
    json::object& boxes = found != records.end()
        ? found->as_object()
        : player.Add(
              "user_copyactivity_outcast_box", { { "chapter", chapter }, { "stage", stage }, { "isopen", values::Zeros(rows.size()) } });
    std::vector<std::string> states = values::Split(boxes["isopen"].as_string());
    if (states.at(index) != "0")
        throw server::Refusal({ "This chest is open already.", "该宝箱已开启" });
    states[index] = "1";
    boxes["isopen"] = values::Join(states);
    return { { "ok", true }, { "award", player.Give(rows[index]->prize) } };
}

const server::Answers answers { { "CopyActivityCombat.getBoxAward", "chapter number, stage number, index number", OpenBox } };

}
