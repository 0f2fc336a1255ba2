#include "data/base/dataport.h"
#include "data/dots/redlooks.h"
#include "data/dots/redmessage.h"
#include "data/dots/redmessagev2.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/unlocks/btnfunccelltype.h"

// The conditions under which the red dots of the guild are shown.

using namespace RedMessage;

namespace {

bool IsMember() { return DataPort::guild->IsOutGuild() == 0; } // 0: in a guild
bool IsMarked(RedNodeType type) { return DataPort::redV2->HasServerData(type); }

/// Returns whether the player can still sign in at the guild today.
bool CanSign(const Node_Red&)
{
    return IsMember()
        && (IsMarked(RedNodeType::Guild_Info_Sign) || (DataPort::guild->GetMyMember() && !DataPort::guild->IsChectSignComplete()));
}

/// Returns whether a prize for the boss to which the node belongs can be claimed.
bool HasBossPrize(const Node_Red& node)
{
    const Port_Guild& guild = *DataPort::guild;
    return IsMember() && guild.userGuild && guild.userGuildBoss && guild.userGuild->GetAwardInfo(node.Id());
}

/// Returns whether the player should answer applications. Ordinary members can't do that.
bool HasApplications()
{
    const auto my = DataPort::guild->GetMyMember();
    return my && my->duty > 0 && DataPort::guild->IsGuildHaveMemberApply();
}

/// The conditions of the red dots. 0 means that no feature of the game must be unlocked for them.
const bool nodes = CheckNode("Node_GuildSign", { 0, CanSign })
    && CheckNode("Node_GuildSignGetPrize",
        { 0, [](auto&) { return IsMember() && (IsMarked(RedNodeType::Guild_Info_Box) || DataPort::guild->IsCanGetGuildSignBox()); } })
    && CheckNode("Node_GuildDuty", { 0, [](auto&) { return IsMember() && (IsMarked(RedNodeType::Guild_Info_Duty) || HasApplications()); } })
    && CheckNode("Node_GuildEnemy", { 0, [](auto&) { return IsMember() && IsMarked(RedNodeType::Guild_Act_Enemy); } })
    && CheckNode("Node_GuildEnemyGetPrize", { 0, HasBossPrize })
    && CheckNode("Node_GuildLookDevote", { 0, [](auto&) { return IsMember() && IsDueToday("guildLookDevote"); } });

/// Returns whether the tab with the guild's information needs a red dot.
bool HasInfoNews() { return DataPort::redMessage->Mark("guild/info") > 0 || (DataPort::guild->userGuild && IsRedBelow("guild/info/")); }

/// The conditions of the red dots that have keys. They are checked once the guild (g公会) is unlocked. -1 is the value that is stored while
/// the dot is off, in place of 0.
const bool keys = CheckKey("guild", { g公会 }, [] { return IsRedBelow("guild/") || IsListed<RedType::GuildJoine>(); })
    && CheckKey("guild/game", { .function = g公会, .isKept = false }, [] { return IsRedBelow("guild/game/"); })
    && CheckKey("guild/game/mantio", { g公会, -1 }, IsListed<RedType::GuildWorship>)
    && CheckKey("guild/game/worldBoss", { g公会 }, IsListed<RedType::GuildBoss>) && CheckKey("guild/info", { g公会 }, HasInfoNews)
    && CheckKey("guild/info/sign", { g公会 }, IsListed<RedType::GuildSign>)
    && CheckKey("guild/info/box", { g公会 }, IsListed<RedType::GuildSignBox>)
    && CheckKey("guild/member", { g公会 }, [] { return IsRedBelow("guild/member/"); })
    && CheckKey("guild/member/apply", { g公会 }, IsListed<RedType::GuildApply>)
    && CheckKey("guild/chat", { g公会, -1 }, [] { return IsRedBelow("guild/chat/"); })
    && CheckKey("guild/chat/gline", { g公会, -1, { "guild/chat/gline", "chat/guild" } },
        [] { return IsMarked(RedNodeType::Guild) || DataPort::redMessage->Mark("guild/chat/gline") > 0; });

}
