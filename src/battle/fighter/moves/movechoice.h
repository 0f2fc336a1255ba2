#pragma once

#include "battle/fighter/moves/moveinfo.h"

/// Which move some buttons mean. These rules know neither fighter nor battle.
namespace M::MoveChoice {

enum class Input : int32_t { Down, Held, Up };

/// The order in which moves are tried: long sequences first, then what asks for more, and of equals the last one written.
void Sort(std::vector<Ptr<MoveInfo>>& moves);

/// Whether it starts when its button goes down, is held or comes up.
bool Takes(const MoveInfo& move, Input input);
/// Whether these are the buttons that start it, in whatever order.
bool FitsButtons(const MoveInfo& move, std::vector<Enums::ButtonPress> buttons);
/// Whether the history, without the present press, ends in the sequence that the move begins with.
bool FitsSequence(const MoveInfo& move, const std::vector<ButtonSequenceRecord>& history, Input input);
/// The same for a move without a sequence: its button was held long enough, and not too long.
bool FitsHold(const MoveInfo& move, const std::vector<ButtonSequenceRecord>& history, Input input);

}
