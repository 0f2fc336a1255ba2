#include "servers/game.h"

namespace {

/// The client has shown the new level, and says which guide it begins.
const server::Answers levels {
    { "Main.UpOldLv",
        [](server::Player& player, const json::object& wish) -> json::object {
            json::object& user = player.Record("user");
            user["oldLv"] = json::value(user["lv"]);
            user["weakID"] = wish.at("weakID");
            return {};
        } },
};

}
