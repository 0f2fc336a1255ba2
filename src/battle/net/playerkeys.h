#pragma once

#include "platform/room/value.h"

struct User_pet;

namespace M::Network {

/// The keys that a player brings into a room. `GameInfo::LoadNetBattleScene` starts a battle from these:
///
/// | key | what it holds |
/// |---|---|
/// | np1, np2 | the user id, and the player's name |
/// | np3, np6, np7, np20 | of each hero: its name, its model, its costume, the id of its row |
/// | np5, np19 | the camp, 0 or 1, and the place in it, from 1. Under a battle server, that one sets both |
/// | np17, np18, np22, np23, np24, np28, np29 | flags at which all players wait for each other. They begin as false; a robot's are true |
///
/// A key that a screen needs besides, such as the heroes' growth, is added by the screen.
struct PlayerKeys {
    room::Keys ToKeys() const;

    int32_t uid = 0;
    std::string name;
    std::vector<Ptr<User_pet>> heroes; // in the order of GameInfo::netUserPet
    int32_t camp = 0, station = 1;
    bool isRobot = false;
};

}
