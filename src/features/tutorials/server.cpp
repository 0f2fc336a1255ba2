#include "servers/game.h"

namespace {

/// The first number behind the lessons.
constexpr int64_t over = 17;

const server::Answers answers {
    { "Teach.skip",
        [](server::Player& player, const json::object&) -> json::object {
            player.Record("user")["teachID"] = over;
            return {};
        } },
    // A beginner who played without the server brings the chosen career.
    { "Teach.End",
        [](server::Player& player, const json::object&) -> json::object {
            player.Record("user")["teachID"] = over;
            return {};
        } },
};

}
