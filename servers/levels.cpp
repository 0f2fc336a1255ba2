#include "servers/levels.h"

#include "core/gameconfig.h"
#include "data/tables/levels.h"
#include "data/base/rows.h"
#include "servers/game.h"

namespace server {

namespace {

Ptr<Base_exp> Level(int64_t lv)
{
    return Rows<Base_exp>().First([lv](const Base_exp& row) { return row.lv == lv; });
}

}

void GainExperience(Player& player, int64_t gained)
{
    const int64_t before = player.Has("lv");
    int64_t lv = before, exp = player.Has("exp") + gained, stamina = player.Has("action");
    Ptr<Base_exp> next = Level(lv + 1);
    for (; next && lv < GameConfig::PET_LV_MAX && exp >= next->exp; next = Level(lv + 1)) {
        exp -= next->exp;
        stamina += next->addAction;
        ++lv;
    }
    if (lv >= GameConfig::PET_LV_MAX || !next)
        exp = std::min<int64_t>(exp, Level(lv) ? Level(lv)->exp : 0); // the bar stays full
    json::object& user = player.Record("user");
    user["exp"] = exp;
    if (const int64_t roleId = player.Has("roleId"); player.HasRow("user_pet", roleId, "pid")) { // the main role grows with the player
        json::object& role = player.Row("user_pet", roleId, "pid");
        role["exp"] = exp;
        if (lv != before)
            role["lv"] = lv;
    }
    if (lv == before)
        return;
    user["lv"] = lv;
    user["action"] = stamina;
    player.Did("level", lv - before);
}

}
