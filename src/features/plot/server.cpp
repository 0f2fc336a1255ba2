#include "servers/game.h"

namespace {

const server::Answers answers {
    { "Plot.update",
        [](server::Player& player, const json::object& params) -> json::object {
            json::value& seen = player.Record("user")["plotid"];
            const std::string id = std::to_string(params.at("id").to_number<int64_t>());
            seen = seen.is_string() && !seen.get_string().empty() ? std::string(seen.get_string()) + "," + id : id;
            return {};
        } },
};

}
