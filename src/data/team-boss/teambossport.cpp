#include "data/team-boss/teambossport.h"

#include "core/above/notices.h"
#include "core/above/screens.h"
#include "core/theworld.h"
#include "data/base/keys.h"
#include "data/base/loads.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/fightsleftport.h"
#include "data/dungeons/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/rooms/invitations.h"
#include "data/shop/vipport.h"
#include "data/team-boss/autojoinpk.h"
#include "data/team-boss/records.h"
#include "data/team-boss/teambosses.h"
#include "data/team-boss/teambossteams.h"
#include "data/texts/language.h"
#include "net/socketcontroller.h"
#include "platform/ui/richtext.h"
#include "platform/values/lists.h"

#include <fmt/format.h>

using M::Language;

static const bool registered = DataPort::teamboss.Register() && Loads("user_teamboss", DataPort::teamboss, &TeamBossPort::Load)
    && OnBroadcast("inviteTeamBoss", [](const json::object& push) { DataPort::teamboss->InviteGuildFight(push); });

RECORD(TeamBossInvite_VO)
{
    KEYS(ParsedInt, uid, invite_uid);
    KEYS(TextForm, type, name, room_id);
}

void TeamBossPort::Load(const json::value& value)
{
    listTeamboss.Load(value);
    onValueChanged();
}

Ptr<User_teamboss> TeamBossPort::GetTeramBossByBaseID(int32_t cid) const
{
    const auto found = std::ranges::find_if(listTeamboss, [&](const auto& boss) { return boss->cid == cid; });
    return found == listTeamboss.end() ? nullptr : *found;
}

TeamBossPort::Buy TeamBossPort::GetBuyStatus(bool isTip, int32_t cid) const
{
    const auto fought = GetTeramBossByBaseID(cid);
    const auto rule = DataPort::copyLiLianNum->GetBaseByType("TeamBoss");
    if (!fought || !rule || fought->num < rule->num)
        return Buy::NotNeeded;
    const int32_t most = DataPort::vip->GetCurrLvBase()->team_num;
    if (fought->buynum < most)
        return Buy::Possible;
    if (isTip)
        above::notices->Say(Language::DebugGet(most == 0 ? 14029 : 14037)); // "No more fights can be bought.", "No more fights can be…"
    return most == 0 ? Buy::NotForThisVip : Buy::UsedUp;
}

void TeamBossPort::OnClickBuyTimes(int32_t tid, std::function<void()> bought)
{
    const auto fought = GetTeramBossByBaseID(tid);
    const int32_t boughtSoFar = fought ? fought->buynum : 0;
    const auto price = Base_cost_get::GetBase(Base_cost_get::TeamBossFights, boughtSoFar);
    TipDialogVo question;
    question.isAnswer = true;
    if (!price || boughtSoFar >= DataPort::vip->GetCurrLvBase()->team_num) {
        question.content = Language::DebugGet(14020); // "Your VIP level allows no more fights today."
        question.enterBtnName = Language::DebugGet(401); // "Raise VIP"
        question.onEnter = [] { above::screens->Open("VIP"); };
    } else {
        const auto boss = Rows<Base_teamboss>().Find(tid);
        // The bosses in the areas of robots have the `bossid` 0.
        const char* screen = boss && boss->bossid == 0 ? "TBRobotFive" : "TeamBoss";
        const auto challenge = Rows<Base_exercise>().First([screen](const Base_exercise& row) { return row.jump == screen; });
        question.content = Language::DebugGet(14021, { challenge ? challenge->name : "" }); // "{0}: buy one more fight?"
        question.type = TipDialogVoType::RICH;
        question.icon = "spar";
        question.num = std::to_string(price->cost);
        question.onEnter = [tid, bought = std::move(bought)] {
            SocketController::api("CopyActivityCombat.buy", { { "type", "TeamBoss" }, { "cid", tid } }, [bought](const json::object&) {
                above::notices->Say(Language::DebugGet(17)); // "Bought."
                if (bought)
                    bought();
            });
        };
    }
    above::notices->Show(std::move(question));
}

void TeamBossPort::InviteGuildFight(const json::object& push)
{
    const auto invitation = NewRecord<TeamBossInvite_VO>(push);
    if (dictTeamboss && !Invitations::MayReplace(dictTeamboss->uid, invitation->uid))
        return;
    dictTeamboss = invitation;
    invitedAt_ = TheWorld().clock.RealNow();
    tipTeamBossFight();
}

void TeamBossPort::AskPending()
{
    constexpr double longest = 600; // in seconds; few rooms wait longer for players
    if (dictTeamboss && TheWorld().clock.RealNow() - invitedAt_ > longest)
        dictTeamboss = nullptr;
    tipTeamBossFight();
}

void TeamBossPort::tipTeamBossFight(std::function<void()> declined)
{
    if (!dictTeamboss)
        return;
    if (!above::screens->HasMain()) {
        if (declined)
            declined();
        return;
    }
    if (above::screens->IsOpen("GuildFight") || !Invitations::MayAsk(dictTeamboss->uid))
        return;
    const auto invitation = std::exchange(dictTeamboss, nullptr);
    const int32_t type = values::ParseInt(invitation->type);
    const auto boss = TeamBosses::OfType(type);
    if (boss && !TeamBosses::IsOpen(*boss))
        return;
    const auto follow = [invitation, type] { autoJoinPk::Follow(invitation->room_id, type); };
    Invitations::Ask(Language::DebugGet(14039, { Escaped(invitation->name) }), follow, std::move(declined)); // "{0} invites you to…"
}

std::string TeamBossPort::GenRoomMessage(std::string_view roomid, std::string_view roomtype)
{
    return TeamBosses::Invitation(roomid, roomtype);
}

std::pair<std::string, std::string> TeamBossPort::GetRoomMessage(std::string_view word) { return TeamBosses::ReadInvitation(word); }
