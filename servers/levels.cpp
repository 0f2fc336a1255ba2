#include "servers/levels.h"

#include "core/gameconfig.h"
#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/heroes/rows.h"
#include "data/player/rows.h"
#include "data/unlocks/rows.h"
#include "platform/values/lists.h"
#include "servers/game.h"

namespace server {

namespace {

/// Returns the table row of a level, or null if there is no such level.
Ptr<Base_exp> Level(int64_t lv)
{
    return Rows<Base_exp>().First([lv](const Base_exp& row) { return row.lv == lv; });
}

}

bool HasUnlocked(const Player& player, int32_t feature)
{
    const auto rule = Rows<Base_openFunc>().First([feature](const Base_openFunc& row) { return row.typeID == feature; });
    return !rule || player.Has("lv") >= rule->lv;
}

Ptr<Base_vip> RightsOf(const Player& player) { return DBH().SelectFirstDB<Base_vip>("base_vip", "lv = ?", {}, { player.Has("vip") }); }

void RequireRight(const Player& player, int32_t Base_vip::* most, int64_t done, const Words& none)
{
    if (const auto vip = RightsOf(player); !vip || done >= (*vip).*most)
        throw Refusal(none);
}

void PayNext(Player& player, int32_t kind, int64_t bought)
{
    player.Take(fmt::format("spar:{}", Base_cost_get::GetBase(kind, int32_t(bought))->cost));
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
        // at the highest level, the experience bar stays full
        exp = std::min<int64_t>(exp, next ? next->exp : Level(lv) ? Level(lv)->exp : 0);
    json::object& user = player.Record("user");
    user["exp"] = exp;
    const json::value* roles = user.if_contains("haverole"); // all main roles have the player's level, also those that aren't in use
    for (const int32_t role : roles ? values::Numbers(roles->as_string()) : std::vector<int32_t>())
        if (player.HasRow("user_pet", role, "pid")) {
            json::object& hero = player.Row("user_pet", role, "pid");
            hero["exp"] = exp;
            hero["lv"] = lv;
        }
    if (lv == before)
        return;
    user["lv"] = lv;
    user["action"] = stamina;
    player.Did("level", lv - before);
}

bool HasRaisedAllHeroes(Player& player)
{
    int32_t heroes = 0, full = 0;
    for (const json::value& hero : player.Rows("user_pet")) {
        const auto row = Rows<Base_pet>().Find(hero.at("pid").to_number<int32_t>());
        // `lead` marks main roles; of heroes at level 0, the player has only cards
        const bool isCalled = row && row->lead == 0 && hero.at("lv") != 0;
        heroes += isCalled;
        full += isCalled && hero.at("lv").to_number<int32_t>() >= GameConfig::PET_LV_MAX;
    }
    return heroes > 0 && full == heroes;
}

}
