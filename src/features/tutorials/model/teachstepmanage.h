#pragma once

/// The forced tutorial of a new player. Screens hold back offers and pop-ups while it runs.
namespace TeachStepManage {

bool IsTeach();
/// Lowers the music while the tutorial runs. Called with each load of missions, by which it begins and ends.
void SetBgmVolume();
/// The player comes back from a fight; the tutorial takes note of it, and resets this.
inline bool isFightOue = false;

}
