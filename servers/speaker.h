#pragma once

#include <string>

namespace server {

class Player;

/// Who speaks, as lines of the world's and the guild's chats say it: name, level, time, uid, head icon, VIP level and the name again.
std::string Speaker(Player& player);

}
