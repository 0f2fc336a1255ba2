#include "features/guild/screens/war/guildfightmatching.h"

#include "battle/flow/gameinfo.h"
#include "battle/modes/room/roombattle.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/log.h"
#include "data/base/dataport.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/guild/rows.h"
#include "data/guild/warrecords.h"
#include "data/heroes/formationvo.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/rooms/roomplayer.h"
#include "data/texts/language.h"
#include "features/guild/screens/war/guildfightcalls.h"
#include "features/guild/screens/war/guildfightroom.h"
#include "features/guild/screens/war/guildfightroomview.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "net/socketcontroller.h"
#include "platform/ui/templates.h"
#include "ui/common/heroes/roomheroheads.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/maintopbtn.h"

DESCRIBE(GuildFightMatching, timeOver, places, calls, ppz, TxtGuildCityName, txtCitySorce, ppztime, _BtnMatch, btnTellAll, formationCell,
    listFroamt, ClickToMatch, test, SendWorld, OnClickFormation, exit, RepeatingTime, DelayClose, TallAllTime)

// This file contains the page itself: the team's members, their heroes, and invitations.

using M::Language;
using M::Battle::GameInfo;
using Const = ConstUtility;

void GuildFightMatching::OnCreate()
{
    constexpr int32_t most = 3;
    _BtnMatch->text = Language::DebugGet(18523); // "Find a match"
    for (int32_t i = 0; i < most; ++i)
        MatchPlayerList.push_back(templates.Make<GuildFightPlayerIcon>("GuildFightPlayerIcon", *places));
    listFroamt->changed.Add(*this, &GuildFightMatching::ChangHeroPet);
    callFriend = templates.Make<GuildFightCallFriend>("GuildFightCallFriend", *calls);
    formationCell->onPointerClick = [self = Ref<GuildFightMatching>(*this)](const Ref<CommonCell>&) {
        if (self)
            self->OnClickFormation();
    };
}

void GuildFightMatching::OnEnable()
{
    const auto placed = DataPort::pet->GetUserPetsInPosition(FormationType::GUILDFIGHT);
    mainRole = placed.empty() ? DataPort::pet->GetRoleMain() : placed.front();
    // `BattleStartD` loads the battle when the battle server calls. It may be registered already.
    RoomBattle::OnServerCall().Remove(*this, &GuildFightMatching::BattleStartD);
    RoomBattle::OnServerCall().Add(*this, &GuildFightMatching::BattleStartD);
    SetFormationIcon();
}

void GuildFightMatching::OnDisable() { RoomBattle::OnServerCall().Remove(*this, &GuildFightMatching::BattleStartD); }

/// Leaves the room for good, unless the page closes because the battle is loading.
void GuildFightMatching::OnDestroy()
{
    CancelLater();
    if (ppz)
        ppz->object->Destroy();
    if (phase_ != Phase::Starting || !GameInfo::isLoadFight()) { // unless the page closes because the battle is loading
        if (phase_ == Phase::Gathering && IsLast() && DataPort::guild->userGuild) // null if the player was removed from the guild
            SocketController::api("GuildFight.delRoom", { { "room_id", oldName } }, {}, {}, Curtain::Hide);
        HandOver();
        rooms.Disconnect(Leaving::ForGood);
    }
    BaseNetConnection::OnDestroy();
}

void GuildFightMatching::SetFormationIcon()
{
    formationCell->Data(New<CommonCellData>(mainRole));
    listFroamt->InitFormation(FormationType::GUILDFIGHT);
}

void GuildFightMatching::init(Ptr<GuildFightMapCell_VO> city, const std::string& oldname)
{
    TipPort::ViewUnblock(*this);
    vo = std::move(city);
    oldName = oldname;
    const Base_guild_fight& row = *vo->dataBase;
    Request("GuildFight.readyFight", { { "cid", row.id } }).Quietly().Send(*this, [](GuildFightMatching& team, const json::object& reply) {
        team.callFriend->SetData(reply, team.vo->dataBase);
    });
    TxtGuildCityName->text = vo->cityFirst
        ? Language::DebugGet(18518, { row.name, fmt::format("<color=#FF671A>{}</color>", Escaped(vo->cityFirst->name)) }) // "{0}, held…"
        : Language::DebugGet(18519, { row.name }); // "{0}"
    txtCitySorce->text = Language::DebugGet(18506, { row.seize }); // "Points for this city: {0}"
    _BtnMatch->Shown(false);
    ppz->Shown(false);
    phase_ = Phase::Gathering;
    search_.reset();
    playernum = 0;
    sendWordTime = 0;
    CancelLater("TallAllTime");
    TallAllTime();
    DisconnectedSpawner();
}

void GuildFightMatching::OnAfterFrame()
{
    BaseNetConnection::OnAfterFrame();
    if (!rooms.IsInRoom() || IsBeginning())
        return;
    if (phase_ == Phase::Gathering && MustRenewMembers(Present(), playernum, Changetime))
        UpdataMatchPanel();
}

/// Shows the members of the team. The room's master also writes them into the room's keys.
void GuildFightMatching::UpdataMatchPanel()
{
    const size_t most = rooms.Current()->options.places;
    const bool isMaster = rooms.IsMaster();
    _BtnMatch->Shown(isMaster);
    btnTellAll->Shown(isMaster && rooms.Members().size() < most);
    if (isMaster)
        list_->UpRoomInfoToSQL(/*sts=*/rooms.Members().size() >= most ? 1 : 0, /*upOrset=*/1); // sts 1: nobody can join, as it is full
    std::vector<std::string> roster;
    size_t next = 1;
    for (const Ptr<room::Player>& player : rooms.Members()) {
        const auto text = [&](const char* key) { return M_Utility::GetNetPlayerProperties<std::string>(player, key); };
        const auto number = [&](const char* key) { return std::to_string(M_Utility::GetNetPlayerProperties(player, key, 0)); };
        const auto heroes = M_Utility::GetNetPlayerProperties(player, Const::NETPLAYERHEROID, std::vector<int32_t>());
        const std::string hero = std::to_string(heroes.empty() ? 0 : heroes.front());
        const std::vector<std::string> shown { text(Const::NETPLAYERICON), text(Const::NETPLAYERLV), hero, number(Const::NETPLAYERUID),
            RoomPlayer::Shown(*player), text(Const::NETPLAYERPOWER), number(Const::NETPLAYERPID), number(Const::NETPLAYERGROW),
            number(Const::NETPLAYERUPGRADE) };
        const size_t place = player == rooms.Master() ? 0 : next++;
        if (place < MatchPlayerList.size())
            MatchPlayerList[place]->setData(shown, isMaster);
        if (player->user != room::BattleServerUser)
            roster.push_back(
                fmt::format("{},{},{},{},{},{},{},{}", RoomPlayer::Part(shown[0], /*most=*/90), RoomPlayer::Part(shown[1], /*most=*/30),
                    shown[2], shown[3], RoomPlayer::WithoutCommas(text(Const::NETPLAYERNAME)), shown[6], shown[7], shown[8]));
    }
    for (size_t place = next; place < MatchPlayerList.size(); ++place)
        MatchPlayerList[place]->setNull();
    for (size_t place = 0; place < MatchPlayerList.size(); ++place)
        MatchPlayerList[place]->Shown(place < size_t(vo->dataBase->type));
    if (isMaster)
        M_Utility::SetNetRoomProperties({ { Const::NETROOMPLAYERINFO, roster } });
}

// ---- The hero ----

void GuildFightMatching::OnClickFormation()
{
    const auto showBar = [](bool isShown) {
        if (GuildFightMap::instance())
            GuildFightMap::instance()->SetTopRectShowHide(isShown);
    };
    const auto lineUp = New<FormationV2VO>();
    lineUp->type = FormationType::GUILDFIGHT;
    lineUp->btnType = 1;
    lineUp->fujiangShow = false;
    lineUp->API_CB = [self = Ref<GuildFightMatching>(*this)] {
        if (self)
            self->ChangHeroPet();
    };
    lineUp->DestroyCB = [showBar] { showBar(true); };
    showBar(false);
    MainController::OpenUI(UIViewName::FORMATION, { .data = lineUp });
}

void GuildFightMatching::ChangHeroPet()
{
    DataPort::pet->currFormation = FormationType::GUILDFIGHT;
    const auto placed = DataPort::pet->GetUserPetsInPosition(FormationType::GUILDFIGHT);
    mainRole = placed.empty() ? DataPort::pet->GetRoleMain() : placed.front();
    spdlog::debug("公会布阵  {}", mainRole->BasePet()->name); // "the guild's line-up"
    M_Utility::SetNetPlayerProperties(RoomPlayer::Join({ RoomPlayer::Hero(*mainRole), RoomPlayer::Card(*mainRole) }));
    SetFormationIcon();
}

// ---- Invitations ----

void GuildFightMatching::SendWorld()
{
    if (!rooms.IsInRoom() || !rooms.IsMaster())
        return;
    const User& me = *DataPort::user->data;
    const std::string invitation
        = fmt::format("{},{},{},{}", me.uid, vo->dataBase->id, RoomPlayer::WithoutCommas(me.name), rooms.Current()->name);
    Request("GuildFight.inviteOther", { { "prote", invitation } }).Send(*this, [](GuildFightMatching& team) {
        constexpr int32_t pause = 60;
        team.sendWordTime = pause;
        team.Repeat(0, 1, "TallAllTime");
    });
}

/// Counts down the seconds until the player can invite others again.
void GuildFightMatching::TallAllTime()
{
    const bool canCall = sendWordTime < 2; // the button is free again as soon as the countdown reaches 1
    btnTellAll->text = canCall ? Language::DebugGet(14013) : Language::DebugGet(18524, { sendWordTime }); // "Invite all", "Again…"
    btnTellAll->touch = canCall ? Touchable::On : Touchable::Off;
    btnTellAll->grey = !canCall;
    if (canCall)
        CancelLater("TallAllTime");
    else
        --sendWordTime;
}

// ---- Leaving ----

void GuildFightMatching::CloseCity()
{
    MainTopBtn::Forget({ UIViewName::GUILD_FIGHT_ROOM });
    MainController::CloseUI(UIViewName::GUILD_FIGHT_ROOM);
}

/// Leaves the team. The last player also removes the room from the game server's list.
void GuildFightMatching::exit()
{
    if (!rooms.IsInRoom())
        return CloseCity();
    HandOver();
    phase_ = Phase::Leaving;
    way_.Stop();
    const auto leave = [](GuildFightMatching& team) { team.rooms.Leave(Leaving::ForGood); };
    if (!IsLast())
        return leave(*this);
    spdlog::debug("删除sql"); // "the room is deleted from the list"
    Request("GuildFight.delRoom", { { "room_id", oldName } }).Send(*this, leave, leave);
}

/// Returns whether no other player is connected. Residents leave with the last player, so they don't count.
bool GuildFightMatching::IsLast() const
{
    return rooms.IsInRoom() && std::ranges::none_of(rooms.Members(), [](const Ptr<room::Player>& player) {
        return !player->isMe && !player->isAway && !M_Utility::IsRobot(player);
    });
}

/// Makes another player the master of the guild's room before this one leaves it for good. During a search the leader only leaves for a
/// while and stays its master.
void GuildFightMatching::HandOver()
{
    const auto isHere = [](const Ptr<room::Player>& player) { return !player->isAway && !M_Utility::IsRobot(player); };
    const auto others = Others();
    const auto next = std::ranges::find_if(others, isHere);
    if (phase_ == Phase::Gathering && rooms.IsInRoom() && rooms.IsMaster() && next != others.end())
        rooms.SetMaster(**next);
}
