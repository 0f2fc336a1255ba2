#pragma once

#include "servers/game.h"

namespace guilds {

/// Returns the data with which members see each other's figures: "user_pet", the main role, and "user_dress", its costumes.
json::object FigureOf(server::Player& member);

}
