#include "data/guild/port.h"

#include "core/above/notices.h"
#include "core/above/screens.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/chat-mail/chatport.h"
#include "data/dots/redmessage.h"
#include "data/dots/redmessagev2.h"
#include "data/guild/guildjump.h"
#include "data/guild/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "data/unlocks/openfunc.h"
#include "game/func.h"
#include "game/singleton.h"

using RedMessage::RedNodeType;

static const bool registered = DataPort::guild.Register() && Loads("user_guild", DataPort::guild, &Port_Guild::LoadUserGuild)
    && Loads("user_guild_member", DataPort::guild, &Port_Guild::LoadUserMember)
    && Loads("guildlist", DataPort::guild, &Port_Guild::LoadGuildList)
    && Loads("user_guild_apply", DataPort::guild, &Port_Guild::LoadUserApply)
    && Loads("user_guild_log", DataPort::guild, &Port_Guild::LoadUserGuildLog)
    && Loads("uboss", DataPort::guild, &Port_Guild::LoadUserGuildBoss)
    && Loads("guildbosslist", DataPort::guild, &Port_Guild::LoadUserGuildBossList)
    && OnBroadcast("evict", [](const json::object&) { DataPort::guild->LoadOutGuild(); });

namespace {

/// Removes red dots that the server has set, because the loaded records now decide about them.
void Unmark(std::initializer_list<RedNodeType> types)
{
    if (DataPort::redV2)
        std::ranges::for_each(types, [](RedNodeType type) { DataPort::redV2->RemoveServerData(type); });
}

/// Removes the chat lines and red dots of a guild that the player has left.
void ForgetNews()
{
    DataPort::chat->guildChat.clear();
    if (DataPort::redV2)
        DataPort::redV2->RemoveGuild();
    if (DataPort::redMessage)
        DataPort::redMessage->OnRedNodeClick("guild/chat/gline");
}

}

Port_Guild::Port_Guild()
    : UserMember(&User_guild_member::uid)
    , UserApply(&User_guild_apply::gid)
    , rankData(New<GuildBossRanks>())
{
}

void Port_Guild::LoadUserGuild(const json::value& value)
{
    if (value.is_object() && value.get_object().empty()) {
        const bool wasAsked = std::exchange(isLeaving, false);
        if (userGuild && !wasAsked && above::screens->HasMain())
            LoadOutGuild(); // the player was expelled while the connection was lost
        else if (std::exchange(userGuild, nullptr)) // the player has left the guild
            ForgetNews();
    } else if (!value.is_null()) {
        Refresh(userGuild, value);
    }
    if (!value.is_null())
        onChangedUserGuild();
    Unmark({ RedNodeType::Guild_Info_Box, RedNodeType::Guild_Info_Sign });
}

void Port_Guild::LoadUserMember(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        UserMember.Load(row);
        onValueChangedMember();
    });
}

void Port_Guild::LoadGuildList(const json::value& value) { userGuildList.Load(value); }
void Port_Guild::LoadUserApply(const json::value& value) { UserApply.Load(value); }
void Port_Guild::LoadUserGuildLog(const json::value& value) { UserGuildLog = NewList<User_guild_log>(value); }
void Port_Guild::LoadUserGuildBoss(const json::value& value) { Refresh(userGuildBoss, value); }

void Port_Guild::LoadUserGuildBossList(const json::value& value)
{
    userGuildBossList = NewList<User_guild_boss>(value);
    Unmark({ RedNodeType::Guild_Act_Enemy });
}

void Port_Guild::LoadGuildBossPrize(const json::value& config)
{
    if (!guildBossPrizeData)
        guildBossPrizeData = New<GuildBossPrizeData>();
    guildBossPrizeData->SetData(config);
}

Ptr<User_guild_member> Port_Guild::GetMyMember() const { return UserMember.Find(DataPort::user->Uid()); }

Port_Guild::List<User_guild_member> Port_Guild::GetDataAllUserMember() const
{
    const auto my = GetMyMember();
    return Where(UserMember, [&](const User_guild_member& member) { return my ? member.gid == my->gid : member.gid != 0; });
}

Ptr<User_guild_apply> Port_Guild::GetMyApplyBuyGID(int32_t gid) const { return GetApplyBuyGIDAndUID(gid, DataPort::user->Uid()); }

Ptr<User_guild_apply> Port_Guild::GetApplyBuyGIDAndUID(int32_t gid, int32_t uid) const
{
    return First(UserApply, [&](const User_guild_apply& apply) { return apply.gid == gid && apply.uid == uid; });
}

Port_Guild::List<Base_guildIcon> Port_Guild::GetBaseGuildIcon(int32_t type)
{
    return Where(BaseGuildIconArray.All(), [&](const Base_guildIcon& icon) { return icon.icon_type == type; });
}

Ptr<Base_guild_active> Port_Guild::GetActiveByType(std::string_view type)
{
    return listActive.First([&](const Base_guild_active& row) { return row.type == type; });
}

bool Port_Guild::IsRemindedOfBoss() const
{
    constexpr int32_t fightsOfDay = 2;
    const auto& user = DataPort::user->data;
    // 1: another member has sent a reminder
    return user && user->gid > 0 && user->hitBoss == 1 && (!userGuildBoss || userGuildBoss->num >= fightsOfDay);
}

void Port_Guild::DeleteMenberOther()
{
    const auto my = GetMyMember();
    UserMember.Clear();
    if (my)
        UserMember.Add(my);
}

void Port_Guild::DeleteGuild()
{
    userGuild = nullptr;
    isHaveApply = false;
    UserMember.Clear();
    ForgetNews();
}

void Port_Guild::LoadOutGuild()
{
    if (const auto& user = DataPort::user->data)
        user->gid = user->hitBoss = 0; // the server's next reply contains the same
    CloseGuildPanel();
    DeleteGuild();
    const std::string news = M::Language::DebugGet(18065); // "You no longer belong to the guild."
    // shown as a line during a battle, where no window can open
    above::screens->HasMain() ? above::notices->Show({ .content = news }) : above::notices->Say(news);
}

void Port_Guild::CloseGuildPanel()
{
    const std::vector<std::string_view> views { "GuildMember", "GuildPlay", "GuildInformation", "GuildScienceList", "GuildScienceLogList",
        "GuildLog", "Exchange", "Chat", "GuildBoss", "GuildEnemyList", "GuildDevote", "GameGuess", "Manito", "GuildBossReadyFight",
        "GuildChangeIcon", "GuildFight", "GuildFightPanelRoom", "GuildFightToFight", "GuildFightGood", "GuildFightRank" };
    above::screens->Dismiss(views);
}

int32_t Port_Guild::IsOutGuild() const
{
    // No caller tells 1 from 2. When players who have left may join another guild, `waitAfterLeaving` in features/guild/server/guilds.cpp
    // decides.
    constexpr int32_t GuildFunction = 241, Day = 86401;
    if (!OpenFunc::IsOpen(GuildFunction))
        return 3;
    const auto& user = DataPort::user->data;
    if (user && user->gid != 0)
        return 0;
    return user && Singleton::Instance()->curServerTime() - user->exitTime < Day ? 2 : 1;
}

bool Port_Guild::IsCanGetGuildSignBox()
{
    const auto my = GetMyMember();
    if (!my || !userGuild || signs_.All().empty())
        return false;
    const std::vector<int32_t> needed = values::Numbers(signs_.All()[0]->signNum);
    for (size_t i = 0; i < needed.size(); ++i) {
        // A box without a flag in the member's record wasn't opened yet.
        const std::string_view flag = values::Entry(my->signAward, i);
        if (userGuild->signNum >= needed[i] && (flag.empty() || flag == "0"))
            return true;
    }
    return false;
}

bool Port_Guild::IsChectSignComplete() const
{
    const auto my = GetMyMember();
    return my && Func::GetTime(my->signTime).IsSameDay(Func::GetTime(Singleton::Instance()->curServerTime()));
}
