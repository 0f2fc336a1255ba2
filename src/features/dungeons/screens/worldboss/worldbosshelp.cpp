#include "features/dungeons/screens/worldboss/worldbosshelp.h"

#include "battle/flow/gameinfo.h"
#include "core/game/func.h"
#include "core/game/singleton.h"
#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/ports/worldboss.h"
#include "data/records/tower.h"
#include "data/records/user.h"
#include "data/tables/challenges.h"
#include "data/tables/language.h"
#include "features/heroes/model/petport.h"
#include "features/red-dots/model/redmessage.h"
#include "features/town/model/localrolecreater.h"
#include "net/request.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(WorldBossInviteCell, player, btnGo, OnClickGoto)
DESCRIBE(WorldBossHelpRecordCell, player, txtTime, txthurt)
DESCRIBE(WorldBossHelp, tabs, list, txtNum, txtNoLog, askRow, btnClear, OnClickTab, OnClickInviteAll, OnClickGuildInvite, OnClickClear)

using M::Language;
using M::Battle::GameInfo;

namespace {

int32_t HelpsLeft()
{
    const auto& boss = DataPort::worldBoss->baseWorldbossToday;
    const auto& own = DataPort::worldBoss->userWorldBossRank;
    return boss && own ? boss->invite - own->invite : 0;
}

}

void WorldBossInviteCell::UpdateUI()
{
    const User_worldboss_invite& other = *Data();
    player->Show({ .name = other.name, .lv = other.lv, .power = other.fight, .roleId = other.roleId, .isOnline = other.status != 0 });
}

/// Into the battle against the other player's boss.
void WorldBossInviteCell::OnClickGoto()
{
    if (HelpsLeft() < 1)
        return TipPort::ViewSys(Language::DebugGet(17017));
    if (GameInfo::isLoadFight())
        return;
    Request("WorldBoss.accept", { { "fid", Data()->uid } }).Locks(btnGo).Send(*this, [fid = Data()->uid](WorldBossInviteCell&) {
        const auto& boss = DataPort::worldBoss->baseWorldbossToday;
        if (!boss)
            return;
        DataPort::pet->currFormation = FormationType::NORMAL;
        Quorl2::Walk::LocalRoleCreater::SavePos(false);
        const auto start = New<FightStartBossWorldHelp>();
        start->uid = DataPort::user->Uid();
        start->fid = fid;
        start->name = boss->name;
        start->conditionInfo = boss->conditionInfo;
        start->time = boss->passTime;
        start->battleData = boss->battleData;
        start->battleLv = DataPort::user->Lv();
        GameInfo::LoadBattleScene(start);
    });
}

void WorldBossHelpRecordCell::UpdateUI()
{
    constexpr int32_t stamps = 1'000'000'000; // smaller numbers are seconds ago
    const User_worldboss& help = *Data();
    player->Show({ .name = help.name, .lv = help.lv, .power = help.fight, .roleId = help.roleId });
    const int32_t ago = help.datetime < stamps ? help.datetime : std::max(0, Singleton::Instance()->curServerTime() - help.datetime);
    txtTime->text = Func::dateFormat("about", ago, false, false);
    txthurt->text = std::to_string(help.hurt);
}

void WorldBossHelp::OnStart()
{
    OnClickTab(0);
    UpdateRedMessage();
}

void WorldBossHelp::OnClickTab(int32_t tab)
{
    selectTab = tab;
    const auto& port = *DataPort::worldBoss;
    const bool isInvitations = tab == 0;
    if (isInvitations) {
        list->cell = "WorldBossInviteCell";
        list->Rows(port.queueNotSortInviteLog);
        UpdateRedMessage();
    } else {
        list->cell = "WorldBossHelpRecordCell";
        list->Rows(port.queueNotSortLog);
    }
    const bool isEmpty = list->Rows().empty();
    txtNoLog->Shown(isEmpty);
    btnClear->grey = isEmpty;
    const int32_t all = port.baseWorldbossToday ? port.baseWorldbossToday->invite : 0;
    txtNum->text = Language::DebugGet(17022, { fmt::format("{}/{}", HelpsLeft(), all) });
}

void WorldBossHelp::UpdateRedMessage()
{
    for (const char* key :
        { "copyAct/worldBoss/apply/record", "copyAct/worldBoss/apply/battle", "copyAct/worldBoss/apply", "copyAct/worldBoss" })
        DataPort::redMessage->UpdateMessageByName(key);
}

void WorldBossHelp::Invite(int32_t type, int32_t answer)
{
    if (HelpsLeft() < 1)
        return TipPort::ViewSys(Language::DebugGet(17018));
    Request("WorldBoss.invite_once", { { "type", type } }).Locks(askRow).Send(*this, [answer](WorldBossHelp&) {
        TipPort::ViewSys(Language::DebugGet(answer));
    });
}

void WorldBossHelp::OnClickInviteAll() { Invite(1, 17020); }

void WorldBossHelp::OnClickGuildInvite()
{
    if (DataPort::user->data->gid == 0)
        return TipPort::ViewSys(Language::DebugGet(413));
    Invite(0, 17019);
}

void WorldBossHelp::OnClickClear()
{
    if (list->Rows().empty())
        return;
    Request(selectTab == 0 ? "WorldBoss.clear_invite" : "WorldBoss.clear_worldboss").Locks(btnClear).Send(*this, [](WorldBossHelp& screen) {
        screen.selectTab == 0 ? DataPort::worldBoss->queueNotSortInviteLog.clear() : DataPort::worldBoss->queueNotSortLog.clear();
        screen.OnClickTab(screen.selectTab);
    });
}
