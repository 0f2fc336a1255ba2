#include "servers/game.h"

#include "data/base/rows.h"
#include "data/fights/rows.h"
#include "platform/values/convert.h"

// Requests that battle servers send to the game server for a player.

namespace {

using server::Player;

const server::Answers battles {
    { "Relive.relive", "num number",
        [](Player& player, const json::object& params) -> json::object {
            const int32_t number = values::ParsedInt(params.at("num"));
            const auto price = Rows<Base_relive>().First([number](const Base_relive& row) { return row.num == number; });
            if (!price)
                throw server::Refusal({ "You can't come back again in this fight.", "本场复活次数已用完" });
            player.Take(price->cost);
            return { { "ok", 1 } };
        } },
};

}
