#include "features/dungeons/model/worldboss.h"

#include "data/base/loads.h"
#include "data/base/recordlist.h"
#include "data/base/search.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/towerrecords.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "net/replyloader.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"

static const bool registered = DataPort::worldBoss.Register()
    && Loads("base_worldboss", DataPort::worldBoss, &Port_WorldBoss::GetBase_worldboss)
    && Loads("base_worldboss_award", DataPort::worldBoss, &Port_WorldBoss::GetBase_worldboss_award)
    && Loads("user_worldboss", DataPort::worldBoss, &Port_WorldBoss::LoadLog)
    && Loads("user_worldboss_ranking", DataPort::worldBoss, &Port_WorldBoss::LoadUser)
    && Loads("user_worldboss_ranking_list", DataPort::worldBoss, &Port_WorldBoss::Load)
    && Loads("user_worldboss_invite", DataPort::worldBoss, &Port_WorldBoss::LoadInviteLog)
    && OnReplyKey("user_worldboss_boss", [](const json::value& id, auto&) { DataPort::worldBoss->LoadBossToday(values::ParsedInt(id)); })
    && OnBroadcast("worldBoss", [](const json::object& push) { // sent when another player has helped against the boss
           LoadReplyKeys(push);
           DataPort::worldBoss->onValueChanged();
       });

WorldBossRank::WorldBossRank(const json::object& row, int32_t place)
    : name(3)
    , rankNum(place)
{
    values::Read(row, "id", id);
    values::Read(row, "uid", uid);
    values::Read(row, "fid", fid);
    if (const json::value* friends = row.if_contains("friend"))
        ForEachRow(*friends, [this](const json::object& each) { AddFriend(each); });
    values::Read(row, "rank", rankNum);
    values::Read(row, "total", total);
    if (const json::value* shares = row.if_contains("hurt"))
        SetHurt(values::Numbers(values::TextForm(*shares)));
    values::Read(row, "times", times);
    values::Read(row, "invite", invite);
    values::Read(row, "invite2 ", invite2); // the server's key really ends with a space
}

/// Reads a name. The first one in `name` is the player's own, and those of his allies follow.
void WorldBossRank::AddFriend(const json::object& row)
{
    const std::string player = values::TextForm(row.at("uid")), called = values::TextForm(row.at("name"));
    if (values::ParseInt(player) == uid) {
        name[0] = called;
        lv = values::ParsedInt(row.at("lv"));
        roleId = values::ParsedInt(row.at("roleId"));
        return;
    }
    const std::vector<std::string> allies = values::Split(fid);
    for (size_t i = 0; i < allies.size(); ++i) {
        if (allies[i] != player)
            continue;
        name.resize(std::max(name.size(), i + 2));
        name[i + 1] = called;
    }
}

/// Sets the damage of each player. `shares` belong to the allies, and the rest of the total to the player.
void WorldBossRank::SetHurt(const std::vector<int32_t>& shares)
{
    hurt = { total };
    for (const int32_t share : shares) {
        hurt[0] -= share;
        hurt.push_back(share);
    }
}

void Port_WorldBoss::GetBase_worldboss(const json::value& value) { listBaseWorldboss = NewList<Base_worldboss>(value); }
void Port_WorldBoss::GetBase_worldboss_award(const json::value& value) { listBaseWorldbossAward = NewList<Base_worldboss_award>(value); }

void Port_WorldBoss::Load(const json::value& value)
{
    if (value.is_null())
        return;
    queueNotSort.clear();
    int32_t place = 0;
    if (value.is_array())
        ForEachRow(value, [&](const json::object& row) { queueNotSort.push_back(New<WorldBossRank>(row, ++place)); });
}

void Port_WorldBoss::LoadLog(const json::value& value)
{
    if (value.is_null())
        return;
    queueNotSortLog = NewList<User_worldboss>(value);
    std::erase_if(queueNotSortLog, [uid = DataPort::user->Uid()](const auto& log) { return log->fid == uid; });
}

void Port_WorldBoss::LoadInviteLog(const json::value& value)
{
    if (!value.is_null())
        queueNotSortInviteLog = NewList<User_worldboss_invite>(value);
}

void Port_WorldBoss::LoadUser(const json::value& value)
{
    if (!value.is_null()) {
        userWorldBossRank = New<WorldBossRank>(RowOf(value), 1);
        return;
    }
    // A player who hasn't fought yet gets a rank far behind the others.
    userWorldBossRank = New<WorldBossRank>(json::object(), 666);
    userWorldBossRank->id = 1;
    if (const auto& user = DataPort::user->data) {
        userWorldBossRank->uid = user->uid;
        userWorldBossRank->lv = user->lv;
        userWorldBossRank->roleId = user->roleId;
    }
}

void Port_WorldBoss::LoadBossToday(int32_t id)
{
    baseWorldbossToday = First(listBaseWorldboss, [&](const Base_worldboss& row) { return row.id == id; });
}

int32_t Port_WorldBoss::HelpsLeft() const
{
    return baseWorldbossToday && userWorldBossRank ? baseWorldbossToday->invite - userWorldBossRank->invite : 0;
}
