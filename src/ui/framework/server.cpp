#include "servers/game.h"

namespace {

/// What runs for a few days.
json::array Plans(const server::Player& player)
{
    json::array plans;
    for (const auto& [type, name] : { std::pair(13, "Lucky wheel"), std::pair(5, "Flash sale"), std::pair(12, "Lucky eggs") })
        plans.push_back(
            { { "id", type }, { "o", type }, { "type", type }, { "name", name }, { "time_s", std::to_string(player.Now() - 3600) },
                { "time_e", std::to_string(player.Now() + 3 * 86'400) }, { "property", "" }, { "prize", "" }, { "info", "" } });
    return plans;
}

const server::Answers answers {
    { "Plan.getData", [](server::Player& player, const json::object&) -> json::object { return { { "list", Plans(player) } }; } },
    { "Rating.open",
        [](server::Player&, const json::object&) -> json::object {
            return { { "rating",
                { { "url", "" }, { "awards", "spar:50" }, { "content1", "Do you like it here?" },
                    { "content2", "Thank you. We'll make it better." }, { "btnYes", "Yes!" }, { "btnNo", "Not yet" } } } };
        } },
    { "Rating.getAward",
        [](server::Player& player, const json::object&) -> json::object {
            json::object& notes = player.Notes("rating");
            if (notes.contains("given"))
                return {};
            notes["given"] = true;
            return { { "addWards", player.Give("spar:50") } };
        } },
    { "Rating.cancel", [](server::Player&, const json::object&) -> json::object { return {}; } },
};

}
