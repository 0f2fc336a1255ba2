#include "features/pvp/screens/seasons/laddermatching.h"

#include "battle/flow/gameinfo.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "data/ports/dataport.h"
#include "data/ports/ladder.h"
#include "data/records/pet.h"
#include "features/rooms/model/roomplayer.h"

DESCRIBE(LadderMatching, effLoading, matchingUI)

using M::Battle::GameInfo;
using Const = ConstUtility;

bool LadderMatching::IsAlwaysOffline() const { return GlobalData::I()->netGamePVP1v1_3P_OfflineMode; }

void LadderMatching::TakeTeam()
{
    team = DataPort::ladder->GetLoadderFormation();
    if (team.empty())
        team = { DataPort::pet->GetRoleMain() };
    team.resize(std::min(team.size(), TeamSize()));
}

room::Keys LadderMatching::RoomKeys() const
{
    const std::vector<int32_t> numbers;
    return { { Const::NETROOMINGAMEVIEWID, numbers }, { Const::NETROOMOTHERPLAYERS, std::vector<std::string>() },
        { Const::NETROOMSCENEDATA, "" }, { Const::NETROOMBATTLESCENE, "" }, { Const::NETROOMWAYTYPE, Const::NETROOMWAYTYPE_1V1_3P },
        { Const::NETROOMTYPE, type }, { Const::NETROOMGAMESTATE, 0 }, { Const::NETROOMWINNER, numbers }, { "C1", type },
        { Const::NETROOMLOSSER, numbers } };
}

room::Keys LadderMatching::TeamKeys(const PetPort::Heroes& heroes) const
{
    return RoomPlayer::Join({ RoomPlayer::Heroes(heroes), { { Const::NETPLAYERISPLAYERENDMOVE, heroes.front()->isRobot } } });
}

room::Keys LadderMatching::OfflineKeys() const
{
    constexpr int32_t rounds = 3;
    return { { Const::NETROOMBATTLESCENE, "PVP_1V1_PaiWei" }, { Const::NetRoomCampScore1, rounds }, { Const::NetRoomCampScore2, rounds } };
}

Routine LadderMatching::TakeOwnHeroes(Ptr<Fetched>)
{
    for (size_t i = 0; i < team.size(); ++i)
        GameInfo::SetNetUserPet(rooms.Me()->number, int32_t(i), team[i]);
    co_return;
}

std::string LadderMatching::RobotRequest(json::object& parameters) const
{
    parameters["random"] = "1";
    return "LadderHigh.GetRobotPet";
}
