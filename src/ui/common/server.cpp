#include "servers/game.h"
#include "servers/residents.h"

#include "platform/values/convert.h"

// Answers to the requests of tips about things and players.

namespace {

using server::Player;

/// Adds the record "getWays" to the player's data. It makes the client search the shops' goods for where things can be got.
const server::Share sources("ways", [](Player& player) { player.Record("getWays"); });

/// Answers with the data of another player. The hero `pid` or, without one, the main role comes first among the heroes. `random` says for
/// which kind of fight the data is needed. Only 2, a team mate against a boss, changes the answer.
const server::Answers players {
    { "PK.getPlayersData", "fid player, pid? number, random? 0-2",
        [](Player& player, const json::object& params) -> json::object {
            constexpr int64_t againstBoss = 2;
            const json::value *hero = params.if_contains("pid"), *fight = params.if_contains("random");
            Player& other = player.Other(params.at("fid"));
            json::object card = other.Card(hero ? values::ParsedLong(*hero) : 0);
            if (fight && values::ParsedLong(*fight) == againstBoss && other.IsResident())
                card["coe"] = server::teamMateFactors; // weakens the team mate
            return { { "player", std::move(card) } };
        } },
};

}
