#include "features/social/screens/people.h"

#include "core/game/func.h"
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
    if (showsLeave && !player.IsOnline())
        row.note = fmt::format(
            "{}{}  ·  {}", M::Language::DebugGet(101), Func::NumAddUintComm(double(player.fight)), Func::LeaveTip(player.timeLogin));
    return row;
}
