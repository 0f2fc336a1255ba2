#include "servers/game.h"

namespace {

/// Repairs the stored fight power of players, because versions before 2026-12-28 stored any value that a client sent.
const server::Repair mended(2, [](server::Player& player) {
    json::value& fight = player.Record("user")["fight"];
    const bool isPower = fight.is_int64() && fight.get_int64() >= 0 && fight.get_int64() <= INT32_MAX;
    fight = isPower ? fight.get_int64() : 0;
});

const server::Answers power {
    // Receives the fight power of the normal line-up ("fight"), and that of the team that defends the player in the arena ("lf").
    { "Fight.UpdateFight", "fight number, lf? number",
        [](server::Player& player, const json::object& params) {
            player.Record("user")["fight"] = params.at("fight");
            if (const json::value* team = params.if_contains("lf"))
                player.Notes("arena")["power"] = *team;
            return json::object();
        } },
};

}
