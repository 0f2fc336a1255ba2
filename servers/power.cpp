#include "servers/power.h"

#include "platform/values/convert.h"
#include "platform/values/members.h"
#include "servers/game.h"

namespace server {

int64_t FightYesterday(const Player& player)
{
    const json::object& notes = player.Notes("server");
    // Rankings are paid as soon as the first player's new day begins. Players whose own new day hasn't begun yet still have the power with
    // which their last one ended.
    const bool isNoted = notes.contains("lastFight") && values::LongIn(notes, "day") >= player.DayZero();
    return isNoted ? values::LongIn(notes, "lastFight") : player.Has("fight"); // the present power
}

int64_t ArenaPower(const Player& player)
{
    const json::value* power = player.Notes("arena").if_contains("power");
    return power ? values::ParsedLong(*power) : player.Has("fight") * 3 / 4; // three of the line-up's four heroes
}

}
