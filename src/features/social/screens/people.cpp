#include "features/social/screens/people.h"

#include "core/game/func.h"
#include "core/game/singleton.h"
#include "data/tables/language.h"
#include "platform/values/numbers.h"

PlayerOfRow RowOf(const SocialFriendInfo& player, bool showsLeave)
{
    PlayerOfRow row { .name = player.name,
        .lv = player.lv,
        .power = player.fight,
        .roleId = player.iconId,
        .dressId = player.dressid.empty() ? 0 : values::ParseInt(player.dressid),
        .vip = player.vip,
        .isOnline = player.IsOnline() };
    constexpr int32_t shortest = 120; // what is shorter reads "Online", which only the status says
    const int32_t left = std::min(player.timeLogin, Singleton::Instance()->curServerTime() - shortest);
    if (showsLeave && !player.IsOnline())
        row.note = fmt::format("{}{}  ·  {}", M::Language::DebugGet(101), Func::NumAddUintComm(double(player.fight)), Func::LeaveTip(left));
    return row;
}
