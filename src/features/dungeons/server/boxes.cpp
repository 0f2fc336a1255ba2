#include "servers/game.h"

#include "data/base/dbhandle.h"
#include "data/dungeons/rows.h"
#include "platform/values/lists.h"

namespace {

using server::Player;

/// Returns the number of stars that the player has won in a chapter. `type` is the difficulty.
int64_t StarsOf(const Player& player, int64_t chapter, int64_t type)
{
    int64_t stars = 0;
    for (const json::value& stage : player.Rows("user_copy"))
        if (stage.at("chapter") == chapter && stage.at("copyType") == type)
            stars += std::ranges::count(values::Split(stage.at("starMissionStatus").as_string()), "1");
    return stars;
}

/// Returns the record of a chapter's opened boxes, which is created when the first box is opened.
json::object& BoxesOf(Player& player, int64_t chapter, int64_t type, size_t count)
{
    for (json::value& boxes : player.Rows("user_star_box"))
        if (boxes.at("chapter") == chapter && boxes.at("copyType") == type)
            return boxes.as_object();
    return player.Add("user_star_box", { { "chapter", chapter }, { "copyType", type }, { "openBox", values::Zeros(count) } });
}

/// Opens a box if the player has won enough stars in its chapter.
json::object OpenBox(Player& player, const json::object& params)
{
    const auto chapter = params.at("chapter").to_number<int64_t>(), type = params.at("copyType").to_number<int64_t>();
    const auto index = params.at("index").to_number<size_t>() - 1;
    const auto rows = DBH().SelectDB<Base_area_starBox>("base_area_starBox", "chapter = ? and copyType = ?", "star", { chapter, type });
    if (index >= rows.size() || StarsOf(player, chapter, type) < rows[index]->star)
        throw server::Refusal({ "This chest needs more stars.", "星数不足，无法开启该宝箱" });
    json::object& boxes = BoxesOf(player, chapter, type, rows.size());
    std::vector<std::string> states = values::Split(boxes["openBox"].as_string());
    if (states.at(index) == "1")
        throw server::Refusal({ "This chest is open already.", "该宝箱已开启" });
    states[index] = "1";
    boxes["openBox"] = values::Join(states);
    return { { "ok", true }, { "award", player.Give(rows[index]->prizes) } };
}

const server::Answers answers { { "Copy.GetBoxPrize", "chapter number, copyType number, index number", OpenBox } };

}
