#include "platform/values/lists.h"
#include "servers/game.h"

namespace {

const server::Answers answers {
    { "Plot.update", "id number",
        [](server::Player& player, const json::object& params) -> json::object {
            json::value& seen = player.Record("user")["plotid"];
            const std::string id = std::to_string(params.at("id").to_number<int64_t>());
            const std::string before = seen.is_string() ? std::string(seen.get_string()) : "";
            if (!values::NamesId(before, params.at("id").as_int64()))
                seen = before.empty() ? id : before + "," + id;
            return {};
        } },
};

}
