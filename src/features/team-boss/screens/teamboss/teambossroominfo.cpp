#include "features/team-boss/screens/teamboss/teambossroominfo.h"

#include "battle/net/utility.h"
#include "core/constutility.h"
#include "data/base/dataport.h"
#include "data/heroes/formationvo.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/rooms/roomplayer.h"
#include "features/team-boss/screens/teamboss/teambossroomview.h"
#include "game/uiviewname.h"
#include "platform/values/numbers.h"
#include "ui/common/heroes/formation.h"
#include "ui/common/heroes/roomheroheads.h"
#include "ui/common/persons/playericons.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(TeamBossRoomIcon, btncClick, card, PlayerIconBtn)
DESCRIBE(TeamBossRoomInfoView, MatchPlayerList, _BtnBegin, formationCell, listFroamt, OnClickFormation)

using Const = ConstUtility;

namespace {

template <class T>
T KeyOf(const room::Player& player, const char* key, const T& otherwise = T())
{
    const room::Value* value = player.keys.Find(key);
    return value ? value->As(otherwise) : otherwise;
}

/// Reads a number from a text that another player's client has sent. It may contain anything, and must not stop the panel from being
/// filled.
int32_t NumberOf(const room::Player& player, const char* key) { return std::atoi(KeyOf<std::string>(player, key).c_str()); }

/// Describes a member for the public list of rooms, as values separated by commas: face, level, the hero's row, user id, name, and the
/// hero's type, growth and upgrade.
std::string LineOf(const room::Player& player)
{
    const auto heroes = KeyOf<std::vector<int32_t>>(player, Const::NETPLAYERHEROID);
    return fmt::format("{},{},{},{},{},{},{},{}", RoomPlayer::Part(KeyOf<std::string>(player, Const::NETPLAYERICON), /*most=*/90),
        RoomPlayer::Part(KeyOf<std::string>(player, Const::NETPLAYERLV), /*most=*/30), heroes.empty() ? 0 : heroes.front(), player.user,
        RoomPlayer::WithoutCommas(KeyOf<std::string>(player, Const::NETPLAYERNAME)), KeyOf(player, Const::NETPLAYERPID, 0),
        KeyOf(player, Const::NETPLAYERGROW, 0), KeyOf(player, Const::NETPLAYERUPGRADE, 0));
}

}

// ---- One member's place ----

void TeamBossRoomIcon::setData(const room::Player& player, bool isMaster, bool isOffLineMode)
{
    const auto shown = New<FormationPVPCard_VO>();
    lv = KeyOf<std::string>(player, Const::NETPLAYERLV);
    // The room server has verified this id. A cheat's keys could contain somebody else's, so that the master would remove the wrong player.
    uid = values::ParseInt(player.user);
    userName = KeyOf<std::string>(player, Const::NETPLAYERNAME);
    iconName = KeyOf<std::string>(player, Const::NETPLAYERICON);
    shown->lv = NumberOf(player, Const::NETPLAYERLV);
    shown->userName = Escaped(RoomPlayer::Shown(player));
    shown->fight = NumberOf(player, Const::NETPLAYERPOWER);
    shown->pid = KeyOf(player, Const::NETPLAYERPID, 0);
    shown->grow = KeyOf(player, Const::NETPLAYERGROW, 0);
    shown->upgrade = KeyOf(player, Const::NETPLAYERUPGRADE, 0);
    const bool isOwn = uid == DataPort::user->Uid();
    shown->showClose = isMaster && !isOffLineMode && !isOwn;
    btncClick->Shown(!isOwn);
    card->close.Remove(*this, &TeamBossRoomIcon::kictOut);
    card->close.Add(*this, &TeamBossRoomIcon::kictOut);
    card->Data(shown);
}

void TeamBossRoomIcon::setNull()
{
    uid = 0;
    btncClick->Shown(false);
    card->Data(nullptr);
}

void TeamBossRoomIcon::kictOut()
{
    if (_master)
        _master->KictOut(uid);
}

void TeamBossRoomIcon::PlayerIconBtn()
{
    if (_master)
        _master->_PlayerInfoPanel->SetInfo(lv, userName, uid, iconName, *this);
}

// ---- The panel ----

void TeamBossRoomInfoView::OnCreate()
{
    DataPort::pet->currFormation = FormationType::TEAM_BOSS;
    DataPort::user->onValueChanged.Add(*this, &TeamBossRoomInfoView::SetFornationIcon);
    listFroamt->changed.Add(*this, &TeamBossRoomInfoView::ChangHeroPet);
    formationCell->onPointerClick = [self = Ref<TeamBossRoomInfoView>(*this)](const Ref<CommonCell>&) {
        if (self)
            self->OnClickFormation();
    };
}

Ref<TeamBossRoomView> TeamBossRoomInfoView::Page() const
{
    for (Ref<GameObject> above = transform->Parent(); above; above = above->transform->Parent())
        if (const Ref<TeamBossRoomView> page = above->Find<TeamBossRoomView>())
            return page;
    return nullptr;
}

/// Shows the hero whom the player brings, and the heads of all heroes to choose from.
void TeamBossRoomInfoView::SetFornationIcon()
{
    if (!object->ActiveInScene())
        return;
    const auto placed = DataPort::pet->GetUserPetsInPosition(FormationType::TEAM_BOSS);
    listFroamt->InitFormation(FormationType::TEAM_BOSS);
    if (placed.empty())
        formationCell->setNormal();
    else
        formationCell->Data(New<CommonCellData>(placed.front()));
}

void TeamBossRoomInfoView::OnClickFormation()
{
    const auto lineUp = New<FormationV2VO>();
    lineUp->type = FormationType::TEAM_BOSS;
    lineUp->btnType = 1;
    lineUp->fujiangShow = false;
    lineUp->API_CB = [self = Ref<TeamBossRoomInfoView>(*this)] {
        if (self)
            self->ChangHeroPet();
    };
    MainController::OpenUI(UIViewName::FORMATION, { .data = lineUp });
}

void TeamBossRoomInfoView::ChangHeroPet()
{
    DataPort::pet->currFormation = FormationType::TEAM_BOSS;
    const auto placed = DataPort::pet->GetUserPetsInPosition(FormationType::TEAM_BOSS);
    const Ptr<User_pet> hero = placed.empty() ? DataPort::pet->GetRoleMain() : placed.front();
    const Ref<TeamBossRoomView> page = Page();
    if (!hero || !page)
        return;
    page->mainRole = hero;
    M_Utility::SetNetPlayerProperties(RoomPlayer::Join({ RoomPlayer::Hero(*hero), RoomPlayer::Card(*hero) }));
    SetFornationIcon();
}

void TeamBossRoomInfoView::UpdataMatchPanel()
{
    const Rooms& rooms = world.Get<Rooms>();
    const Ref<TeamBossRoomView> page = Page();
    std::vector<Ptr<room::Player>> players;
    std::ranges::copy_if(rooms.Members(), std::back_inserter(players),
        [](const Ptr<room::Player>& player) { return player->user != room::BattleServerUser; });
    if (rooms.IsMaster()) {
        std::vector<std::string> records;
        for (const Ptr<room::Player>& player : players)
            records.push_back(LineOf(*player));
        M_Utility::SetNetRoomProperties({ { Const::NETROOMPLAYERINFO, records } });
    }
    page->updateRoomInfo();
    _BtnBegin->Shown(rooms.IsMaster());
    // The room's master stands first. When that is the battle server, the list begins with its first player.
    const auto leader = std::ranges::find(players, rooms.Master());
    const Ptr<room::Player> first = leader != players.end() ? *leader : players.empty() ? nullptr : players.front();
    size_t next = 1;
    for (const Ptr<room::Player>& player : players) {
        const size_t place = player == first ? 0 : next++;
        if (place < MatchPlayerList.size()) {
            MatchPlayerList[place]->_master = page;
            MatchPlayerList[place]->setData(*player, rooms.IsMaster(), rooms.IsOffline());
        }
    }
    for (; next < MatchPlayerList.size(); ++next)
        MatchPlayerList[next]->setNull();
}
