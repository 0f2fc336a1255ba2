#pragma once

#include "testing/run.h"

#include <future>

namespace M::Battle {
class Player;
}

namespace tour {

/// Whether somebody who needs a quarter of a second to see a skill or a heavy blow would roll out of it now.
bool IsThreatened(const M::Battle::Player& hero);

/// How a fight ended.
struct Fought {
    bool isOver = false, isWon = false;
    float seconds = 0, life = 0; // that is left to the whole team, as a share
    float damage = 0; // that all enemies took
    int32_t power = 0, advised = 0;
    std::array<bool, 3> stars {};
};

/// The battle that was entered is fought to its end: the hero that the player steers fights by itself, and each that follows it. A good
/// player `rolls` out of heavy blows.
Fought FightByItself(Run& run, bool rolls = false);

/// Steps of a tour in one line, separated by "|".
void DoLine(Run& run, const std::string& line);

/// How these fights would end for a player with this data, one after the other. Each is a line of steps, such as "battle stage 101" or
/// "battle stage 101 | power 5000". They are fought in a process of their own, which begins at once, and change nothing here. One that
/// couldn't begin isn't over. Programs that call it begin with `RehearseFor`.
std::future<std::vector<Fought>> Rehearse(const json::object& player, const std::vector<std::string>& fights, int32_t seed = 1);
/// What that process does; returns false in any other.
bool RehearseFor(int count, char** words);

}
