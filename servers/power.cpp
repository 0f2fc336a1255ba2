#include "servers/power.h"

#include "platform/values/convert.h"
#include "platform/values/members.h"
#include "servers/game.h"

namespace server {

int64_t FightYesterday(Player& player)
{
    const json::object& notes = player.Notes("server");
    return notes.contains("lastFight") ? values::LongIn(notes, "lastFight") : player.Has("fight");
}

int64_t ArenaPower(Player& player)
{
    const json::value* power = player.Notes("arena").if_contains("power");
    return power ? values::ParsedLong(*power) : player.Has("fight");
}

}
