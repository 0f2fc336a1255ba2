#pragma once

/// The forced tutorial of a new player. Screens hold back offers and pop-ups while it runs.
namespace TeachStepManage {

bool IsTeach();
/// The player comes back from a fight; the tutorial takes note of it, and resets this.
inline bool isFightOue = false;

}
