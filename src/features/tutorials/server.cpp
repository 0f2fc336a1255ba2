#include "servers/game.h"

#include "data/tables/heroes.h"

namespace {

/// The first number behind the lessons.
constexpr int64_t over = 17;

const server::Answers answers {
    { "Teach.skip",
        [](server::Player& player, const json::object&) -> json::object {
            player.Record("user")["teachID"] = over;
            return {};
        } },
    // The weapon of the career, once.
    { "Copy.getaward",
        [](server::Player& player, const json::object& wish) -> json::object {
            const auto career = Base_career::getBaseBuyID(wish.at("id").to_number<int32_t>());
            if (!career || career->id == 0 || career->isShow == 0)
                throw server::Refusal("There is no such career.");
            json::object& notes = player.Notes("tutorials");
            if (notes.contains("career"))
                throw server::Refusal("You have chosen already.");
            notes["career"] = career->id;
            return { { "addWards", player.Give(career->gift) } };
        } },
    // A beginner who played without the server brings the chosen career.
    { "Teach.End",
        [](server::Player& player, const json::object&) -> json::object {
            player.Record("user")["teachID"] = over;
            return {};
        } },
};

}
