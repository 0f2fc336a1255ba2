#include "features/pvp/screens/seasons/matching.h"

#include "battle/flow/gameinfo.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "data/base/dataport.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/rooms/roomplayer.h"
#include "data/texts/language.h"
#include "features/pvp/screens/seasons/proficiencycell.h"
#include "game/singleton.h"
#include "ui/common/heroes/heromodel.h"

DESCRIBE(Matching, txtBtn, txtTime, effLoading, matchingUI, normalL, moduleL, moduleR, txtsInfoL, txtsInfoR, normalR, profic, ChooseType,
    LeaveView)

using M::Language;
using M::Battle::GameInfo;
using Const = ConstUtility;

namespace {

std::string NameAndPower(const std::string& name, int32_t power)
{
    return fmt::format("{}\n{}{}", Escaped(name), Language::DebugGet(101), power); // "Power "
}

}

bool Matching::IsAlwaysOffline() const { return GlobalData::I()->netGamePVP1v1_OfflineMode; }

/// Stores the hero who will fight in `team`: the one of the line-up for ranked matches, or else the main hero.
void Matching::TakeTeam()
{
    team = DataPort::pet->GetUserPetsInPosition(FormationType::RANKING);
    if (team.empty())
        team = { DataPort::pet->GetRoleMain() };
}

// ---- The keys of the room ----

/// Returns the keys with which a room is created. "C1" is the size of the teams, by which others find the room.
room::Keys Matching::RoomKeys() const
{
    const std::vector<int32_t> numbers;
    return { { Const::NETROOMINGAMEVIEWID, numbers }, { Const::NETROOMOTHERPLAYERS, std::vector<std::string>() },
        { Const::NETROOMSCENEDATA, "" }, { Const::NETROOMBATTLESCENE, "" }, { Const::NETROOMTYPE, type }, { Const::NETROOMGAMESTATE, 0 },
        { Const::NETROOMWINNER, numbers }, { "C1", type }, { Const::NETROOMLOSSER, numbers } };
}

room::Keys Matching::TeamKeys(const PetPort::Heroes& heroes) const { return RoomPlayer::Hero(*heroes.front()); }

/// Returns the keys that only a room on this client needs, which has no battle server.
room::Keys Matching::OfflineKeys() const
{
    // NetRoomCampScore: how many more deaths each side can have before it loses
    return { { Const::NETROOMWAYTYPE, Const::NETROOMWAYTYPE_1V1 }, { Const::NETROOMBATTLESCENE, "PVP_1V1_PaiWei" },
        { Const::NetRoomCampScore1, 1 }, { Const::NetRoomCampScore2, 1 } };
}

/// Stores the player's own hero for the battle, by the player's number in the room.
Routine Matching::TakeOwnHeroes(Ptr<Fetched> result)
{
    if (rooms.IsOffline())
        co_await FetchHeroes(result, { rooms.Me() }, /*type=*/0);
    else
        GameInfo::SetNetUserPet(rooms.Me()->number, /*index=*/0, team.front());
}

/// Returns the name of the request for a robot.
std::string Matching::RobotRequest(json::object&) const { return "Matching.GetRobotPet"; }

// ---- The panel ----

/// Removes the heroes and captions from all places.
void Matching::ClearSlots()
{
    effLoading->Shown(false);
    for (const auto* captions : { &txtsInfoL, &txtsInfoR })
        for (const Ref<Label>& caption : *captions)
            caption->text = "";
    for (const auto* models : { &moduleL, &moduleR })
        for (const Ref<HeroModel>& model : *models)
            model->Data(nullptr);
}

/// Chooses the size of the teams, such as "2v2", and shows the panel as it is before a search.
void Matching::ChooseType(const std::string& mode)
{
    MatchingFlow::ChooseType(mode);
    isWait = isSearching_ = false;
    txtBtn->text = Language::DebugGet(15504); // "Find a match"
    txtTime->text = "";
    matchingUI->Shown(true);
    ShowPlaces();
}

/// Shows the player in the first place, and leaves the other places empty.
void Matching::ShowPlaces()
{
    ClearSlots();
    const User& me = *DataPort::user->data;
    Stand(/*isLeft=*/true, /*slot=*/0, team.front(), NameAndPower(me.name, team.front()->FightPower()));
    profic->setData(team.front(), DataPort::user->GetExpProficiency(-1), me.name); // -1: the player's own progress
    const bool isAlone = type == 1;
    if (type < 3)
        normalL->Shown(!isAlone);
    normalR[0]->Shown(type == 2);
    normalR[1]->Shown(true);
    moduleL[1]->Shown(false);
    for (const Ref<HeroModel>& model : moduleR)
        model->Shown(false);
}

/// Shows that a search has begun or ended.
void Matching::ShowSearch(bool isSearching)
{
    isWait = false;
    isSearching_ = isSearching;
    txtBtn->text = isSearching ? Language::DebugGet("pvp/stop") : Language::DebugGet(15504); // "Find a match"
    if (!isSearching) {
        txtTime->text = "";
        return ClearSlots();
    }
    ShowPlaces(); // Another player may have left before the battle began.
    effLoading->Shown(true);
}

/// Shows that a match has been found and will begin.
void Matching::ShowWaiting()
{
    isWait = true;
    UpdateTime();
}

/// Counts the seconds of the search. A timer would run in game time, which is slower than the clock on a slow device.
void Matching::OnFrame()
{
    if (isSearching_)
        UpdateTime();
}

void Matching::UpdateTime()
{
    // "Looking for an opponent: {0} s"
    txtTime->text = isWait ? Language::DebugGet(15519) // "Found! The match begins in a moment."
                           : Language::DebugGet(15518, { std::max(0, Singleton::Instance()->curServerTime() - currTime) });
}

/// Shows a hero and a caption in one of the places.
void Matching::Stand(bool isLeft, size_t slot, const Ptr<User_pet>& hero, const std::string& caption)
{
    const Ref<HeroModel>& model = (isLeft ? moduleL : moduleR)[slot];
    const Ref<Widget> nobody = !isLeft ? normalR[slot] : slot == 1 ? normalL : nullptr;
    if (nobody)
        nobody->Shown(false);
    model->Shown(true);
    model->Data(hero);
    (isLeft ? txtsInfoL : txtsInfoR)[slot]->text = caption;
}

/// Shows another player's hero in a free place: a team mate on the left, an opponent on the right.
void Matching::loadModule(const Ptr<User_pet>& hero, const Ptr<room::Player>& player)
{
    if (player->isMe || type == 3) // the panel has no places for teams of three
        return;
    const std::string caption
        = NameAndPower(M_Utility::GetNetPlayerProperties(player, Const::NETPLAYERNAME, std::string()), hero->FightPower());
    const auto camp = [](const Ptr<room::Player>& each) { return M_Utility::GetNetPlayerProperties(each, Const::NETPLAYERCAMP, 0); };
    if (type == 2 && camp(player) == camp(rooms.Me()))
        Stand(/*isLeft=*/true, /*slot=*/1, hero, caption);
    else if (type == 2 && !moduleR[0]->Data())
        Stand(/*isLeft=*/false, /*slot=*/0, hero, caption);
    else if (type == 1 || !moduleR[1]->Data())
        Stand(/*isLeft=*/false, /*slot=*/1, hero, caption);
}
