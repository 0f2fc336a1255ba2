#include "data/guild/warport.h"

#include "core/above/notices.h"
#include "core/above/screens.h"
#include "core/log.h"
#include "core/theworld.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/guild/guildjump.h"
#include "data/guild/warrecords.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/rooms/invitations.h"
#include "data/texts/language.h"
#include "game/uiviewname.h"
#include "platform/ui/richtext.h"
#include "platform/values/members.h"

using M::Language;

static const bool registered = DataPort::guildFight.Register()
    && Loads("user_guild_fight_period", DataPort::guildFight, &Port_GuildFight::LoadGuildPeriod)
    && Loads("user_guild_fight_ranking", DataPort::guildFight, &Port_GuildFight::LoadGuildRankList)
    && Loads("user_guild_fight_city", DataPort::guildFight, &Port_GuildFight::LoadGuildCityList)
    && OnBroadcast("GuildFight", [](const json::object& push) { DataPort::guildFight->LoadRadioData(push); })
    && OnBroadcast("inviteGuildFight", [](const json::object& push) { DataPort::guildFight->InviteGuildFight(push); });

namespace {

/// Returns the uid of the player who sent an invitation.
int32_t CallerOf(const json::object& invitation) { return values::IntIn(invitation, "uid"); }

}

Port_GuildFight::Port_GuildFight()
    : listRankCurrs(&User_guild_fight_ranking::gid)
{
}

void Port_GuildFight::LoadGuildPeriod(const json::value& value)
{
    const bool isFirst = !guildPeriod;
    Refresh(guildPeriod, value);
    // City results that were loaded before the first period belong to its round.
    for (size_t i = 0; isFirst && i < listCity.size(); ++i)
        listCity[i]->bout = guildPeriod->bout;
    onValueChangedPeriod();
}

void Port_GuildFight::LoadGuildRankList(const json::value& value) { listRankCurrs.Load(value); }

void Port_GuildFight::LoadGuildCityList(const json::value& value)
{
    if (value.is_array())
        listCity.clear();
    ForEachRow(value, [this](const json::object& row) {
        const auto loaded = NewRecord<User_guild_fight_city>(row);
        auto city
            = First(listCity, [&](const User_guild_fight_city& each) { return each.gid == loaded->gid && each.city == loaded->city; });
        if (city)
            city->SetData(row);
        else
            city = listCity.emplace_back(loaded);
        city->bout = guildPeriod ? guildPeriod->bout : 0;
    });
}

void Port_GuildFight::LoadRadioData(const json::object&)
{
    spdlog::debug("公会战布阵或战斗广播事件");
    onValueChangedRadio();
}

Ptr<User_guild_fight_ranking> Port_GuildFight::getMyGuildRank() const
{
    const auto rank = guildPeriod && DataPort::user->data ? listRankCurrs.Find(DataPort::user->data->gid) : nullptr;
    return rank && rank->period == guildPeriod->id ? rank : nullptr;
}

std::vector<Ptr<User_guild_fight_city>> Port_GuildFight::getUserCity(int32_t city) const
{
    return Where(
        listCity, [&](const User_guild_fight_city& each) { return guildPeriod && each.city == city && each.bout == guildPeriod->bout; });
}

void Port_GuildFight::InviteGuildFight(const json::object& push)
{
    const bool mustWait = dictGuildFight && !Invitations::MayReplace(CallerOf(*dictGuildFight), CallerOf(push));
    if (above::screens->IsOpen("GuildFightPanelRoom") || mustWait)
        return;
    dictGuildFight = push;
    invitedAt_ = TheWorld().clock.RealNow();
    tipGuildFight();
}

void Port_GuildFight::AskPending()
{
    constexpr double longest = 600; // seconds after which an invitation expires
    if (dictGuildFight && TheWorld().clock.RealNow() - invitedAt_ > longest)
        dictGuildFight.reset();
    if (dictGuildFight && !above::screens->IsOpen("GuildFightPanelRoom"))
        tipGuildFight();
}

void Port_GuildFight::tipGuildFight(std::function<void()> declined)
{
    if (!dictGuildFight)
        return;
    const bool isInGuild = DataPort::user->data && DataPort::user->data->gid != 0;
    const bool canAsk = above::screens->HasMain() && isInGuild;
    if (above::screens->HasMain() && !isInGuild)
        dictGuildFight.reset();
    if (!canAsk) {
        if (declined)
            declined();
        return;
    }
    if (above::screens->IsOpen(UIViewName::TEAMBOSS) || !Invitations::MayAsk(CallerOf(*dictGuildFight)))
        return;
    // The dialog keeps this invitation, because another one may arrive before the player answers.
    const json::object invitation = *std::exchange(dictGuildFight, std::nullopt);
    Invitations::Ask(
        Language::DebugGet(18066, { Escaped(values::TextIn(invitation, "name")) }), // "{0} invites you to the guild war…"
        [port = Ref<Port_GuildFight>(*this), invitation] {
            if (port)
                port->Accept(invitation);
        },
        std::move(declined));
}

void Port_GuildFight::Accept(const json::object& invitation)
{
    if (!IsCandToGuildFight(/*isTip=*/true))
        return;
    OpenInvitation(New<GuildFightInvite_VO>(invitation));
}

void Port_GuildFight::OpenInvitation(Ptr<GuildFightInvite_VO> invitation)
{
    if (DataPort::guildFight->onInvitationAccepted)
        DataPort::guildFight->onInvitationAccepted(invitation);
    else
        above::screens->Open("GuildFight", New<GuildFightJumpVO>(GuildFightJumpVO { "GuildFightPanelRoom", invitation }));
}

bool Port_GuildFight::IsCandToGuildFight(bool isTip) const
{
    const bool isInGuild = DataPort::user->data && DataPort::user->data->gid != 0;
    if (!isInGuild && isTip)
        above::notices->Say(Language::DebugGet(378)); // "Join a guild first."
    return isInGuild;
}
