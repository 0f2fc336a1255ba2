#pragma once

#include "platform/data.h"
#include "features/heroes/model/petport.h"

/// Another player's or a robot's line-up, as the server sends it for a battle or a card.
struct FightPlayerVO {
    FightPlayerVO() = default;
    explicit FightPlayerVO(const json::object& player) { SetData(player); }

    /// Throws when the player has no "pets".
    void SetData(const json::object& player);
    void Clear();

    int32_t uid = 0;
    std::string name;
    int32_t fight = 0, fightRobot = 0, fightLv = 0;
    PetPort::Heroes listUserPets;
    std::string coe = "1,1,1,1,1"; // factors of a robot's heroes
};

/// Heroes that are not the player's. They never enter the hero port; whoever asked for them keeps them.
namespace OtherHeroes {

/// The heroes of a player's object with all that their attributes are made of: its "pets", and where they are there,
/// "equips", "dresses", "rides", "titles", "fightlv", "coe", "plv", "userFetter" and "mwulin".
PetPort::Heroes GetUserPetsFromJson(const json::object& player);

using Found = std::function<void(Ptr<User_pet> hero)>;
using Failed = std::function<void(const std::string& error)>;

/// One hero of another player. One of the two callbacks always runs. `type` 1 allows another player in place of one who
/// can't be found; 2 is for teams against a boss.
void GetFighertUserPets(int32_t fid, int32_t pid, Found OnComplete, Failed exception = {}, int32_t type = 0);
/// The same for fights in rooms.
void GetFighertUserPets2(int32_t fid, int32_t pid, Found OnComplete, Failed exception = {});

/// Asks the server for `num` robots, and passes its reply on.
void GetRobotsNum(int32_t num, std::function<void(const json::object& reply)> CallBack, Failed exception = {});
void GetRobotPlayer(std::function<void(Ptr<FightPlayerVO> robot)> OnComplete, Failed exception = {});

}
