#pragma once

/// The state of a new player's forced tutorial. Screens show no offers and pop-ups while it runs.
namespace TeachStepManage {

bool IsTeach();
/// Returns whether the tutorial has reached the stage after the lessons, in which the player may choose another name.
bool isTeachChangName();
/// Returns whether the player may use other parts of a screen than the tutorial shows. That is so from the tutorial's last stage on.
/// `isRole` has no effect.
bool TeachCanClick(bool isRole);
/// Lowers the music while the tutorial runs. Called whenever the missions are loaded, since the tutorial begins and ends with them.
void SetBgmVolume();
/// Whether the player has returned to the town from a battle since the client was started.
inline bool isFightOue = false;

}
