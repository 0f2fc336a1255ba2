#pragma once

#include "features/heroes/model/petport.h"
#include "platform/room/rooms.h"

/// What somebody brings into a room, as the keys of a room's player. Each screen sets them anew when it reaches the room
/// service, since others may have left theirs.
///
/// A battle needs these. The rest is shown on the screens where a team gathers.
///
/// | key | what it holds |
/// |---|---|
/// | np1, np2 | the user id, and the player's name |
/// | np3, np6, np7, np20 | of each hero: its name, its model, its costume, the id of its row |
/// | np5, np19 | the camp, 0 or 1, and the place in it, from 1. Under a battle server, that one sets both |
/// | np17, np18, np22, np23, np28 | flags at which all players wait for each other |
namespace RoomPlayer {

room::Keys Join(std::initializer_list<room::Keys> keys);

room::Keys Person(int32_t uid, const std::string& name);
/// The one hero who fights: number, growth, models and names.
room::Keys Hero(const User_pet& hero);
/// The same of a team; what is a number for one hero is a list here.
room::Keys Heroes(const PetPort::Heroes& heroes);
/// How the others' screens show the hero: face, level and power.
room::Keys Card(const User_pet& hero);
/// The flags by which all members of a room wait for each other. Robots are always ready.
room::Keys Flags(bool isReady);

/// Replaces the keys of this client's player, who is known to the others by that name.
void SetOwn(Rooms& rooms, const std::string& name, const room::Keys& keys);
/// Somebody whom only this client knows, for rooms of its own.
Ptr<room::Player> Robot(int32_t number, int32_t uid, const std::string& name, const room::Keys& keys);

/// A member's name on the page where a team gathers. A place is kept for whoever has lost the connection, so the others see that one, too.
std::string Shown(const room::Player& member);
/// What a member has written, as a part of a line that others read. A longer one than that could keep the room off the lists.
std::string Part(const std::string& written, size_t most);
/// Names stand in lists and links whose parts are separated by commas and upright lines.
std::string WithoutCommas(const std::string& text);

}
