#include "servers/game.h"

// How the game server settles battles other than those of stages.

namespace {

using server::Player;

json::object EndGuildBoss(Player& player, const json::object& wish)
{
    const auto hurt = wish.at("num").to_number<int64_t>();
    return { { "ok", 1 }, { "rank", std::max<int64_t>(1, 20 - hurt / 2'000) },
        { "addWards", player.Give(fmt::format("gold:{}", 300 + hurt / 20)) } };
}

const server::Answers answers {
    { "GuildBoss.fightEnd", EndGuildBoss },
};

}
