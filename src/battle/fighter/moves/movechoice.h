#pragma once

#include "battle/fighter/moves/moveinfo.h"

/// Rules for which move a combination of buttons starts. They don't depend on the fighter or the battle.
namespace M::MoveChoice {

enum class Input : int32_t { Down, Held, Up };

/// Sorts moves in the order in which they are tried: those with the longest sequence of buttons first, then those with the most conditions.
/// Among equal ones, the last in the list comes first.
void Sort(std::vector<Ptr<MoveInfo>>& moves);

/// Whether the move can start when its button is pressed, held or released.
bool Takes(const MoveInfo& move, Input input);
/// Whether these buttons start the move, in any order.
bool FitsButtons(const MoveInfo& move, std::vector<Enums::ButtonPress> buttons);
/// Whether the last entries of the history are the sequence that the move requires. The present press isn't in the history yet.
bool FitsSequence(const MoveInfo& move, const std::vector<ButtonSequenceRecord>& history, Input input);
/// For moves without a sequence: whether the button was held for the required time.
bool FitsHold(const MoveInfo& move, const std::vector<ButtonSequenceRecord>& history, Input input);

}
