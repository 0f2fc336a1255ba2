#include "features/dungeons/screens/worldboss/worldbosshelp.h"

#include "battle/flow/gameinfo.h"
#include "data/base/dataport.h"
#include "data/chat-mail/chatport.h"
#include "data/dots/redmessage.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/towerrecords.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "features/dungeons/model/worldboss.h"
#include "features/dungeons/screens/worldboss/worldbossfight.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/framework/views/tabcontroller.h"

#include <fmt/format.h>

DESCRIBE(WorldBossMyFriendsCell, player, txtHelped, OnClickInvite, OnClickPrivateChat, OnClickPlayer)
DESCRIBE(WorldBossInviteCell, player, txtStatus, OnClickGoto, OnClickPrivateChat, OnClickPlayer)
DESCRIBE(WorldBossHelpRecordCell, player, txtTime, txthurt, OnClickPrivateChat, OnClickSendFlower, OnClickPlayer)
DESCRIBE(WorldBossHelp, tabs, lists, txtNum, txtNoLog, btnClear, OnClickTab, OnClickInviteAll, OnClickGuildInvite, OnClickClear)

using M::Language;
using M::Battle::GameInfo;

/// Shows a friend, and whether he has helped already.
void WorldBossMyFriendsCell::UpdateUI()
{
    const auto& other = *Data();
    const auto& own = DataPort::worldBoss->userWorldBossRank;
    player->Show({ .name = other.name,
        .lv = other.lv,
        .power = other.fight,
        .roleId = other.iconId,
        .dressId = other.dressid.empty() ? 0 : values::ParseInt(other.dressid),
        .vip = other.vip,
        .isOnline = other.IsOnline(),
        .titleId = other.tid });
    txtHelped->text = own && values::NamesId(own->fid, other.uid) ? Language::DebugGet(17021) : ""; // "Has helped"
}

void WorldBossMyFriendsCell::OnClickInvite()
{
    if (DataPort::worldBoss->HelpsLeft() < 1)
        return TipPort::ViewSys(Language::DebugGet(17018)); // "You have helped as often as you can today, so you can't ask for help."
    Request("WorldBoss.invite", { { "fid", std::to_string(Data()->uid) } }).Send(*this, [](WorldBossMyFriendsCell&) {
        TipPort::ViewSys(Language::DebugGet(17020)); // "They have been asked."
    });
}

void WorldBossMyFriendsCell::OnClickPlayer() { TipPort::ViewUserInfoCity(std::to_string(Data()->uid)); }

void WorldBossMyFriendsCell::OnClickPrivateChat() { DataPort::chat->AddPrivateChat(std::to_string(Data()->uid), {}, {}); }

void WorldBossInviteCell::UpdateUI()
{
    const User_worldboss_invite& other = *Data();
    player->Show({ .name = other.name, .lv = other.lv, .power = other.fight, .roleId = other.roleId, .isOnline = other.status != 0 });
    // "Online", "Offline "
    txtStatus->text = other.status != 0 ? "<color=green>" + Language::DebugGet(13038) + "</color>" : Language::DebugGet(13039);
}

void WorldBossInviteCell::OnClickPlayer() { TipPort::ViewUserInfoCity(std::to_string(Data()->uid)); }

void WorldBossInviteCell::OnClickPrivateChat() { DataPort::chat->AddPrivateChat(std::to_string(Data()->uid), {}, {}); }

void WorldBossInviteCell::OnClickGoto()
{
    if (DataPort::worldBoss->HelpsLeft() < 1)
        return TipPort::ViewSys(Language::DebugGet(17017)); // "Nothing left for today."
    if (GameInfo::isLoadFight())
        return;
    Request("WorldBoss.accept", { { "fid", Data()->uid } })
        .Finishes() // a new invitation may update the list and destroy this cell before the reply
        .Send(*this, [fid = Data()->uid](WorldBossInviteCell&) { StartWorldBoss(fid); }, &WorldBossInviteCell::AskAgain);
}

/// Requests the invitations again, because other players have already helped.
void WorldBossInviteCell::AskAgain()
{
    Request("WorldBoss.init").Quietly().Finishes().Send(*this, [](WorldBossInviteCell&) { DataPort::worldBoss->onValueChanged(); });
}

void WorldBossHelpRecordCell::UpdateUI()
{
    constexpr int32_t stamps = 1'000'000'000; // values below this are seconds that have passed, values above it are times
    const User_worldboss& help = *Data();
    player->Show({ .name = help.name, .lv = help.lv, .power = help.fight, .roleId = help.roleId });
    const int32_t ago = help.datetime < stamps ? help.datetime : std::max(0, Singleton::Instance()->curServerTime() - help.datetime);
    txtTime->text = Func::dateFormat("about", ago, /*onlyShowDay=*/false, /*showBefor=*/false);
    txthurt->text = std::to_string(help.hurt);
}

void WorldBossHelpRecordCell::OnClickPlayer() { TipPort::ViewUserInfoCity(std::to_string(Data()->fid)); }

void WorldBossHelpRecordCell::OnClickPrivateChat() { DataPort::chat->AddPrivateChat(std::to_string(Data()->fid), {}, {}); }
void WorldBossHelpRecordCell::OnClickSendFlower() { DataPort::social->SendFlowerPerson(std::to_string(Data()->fid)); }

void WorldBossHelp::OnStart()
{
    DataPort::worldBoss->onValueChanged.Add(*this, &WorldBossHelp::Redraw);
    OnClickTab(0);
    DataPort::social->GetFriends([screen = Ref<WorldBossHelp>(*this)] {
        if (!screen)
            return;
        screen->hasFriends_ = true;
        if (screen->selectTab == 0)
            screen->ShowFriends();
    });
    UpdateRedMessage();
}

/// Shows rows in the list of the selected tab.
void WorldBossHelp::Show(std::vector<Any> rows)
{
    txtNoLog->Shown(rows.empty());
    btnClear->grey = rows.empty();
    for (size_t i = 0; i < lists.size(); ++i)
        lists[i]->Shown(int32_t(i) == selectTab);
    lists.at(size_t(selectTab))->Rows(std::move(rows));
}

/// Shows the known friends. Says that there are none only when the server has answered.
void WorldBossHelp::ShowFriends()
{
    auto friends = DataPort::social->Friends;
    SocialBLL::GetMyFriendSort(friends);
    Show(std::vector<Any>(friends.begin(), friends.end()));
    btnClear->Shown(false);
    const bool isKnown = hasFriends_ || !friends.empty();
    txtNoLog->Shown(isKnown && friends.empty());
    // "Friends: {0}"
    txtNum->text
        = !isKnown ? "" : Language::DebugGet(13020, { fmt::format("{}/{}", friends.size(), DataPort::social->DEFAULT_NUMBEROF_FRIENDS()) });
}

void WorldBossHelp::OnClickTab(int32_t tab)
{
    selectTab = tab;
    if (tab == 0)
        return ShowFriends();
    const auto& port = *DataPort::worldBoss;
    const bool isInvitations = tab == 1;
    btnClear->Shown(true);
    if (isInvitations) {
        Show(std::vector<Any>(port.queueNotSortInviteLog.begin(), port.queueNotSortInviteLog.end()));
        UpdateRedMessage();
    } else {
        Show(std::vector<Any>(port.queueNotSortLog.begin(), port.queueNotSortLog.end()));
        if (DataPort::redMessage->isWorldBossAccepted)
            Request("WorldBoss.init", { { "read", 1 } }).Quietly().Send(*this); // the player has seen who has helped
        DataPort::redMessage->OnRedNodeClick("copyAct/worldBoss/apply/record");
    }
    const int32_t all = port.baseWorldbossToday ? port.baseWorldbossToday->invite : 0;
    txtNum->text = Language::DebugGet(17022, { fmt::format("{}/{}", DataPort::worldBoss->HelpsLeft(), all) }); // "Times you can…"
}

void WorldBossHelp::Redraw() { OnClickTab(selectTab); }

void WorldBossHelp::UpdateRedMessage()
{
    for (const char* key :
        { "copyAct/worldBoss/apply/record", "copyAct/worldBoss/apply/battle", "copyAct/worldBoss/apply", "copyAct/worldBoss" })
        DataPort::redMessage->UpdateMessageByName(key);
}

/// Asks many players at once for help. `type` is 1 for all friends and 0 for the guild; `answer` is the number of the notice that is shown
/// afterwards.
void WorldBossHelp::Invite(int32_t type, int32_t answer)
{
    if (DataPort::worldBoss->HelpsLeft() < 1)
        return TipPort::ViewSys(Language::DebugGet(17018)); // "You have helped as often as you can today, so you can't ask for help."
    Request("WorldBoss.invite_once", { { "type", type } }).Send(*this, [answer](WorldBossHelp&) {
        TipPort::ViewSys(Language::DebugGet(answer));
    });
}

void WorldBossHelp::OnClickInviteAll() { Invite(/*type=*/1, 17020); } // "They have been asked."

void WorldBossHelp::OnClickGuildInvite()
{
    if (DataPort::user->data->gid == 0)
        return TipPort::ViewSys(Language::DebugGet(413)); // "Join a guild first."
    Invite(/*type=*/0, 17019); // "Your guild has been asked."
}

void WorldBossHelp::OnClickClear()
{
    if (lists.at(size_t(selectTab))->Rows().empty())
        return;
    Request(selectTab == 1 ? "WorldBoss.clear_invite" : "WorldBoss.clear_worldboss").Send(*this, [](WorldBossHelp& screen) {
        screen.selectTab == 1 ? DataPort::worldBoss->queueNotSortInviteLog.clear() : DataPort::worldBoss->queueNotSortLog.clear();
        screen.OnClickTab(screen.selectTab);
    });
}
