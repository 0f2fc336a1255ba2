#pragma once

#include "data/heroes/port.h"
#include "platform/room/rooms.h"

/// Creates the keys with which a player describes itself to the other members of a room. Each screen sets them again when it has connected
/// to the room server, since another screen may have set different ones.
///
/// Battles need the following keys. All others are only shown on the screens where a team gathers.
///
/// | key | what it contains |
/// |---|---|
/// | np1, np2 | the user id, and the player's name |
/// | np3, np6, np7, np20 | for each hero: the name, the model, the costume, the id of its row |
/// | np5, np19 | the camp, 0 or 1, and the place in it, from 1. A battle server sets both itself |
/// | np17, np18, np22, np23, np28 | flags by which all players wait for each other |
namespace RoomPlayer {

/// Returns all these keys together. Of several values for one key, the last one counts.
room::Keys Join(std::initializer_list<room::Keys> keys);

room::Keys Person(int32_t uid, const std::string& name);
/// Describes the only hero that the player brings: number, growth, models and names.
room::Keys Hero(const User_pet& hero);
/// Describes several heroes with the same keys as Hero, each of which holds a list here.
room::Keys Heroes(const PetPort::Heroes& heroes);
/// Describes how the hero appears on the other members' screens: face, level and power.
room::Keys Card(const User_pet& hero);
/// Returns the flags by which all members of a room wait for each other. `isReady` is true for robots, for whom nobody has to wait.
room::Keys Flags(bool isReady);

/// Replaces all keys of this client's own player. `name` is shown to the other members.
void SetOwn(Rooms& rooms, const std::string& name, const room::Keys& keys);
/// Creates a robot as a member of a room that exists only on this client.
Ptr<room::Player> Robot(int32_t number, int32_t uid, const std::string& name, const room::Keys& keys);

/// Returns a member's name for the page where a team gathers. The name of a member who has lost the connection is marked, as the place is
/// kept.
std::string Shown(const room::Player& member);
/// Returns a text from a member's keys without commas and shortened to `most` bytes, as a part of the line that describes a room in the
/// public list. Too long a line would make the room server drop the room from the list.
std::string Part(const std::string& written, size_t most);
/// Returns the text with full-width commas and bars instead of "," and "|", which separate the parts of lists and links.
std::string WithoutCommas(const std::string& text);

}
