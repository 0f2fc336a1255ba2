#include "data/base/rows.h"
#include "data/player/rows.h"
#include "platform/values/lists.h"
#include "servers/game.h"

namespace {

/// Stores which cutscenes the player has seen.
const server::Answers answers {
    { "Plot.update", "id number",
        [](server::Player& player, const json::object& params) -> json::object {
            const auto scene = Rows<Base_plot>().Find(int32_t(params.at("id").as_int64()));
            if (!scene) // An unchecked id would be stored in the player's record, and sent with each reply.
                throw server::Refusal({ "This request can't be answered.", "无法处理该请求" });
            json::value& seen = player.Record("user")["plotid"];
            const std::string before = seen.is_string() ? std::string(seen.get_string()) : "";
            if (!values::NamesId(before, scene->id))
                seen = before.empty() ? std::to_string(scene->id) : fmt::format("{},{}", before, scene->id);
            return {};
        } },
};

}
