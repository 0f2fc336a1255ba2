#include "features/activities/server/savings.h"

#include "servers/game.h"

namespace server {

void PutAside(Player& player, int64_t pearls)
{
    const int64_t owned = player.Has("spar");
    if (owned < pearls)
        throw Refusal({ "You don't have that many pearls.", "明珠不足" });
    player.Record("user")["spar"] = owned - pearls;
}

}
