#include "battle/fighter/moves/movechoice.h"

#include <algorithm>
#include <optional>
#include <span>
#include <tuple>

namespace M::MoveChoice {

using Enums::ButtonPress;
using History = std::vector<ButtonSequenceRecord>;

void Sort(std::vector<Ptr<MoveInfo>>& moves)
{
    const auto demands = [](const Ptr<MoveInfo>& move) {
        return std::tuple(move->buttonSequence.size(), move->previousMoves.size(), move->opponentConditions.possibleMoveStates.size(),
            move->opponentConditions.basicMoveLimitation.size(), move->selfConditions.basicMoveLimitation.size(),
            move->buttonExecution.size());
    };
    std::ranges::reverse(moves);
    std::ranges::stable_sort(moves, std::greater(), demands);
}

bool Takes(const MoveInfo& move, Input input)
{
    return input == Input::Down ? move.onButtonDownExecution : input == Input::Held ? move.onButtonExecution : move.onButtonUpExecution;
}

bool FitsButtons(const MoveInfo& move, std::vector<ButtonPress> buttons)
{
    std::vector<ButtonPress> wanted = move.buttonExecution;
    std::ranges::sort(wanted);
    std::ranges::sort(buttons);
    return wanted == buttons;
}

namespace {

bool DependsOnTime(const MoveInfo& move) { return move.chargeMove || move.buttonValidTiming > 0; }
bool IsTooLong(const MoveInfo& move, float held) { return move.buttonValidTiming > 0 && held >= move.buttonValidTiming; }

ButtonPress FirstButton(const MoveInfo& move)
{
    return move.buttonExecution.empty() ? ButtonPress::None : std::ranges::min(move.buttonExecution);
}

/// Returns for how many seconds the button had been held at its last entry in the history.
std::optional<float> LastHeld(const History& history, ButtonPress button)
{
    const auto newest
        = std::find_if(history.rbegin(), history.rend(), [&](const ButtonSequenceRecord& record) { return record.buttonPress == button; });
    return newest == history.rend() ? std::nullopt : std::optional(newest->chargeTime);
}

/// Whether a sequence was charged long enough, and not too long. Either its first button counts or, for moves that start on release, the
/// button that starts the move.
bool IsChargedSequence(const MoveInfo& move, const History& history, Input input)
{
    const float first = LastHeld(history, move.buttonSequence[0]).value_or(0);
    const float starting = input == Input::Down ? 0 : LastHeld(history, FirstButton(move)).value_or(0);
    return !IsTooLong(move, std::max(first, starting)) && (!move.chargeMove || std::max(first, starting) >= move.chargeTiming);
}

/// Whether `window` contains the buttons of `sequence` in this order. There may be others between them, and one press may count for two
/// equal buttons in a row.
bool IsContained(std::span<const ButtonPress> sequence, std::span<const ButtonPress> window)
{
    auto from = window.begin();
    for (const ButtonPress button : sequence) {
        from = std::find(from, window.end(), button);
        if (from == window.end())
            return false;
    }
    return true;
}

}

/// Whether the last presses end with the move's sequence. With `allowInputLeniency`, there may be others between them.
bool FitsSequence(const MoveInfo& move, const History& history, Input input)
{
    if (move.buttonSequence.empty() || (DependsOnTime(move) && !IsChargedSequence(move, history, input)))
        return false;
    std::vector<ButtonPress> pressed;
    for (const ButtonSequenceRecord& record : history) {
        if (record.chargeTime == 0 || (move.allowNegativeEdge && record.buttonPress == move.buttonSequence[0]))
            pressed.push_back(record.buttonPress);
    }
    if (pressed.size() < move.buttonSequence.size())
        return false;
    const size_t start = pressed.size() - move.buttonSequence.size();
    if (!move.allowInputLeniency)
        return std::equal(pressed.begin() + ptrdiff_t(start), pressed.end(), move.buttonSequence.begin());
    return IsContained(move.buttonSequence, std::span(pressed).subspan(start - std::min(start, size_t(std::max(0, move.leniencyBuffer)))));
}

/// Whether a move without a sequence fits the time for which its button was held.
bool FitsHold(const MoveInfo& move, const History& history, Input input)
{
    if (!move.buttonSequence.empty())
        return false;
    if (!DependsOnTime(move))
        return true;
    const std::optional<float> held = LastHeld(history, FirstButton(move));
    if (!held)
        return !move.chargeMove;
    return input == Input::Down || ((!move.chargeMove || *held >= move.chargeTiming) && !IsTooLong(move, *held));
}

}
