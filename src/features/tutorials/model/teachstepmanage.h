#pragma once

/// The forced tutorial of a new player. Screens hold back offers and pop-ups while it runs.
namespace TeachStepManage {

bool IsTeach();
/// The stage after the lessons in which the player may choose another name.
bool isTeachChangName();
/// Whether things beside the lesson may be touched: from its last stage on.
bool TeachCanClick(bool isRole);
/// Lowers the music while the tutorial runs. Called with each load of missions, by which it begins and ends.
void SetBgmVolume();
/// The player has come back to the town from a fight since the program began.
inline bool isFightOue = false;

}
