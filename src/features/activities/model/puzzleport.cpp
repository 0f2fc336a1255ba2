#include "features/activities/model/puzzleport.h"

#include "data/ports/loads.h"
#include "data/records/activity.h"

static const bool registered = DataPort::puzzle.Register() && Loads("user_puzzle", DataPort::puzzle, &PuzzlePort::Load);

void PuzzlePort::Load(const json::value& value)
{
    if (!value.is_object())
        return;
    Refresh(userPuzzle, value);
    onValueChanged();
}

/// Returns whether the puzzle has a prize to claim: for a piece ("1"), or the hero, once no piece is missing ("0").
bool PuzzlePort::IsRedTip() const
{
    if (!userPuzzle)
        return false;
    const auto has = [this](std::string_view state) { return std::ranges::find(userPuzzle->status, state) != userPuzzle->status.end(); };
    return has("1") || (!has("0") && userPuzzle->isGet == 0);
}

/// Returns the row of a piece, counted from 0, or null.
Ptr<Base_puzzle> PuzzlePort::GetBaseBuyIndex(int32_t index) const
{
    return ListBase.First([index](const Base_puzzle& piece) { return piece.sort == index + 1; });
}
