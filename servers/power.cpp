#include "servers/power.h"

#include "platform/values/convert.h"
#include "platform/values/members.h"
#include "servers/game.h"

namespace server {

int64_t FightYesterday(const Player& player)
{
    const json::object& notes = player.Notes("server");
    // The first player of a day pays everybody. Until the others' day begins, what they have now is what their last one has ended with.
    const bool isNoted = notes.contains("lastFight") && values::LongIn(notes, "day") >= player.DayZero();
    return isNoted ? values::LongIn(notes, "lastFight") : player.Has("fight");
}

int64_t ArenaPower(const Player& player)
{
    const json::value* power = player.Notes("arena").if_contains("power");
    return power ? values::ParsedLong(*power) : player.Has("fight");
}

}
