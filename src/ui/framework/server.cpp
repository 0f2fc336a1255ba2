#include "servers/game.h"

namespace {

const server::Answers answers {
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
