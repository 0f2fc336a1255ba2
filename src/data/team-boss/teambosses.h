#pragma once

#include "platform/data.h"

#include <cstdint>
#include <functional>
#include <string>

struct Base_teamboss;

/// One difficulty of the current boss, as a row of the team boss's screens.
struct TeamBossSelectCellVO {
    explicit TeamBossSelectCellVO(Ptr<Base_teamboss> row)
        : vo(std::move(row))
    {
    }

    bool isSelect = false;
    Ptr<Base_teamboss> vo;
};

/// Functions that several screens of the team boss use. Each boss can be fought for three days, then the next one follows.
namespace TeamBosses {

/// Returns the row of the current boss with that difficulty, or of any boss if the server hasn't named the current one. Null if there is
/// none.
Ptr<Base_teamboss> OfType(int32_t type);
/// Returns the boss of an area in which robots fight beside the player, or null. These bosses are always available, and their `type` is the
/// area's number.
Ptr<Base_teamboss> OfArea(int32_t area);
/// Returns a text such as "Fights left: 2/3" for that boss. `ofDay` is the number of fights that a day allows.
std::string FightsLeft(const Base_teamboss& boss, int32_t ofDay);
/// Returns whether the player has no attempts against that boss left today.
bool IsUsedUp(const Base_teamboss& boss);
/// Returns whether the player's level is high enough for that boss. If not, shows a message.
bool IsOpen(const Base_teamboss& boss);
/// Returns whether the player has an attempt left against that boss. If not, offers to sell one more, or shows why there is none. `bought`
/// is called after the player has bought it.
bool HasAttempt(const Base_teamboss& boss, std::function<void()> bought = {});
/// Returns "Easy", "Normal" or "Hard", or an empty text for other types.
std::string DifficultyName(int32_t type);

}
