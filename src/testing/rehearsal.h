#pragma once

#include "testing/run.h"

#include <future>

namespace M::Battle {
class Player;
}

namespace tour {

/// Returns whether a player who needs a quarter of a second to notice a skill or a heavy blow would roll out of it now.
bool IsThreatened(const M::Battle::Player& hero);

/// How a fight ended.
struct Fought {
    bool isOver = false, isWon = false;
    float seconds = 0, life = 0; // the duration, and the share of its life that the whole team has left
    float damage = 0; // the damage that all enemies took
    int32_t power = 0, advised = 0;
    std::array<bool, 3> stars {};
};

/// Plays the present battle to its end. The computer controls the player's hero, and each one that replaces it. With `rolls`, it avoids
/// heavy blows by rolling, as good players do.
Fought FightByItself(Run& run, bool rolls = false);

/// Runs the steps of a tour that are written in one line, separated by "|".
void DoLine(Run& run, const std::string& line);

/// Plays these fights for a player with this data, one after the other, and returns how they end. Each is a line of steps, such as "battle
/// stage 101" or "battle stage 101 | power 5000". They run in a separate process, which starts at once, and change nothing here. If a fight
/// can't begin, its `isOver` stays false. Programs that call this function must begin with `RehearseFor`.
std::future<std::vector<Fought>> Rehearse(const json::object& player, const std::vector<std::string>& fights, int32_t seed = 1);
/// The main function of that process. Returns false in any other process.
bool RehearseFor(int count, char** words);

}
