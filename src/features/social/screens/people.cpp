#include "features/social/screens/people.h"

#include "data/texts/language.h"
#include "game/func.h"
#include "game/singleton.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

std::string Presence(int64_t power, bool isOnline, int32_t timeLogin)
{
    constexpr int32_t shortest = 120; // in seconds; a shorter absence would be shown as "Online"
    const std::string state = isOnline ? "<color=#77ff57>" + M::Language::DebugGet(13038) + "</color>" // "Online"
        : timeLogin == 0               ? M::Language::DebugGet(13039) // "Offline "
                                       : Func::LeaveTip(std::min(timeLogin, Singleton::Instance()->curServerTime() - shortest));
    return fmt::format("{}{}  ·  {}", M::Language::DebugGet(101), Func::NumAddUintComm(double(power)), state); // "Power "
}

PlayerOfRow RowOf(const SocialFriendInfo& player, bool showsPresence)
{
    PlayerOfRow row { .name = player.name,
        .lv = player.lv,
        .power = player.fight,
        .roleId = player.iconId,
        .dressId = player.dressid.empty() ? 0 : values::ParseInt(player.dressid),
        .vip = player.vip,
        .isOnline = player.IsOnline() };
    if (showsPresence)
        row.note = Presence(player.fight, player.IsOnline(), player.timeLogin);
    return row;
}
