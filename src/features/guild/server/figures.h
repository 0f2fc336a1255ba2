#pragma once

#include "servers/game.h"

namespace guilds {

/// How members appear on each other's screens: "user_pet", their main role, with the costumes in "user_dress".
json::object FigureOf(server::Player& member);

}
