#pragma once

#include "data/heroes/port.h"
#include "platform/data.h"

/// Another player's or a robot's line-up, as the server sends it for a battle or a card.
struct FightPlayerVO {
    FightPlayerVO() = default;
    explicit FightPlayerVO(const json::object& player) { SetData(player); }

    /// Reads a player from a reply. Throws if the field "pets" is missing.
    void SetData(const json::object& player);
    void Clear();

    int32_t uid = 0;
    std::string name;
    int32_t fight = 0, fightRobot = 0, fightLv = 0;
    PetPort::Heroes listUserPets;
    std::string coe = "1,1,1,1,1"; // factors for the attributes of a robot's heroes
};

/// Requests for the heroes of other players and of robots. They aren't stored in the PetPort, so the caller must keep them.
namespace OtherHeroes {

/// Creates the heroes in a player's data, with all their attributes. The data must contain "pets"; "equips", "dresses", "rides", "titles",
/// "fightlv", "coe", "plv", "userFetter" and "mwulin" are used if present.
PetPort::Heroes GetUserPetsFromJson(const json::object& player);

using Found = std::function<void(Ptr<User_pet> hero)>;
using Failed = std::function<void(const std::string& error)>;

/// Requests a hero of another player. One of the two callbacks is always called. If `type` is 1, the server may send another player if this
/// one can't be found. If it is 2, the hero is for a team against a boss, in which heroes of players controlled by the computer are weaker.
void GetFighertUserPets(int32_t fid, int32_t pid, Found OnComplete, Failed exception = {}, int32_t type = 0);
/// Requests a hero of another player for a fight in a room. One of the two callbacks is always called.
void GetFighertUserPets2(int32_t fid, int32_t pid, Found OnComplete, Failed exception = {});

/// Requests `num` robots (players controlled by the computer) from the server. `CallBack` receives the reply.
void GetRobotsNum(int32_t num, std::function<void(const json::object& reply)> CallBack, Failed exception = {});
/// Requests one robot with its heroes.
void GetRobotPlayer(std::function<void(Ptr<FightPlayerVO> robot)> OnComplete, Failed exception = {});

}
