#include "features/pvp/screens/seasons/laddermatching.h"

#include "battle/flow/gameinfo.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "data/base/dataport.h"
#include "data/heroes/records.h"
#include "data/pvp/ladderport.h"
#include "data/rooms/roomplayer.h"

DESCRIBE(LadderMatching, effLoading, matchingUI)

using M::Battle::GameInfo;
using Const = ConstUtility;

bool LadderMatching::IsAlwaysOffline() const { return GlobalData::I()->netGamePVP1v1_3P_OfflineMode; }

/// Stores the heroes who will fight in `team`: the line-up for the ladder, or else the main hero.
void LadderMatching::TakeTeam()
{
    team = DataPort::ladder->GetLoadderFormation();
    if (team.empty())
        team = { DataPort::pet->GetRoleMain() };
}

/// Returns the keys with which a room is created. "C1" is the size of the teams, by which others find the room.
room::Keys LadderMatching::RoomKeys() const
{
    const std::vector<int32_t> numbers;
    return { { Const::NETROOMINGAMEVIEWID, numbers }, { Const::NETROOMOTHERPLAYERS, std::vector<std::string>() },
        { Const::NETROOMSCENEDATA, "" }, { Const::NETROOMBATTLESCENE, "" }, { Const::NETROOMWAYTYPE, Const::NETROOMWAYTYPE_1V1_3P },
        { Const::NETROOMTYPE, type }, { Const::NETROOMGAMESTATE, 0 }, { Const::NETROOMWINNER, numbers }, { "C1", type },
        { Const::NETROOMLOSSER, numbers } };
}

/// Returns the keys that describe a player's heroes to the other members of the room. A robot never reports that it has seen the end of
/// a round, so its flag for that is set from the beginning.
room::Keys LadderMatching::TeamKeys(const PetPort::Heroes& heroes) const
{
    return RoomPlayer::Join({ RoomPlayer::Heroes(heroes), { { Const::NETPLAYERISPLAYERENDMOVE, heroes.front()->isRobot } } });
}

/// Returns the keys that only a room on this client needs, which has no battle server.
room::Keys LadderMatching::OfflineKeys() const
{
    constexpr int32_t rounds = 3;
    return { { Const::NETROOMBATTLESCENE, "PVP_1V1_PaiWei" }, { Const::NetRoomCampScore1, rounds }, { Const::NetRoomCampScore2, rounds } };
}

/// Stores the player's own heroes for the battle, by the player's number in the room.
Routine LadderMatching::TakeOwnHeroes(Ptr<Fetched>)
{
    for (size_t i = 0; i < team.size(); ++i)
        GameInfo::SetNetUserPet(rooms.Me()->number, int32_t(i), team[i]);
    co_return;
}

/// Returns the name of the request for a robot, and adds its parameters.
std::string LadderMatching::RobotRequest(json::object& parameters) const
{
    parameters["random"] = "1";
    return "LadderHigh.GetRobotPet";
}
