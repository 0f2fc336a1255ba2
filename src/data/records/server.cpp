#include "servers/game.h"

namespace {

/// Earlier versions kept whatever a client told.
const server::Share mended("power.mended", [](server::Player& player) {
    json::value& fight = player.Record("user")["fight"];
    const bool isPower = fight.is_int64() && fight.get_int64() >= 0 && fight.get_int64() <= INT32_MAX;
    fight = isPower ? fight.get_int64() : 0;
});

const server::Answers power {
    { "Fight.UpdateFight", "fight number, lf? number",
        [](server::Player& player, const json::object& params) {
            player.Record("user")["fight"] = params.at("fight");
            if (const json::value* arena = params.if_contains("lf"))
                player.Notes("arena")["power"] = *arena;
            return json::object();
        } },
};

}
