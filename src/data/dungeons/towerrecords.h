#pragma once

#include "data/base/record.h"

struct Base_copyActivityTower;

/// A floor of the tower that the player has reached.
struct User_copyActTower : Record<User_copyActTower> {
    Ptr<Base_copyActivityTower> baseData() const;

    int32_t id = 0, uid = 0, towerid = 0, layer = 0;
    bool isPass = false;
    std::string fightPro;
};

/// A player's progress in the tower: that of this player, or a row of the ranking.
struct User_tower : Record<User_tower> {
    int32_t id = 0, uid = 0;
    std::string name;
    int32_t lv = 0, fight = 0, rank = 0, part = 0, layer = 0, max_layer = 0, num = 0, box = 0, isget = 0, passlayer = 0;
    bool ispass = false;
    int32_t oldpart = 0, passtime = 0, stay_part = 0, stay_layer = 0, stay_pass = 0;
    std::string fightpro; // the enemies of the next fight; empty if those of the table are used
};

/// A player who helped in a fight against the world boss.
struct User_worldboss : Record<User_worldboss> {
    void Update(const json::object& row);

    int32_t id = 0, uid = 0, fid = 0;
    std::string name;
    int32_t hurt = 0, datetime = 0, lv = 0, roleId = 0, fight = 0;
};

/// A friend whom the player can ask for help against the world boss, or who has asked the player.
struct User_worldboss_invite : Record<User_worldboss_invite> {
    void Update(const json::object& row);

    int32_t id = 0, uid = 0, fid = 0, accept = 0, datetime = 0;
    std::string name;
    int32_t lv = 0, roleId = 0, fight = 0, timeLogin = 0, status = 0; // `status` 0 means offline
};
