#include "features/team-boss/screens/robots/tbrobotplayer.h"

#include "battle/flow/gameinfo.h"
#include "battle/modes/room/roombattle.h"
#include "battle/net/comeback.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "data/base/dataport.h"
#include "data/dungeons/challengerows.h"
#include "data/heroes/otherheroes.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/rooms/roomplayer.h"
#include "data/team-boss/teambosses.h"
#include "data/texts/language.h"
#include "net/request.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"

DESCRIBE(TBRobotPlayerCell, cell, txtName, eff, noReadyObj)
DESCRIBE(TBRobotPlayer, timeWaite, timeTotalReady, timeRobotReady, matePanel, waitPanel, btnCancel, btnEnter, txtNum, txtTime, cells,
    onClickReady, onClickCancel, setTime)

using M::Language;
using M::Battle::GameInfo;
using Const = ConstUtility;

// ---- A member of the team ----

void TBRobotPlayerCell::setData(int32_t readyTime, Ptr<User_pet> pet, bool isMy)
{
    this->readyTime = readyTime;
    this->pet = std::move(pet);
    this->isMy = isMy;
    const auto shown = New<CommonCellData>(this->pet);
    cell->Data(shown);
    cell->onPointerClick = [](const Ref<CommonCell>&) { }; // a tap doesn't open the tip
    txtName->text = Escaped(isMy ? DataPort::user->data->name : this->pet->UserName());
    updateUI();
}

void TBRobotPlayerCell::updateUI()
{
    noReadyObj->Shown(!isReady());
    eff->Shown(isReady());
}

void TBRobotPlayerCell::updateTime()
{
    if (!isMy && readyTime >= 1 && --readyTime == 0)
        updateUI();
}

void TBRobotPlayerCell::setMyReady()
{
    readyTime = 0;
    updateUI();
}

// ---- The search ----

void TBRobotPlayer::show(Ptr<Base_teamboss_robot> area)
{
    vo = std::move(area);
    mainRole = DataPort::pet->GetRoleMain();
    object->Active(true);
    rooms.Me()->user = std::to_string(DataPort::user->Uid());
    rooms.PlayOffline();
    SetNetRoomViewID();
    SetRoomnetPlayerInfo();
    for (size_t i = 0; i < cells.size(); ++i)
        cells[i]->Shown(int32_t(i) < vo->num);
    matePanel->Shown(false);
    waitPanel->Shown(true);
    btnCancel->Shown(true);
    btnEnter->touch = Touchable::On;
    btnEnter->grey = isBeginning_ = false;
    timeCurWait = timeWaite;
    timeCurReady = 0;
    ++asked_;
    CancelLater();
    Repeat(0, 1, "setTime");
}

/// Called every second: waits a while, asks for robots, and then counts down until all of them are ready.
void TBRobotPlayer::setTime()
{
    if (timeCurWait >= 1 && --timeCurWait == 0)
        AskForRobots();
    if (timeCurReady < 1)
        return;
    txtTime->text = Language::DebugGet("rooms/countdown", { --timeCurReady });
    if (timeCurReady == 0)
        return End(/*tooLate=*/true);
    int32_t ready = 0;
    for (int32_t i = 0; i < vo->num; ++i) {
        cells[size_t(i)]->updateTime();
        ready += cells[size_t(i)]->isReady() ? 1 : 0;
    }
    txtNum->text = Language::DebugGet("rooms/ready", { fmt::format("{}/{}", ready, vo->num) });
    if (ready < vo->num)
        return;
    CancelLater();
    listPet.clear();
    for (int32_t i = 0; i < vo->num; ++i)
        listPet.push_back(cells[size_t(i)]->getPet());
    CreateRoom();
}

/// Asks the game server for robots that complete the team.
void TBRobotPlayer::AskForRobots()
{
    Request("PK.getRobotData", { { "type", 0 }, { "num", vo->num - 1 } }) // "type" is always 0
        .Quietly()
        .Send(
            *this,
            [number = asked_](TBRobotPlayer& panel, const json::object& reply) {
                if (panel.asked_ != number || !panel.object->Active())
                    return; // The player has cancelled this search.
                PetPort::Heroes heroes;
                const auto take = [&heroes](const json::value& player) {
                    const FightPlayerVO robot(player.as_object());
                    if (robot.listUserPets.empty())
                        return;
                    robot.listUserPets.front()->isRobot = true;
                    robot.listUserPets.front()->fightRobot = robot.fightRobot;
                    if (robot.listUserPets.front()->UserName().empty())
                        robot.listUserPets.front()->setUserName(robot.name);
                    heroes.push_back(robot.listUserPets.front());
                };
                if (const json::value* players = reply.if_contains("player")) {
                    if (players->is_array())
                        std::ranges::for_each(players->get_array(), take);
                    else
                        take(*players);
                }
                if (std::ssize(heroes) < panel.vo->num - 1)
                    return panel.End(/*tooLate=*/false); // The server sent too few robots for a team.
                panel.Gather(std::move(heroes));
            },
            [number = asked_](TBRobotPlayer& panel) {
                if (panel.asked_ == number)
                    panel.End(/*tooLate=*/false);
            });
}

/// Shows the team in random order, and starts the time in which everybody has to be ready.
void TBRobotPlayer::Gather(PetPort::Heroes heroes)
{
    constexpr int32_t never = 10'000;
    heroes.resize(size_t(vo->num - 1));
    heroes.push_back(mainRole);
    for (Ptr<User_pet>& hero : heroes)
        std::swap(hero, heroes[world.random.Below(heroes.size())]);
    for (size_t i = 0; i < heroes.size(); ++i) {
        const bool isMy = heroes[i] == mainRole;
        cells[i]->setData(isMy ? never : world.random.Between(1, timeRobotReady - 1), heroes[i], isMy);
    }
    timeCurReady = timeTotalReady;
    btnCancel->Shown(false);
    waitPanel->Shown(false);
    matePanel->Shown(true);
    setTime();
}

void TBRobotPlayer::onClickReady()
{
    btnEnter->touch = Touchable::Off;
    btnEnter->grey = true;
    for (const Ref<TBRobotPlayerCell>& cell : cells)
        if (cell->isMy)
            cell->setMyReady();
}

void TBRobotPlayer::onClickCancel()
{
    if (timeCurReady < 1 && !isBeginning_)
        End(/*tooLate=*/false);
}

/// Closes the panel without a battle. `tooLate`: the player wasn't ready in time.
void TBRobotPlayer::End(bool tooLate)
{
    CancelLater();
    timeCurWait = timeCurReady = 0;
    ++asked_;
    rooms.Disconnect(Leaving::ForGood);
    cancelled(tooLate);
}

// ---- The room and its battle ----

/// Describes the player to the other members of the room.
void TBRobotPlayer::SetRoomnetPlayerInfo()
{
    const User& me = *DataPort::user->data;
    RoomPlayer::SetOwn(rooms, me.name,
        RoomPlayer::Join({ { { Const::NETPLAYERCAMP, 0 }, { Const::NETPLAYERPOSITION, 1 } }, RoomPlayer::Hero(*mainRole),
            RoomPlayer::Card(*mainRole), RoomPlayer::Flags(/*isReady=*/false), RoomPlayer::Person(me.uid, me.name) }));
}

/// Creates the room for the battle, which exists only on this client.
void TBRobotPlayer::CreateRoom()
{
    const std::vector<int32_t> numbers;
    isBeginning_ = true;
    room::Plan plan;
    plan.options = { .places = uint8_t(listPet.size()),
        .keepsAway = M::Network::absenceLimit,
        .listed = { Const::NETROOMTYPE, Const::NETROOMPLAYERINFO, Const::NETROOMMASTERUID, Const::NETROOMBATTLESCENE } };
    // NetRoomCampScore: how many more deaths each side can have before it loses
    plan.keys = { { Const::NETROOMWAYTYPE, Const::NETROOMWAYTYPE_PVE }, { Const::NETROOMINGAMEVIEWID, numbers },
        { Const::NETROOMPLAYERS, "" }, { Const::NETROOMSCENEDATA, "Chapter_" + vo->scene }, { Const::NETROOMBATTLESCENE, vo->scene },
        { Const::NETROOMTYPE, vo->scene }, { Const::NETROOMPLAYERINFO, std::vector<std::string>() }, { Const::NetRoomCampScore1, 100 },
        { Const::NetRoomCampScore2, 100 }, { Const::NETROOMGAMESTATE, 0 }, { Const::NETROOMWINNER, numbers },
        { Const::NETROOMLOSSER, numbers }, { Const::NETROOMMASTERUID, 0 } };
    DropOthers();
    rooms.Create(fmt::format("{}{}_{}", vo->scene, DataPort::user->data->name, rooms.Stamp()), plan);
}

/// Gives each member of the team a random place.
void TBRobotPlayer::OnRoomJoined()
{
    GameInfo::netUserPet.clear();
    std::vector<int32_t> places;
    for (int32_t place = 1; place <= std::ssize(listPet); ++place)
        places.push_back(place);
    auto number = int32_t(rooms.Members().size());
    for (const Ptr<User_pet>& hero : listPet) {
        const auto drawn = places.begin() + std::ptrdiff_t(world.random.Below(places.size()));
        const int32_t place = *drawn;
        places.erase(drawn);
        if (hero == mainRole) {
            GameInfo::SetNetUserPet(rooms.Me()->number, /*index=*/0, hero);
            M_Utility::SetNetPlayerProperties({ { Const::NETPLAYERPOSITION, place } });
            continue;
        }
        ++number;
        rooms.AddLocal(RoomPlayer::Robot(number, hero->uid, hero->UserName(),
            RoomPlayer::Join({ { { Const::NETPLAYERCAMP, 0 }, { Const::NETPLAYERPOSITION, place } }, RoomPlayer::Hero(*hero),
                RoomPlayer::Card(*hero) })));
        GameInfo::SetNetUserPet(number, /*index=*/0, hero);
    }
    Start(Begin());
}

/// Loads the battle. If that fails, tells the player and closes the panel.
Routine TBRobotPlayer::Begin()
{
    const auto boss = TeamBosses::OfArea(vo->id);
    const auto begun = New<bool>(false);
    if (boss) {
        constexpr float longest = 30;
        TipPort::ViewBlock(*this);
        // sets this player's flag, and waits until everybody in the room has set theirs
        co_await M_Utility::WaitWhileRoomnetPlayer(Const::NETPLAYERGETNETALLINFO, /*ready=*/true, /*notReady=*/false, longest);
        co_await RoomBattle::Load(boss, {}, begun);
    }
    if (*begun)
        co_return;
    if (boss)
        TipPort::ViewUnblock(*this); // A message has told the player the reason already.
    else
        TellFailure();
    End(/*tooLate=*/false);
}
