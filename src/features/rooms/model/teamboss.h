#pragma once

#include "platform/data.h"

#include <functional>
#include <string>

struct Base_teamboss;

/// One difficulty of the boss on show, as the team boss's screens choose it.
struct TeamBossSelectCellVO {
    explicit TeamBossSelectCellVO(Ptr<Base_teamboss> row)
        : vo(std::move(row))
    {
    }

    bool isSelect = false;
    Ptr<Base_teamboss> vo;
};

/// What all screens of the team boss ask.
namespace TeamBosses {

/// The row of the boss on show with that difficulty; without a show any boss's. Null if there is none.
Ptr<Base_teamboss> OfType(int32_t type);
/// The boss of an area in which robots fight beside the player. Those are never on show, and their type is the number of the area.
Ptr<Base_teamboss> OfArea(int32_t area);
/// "Fights left: 2/3" against that boss, if a day has so many.
std::string FightsLeft(const Base_teamboss& boss, int32_t ofDay);
/// Returns whether all attempts of the day against that boss are used up.
bool IsUsedUp(const Base_teamboss& boss);
/// Returns whether the player's level is high enough for that boss. If not, tells the player.
bool IsOpen(const Base_teamboss& boss);
/// Whether there are attempts left against that boss. If not, the player is offered one more, or hears why there is none. `bought` is
/// called when the player has taken the offer.
bool HasAttempt(const Base_teamboss& boss, std::function<void()> bought = {});
/// "Easy", "Normal" or "Hard"; empty for other types.
std::string DifficultyName(int32_t type);

}
