#include "features/activities/model/puzzleport.h"

#include "data/activities/records.h"
#include "data/base/loads.h"

static const bool registered = DataPort::puzzle.Register() && Loads("user_puzzle", DataPort::puzzle, &PuzzlePort::Load);

void PuzzlePort::Load(const json::value& value)
{
    if (!value.is_object())
        return;
    Refresh(userPuzzle, value);
    onValueChanged();
}

bool PuzzlePort::IsRedTip() const
{
    if (!userPuzzle)
        return false;
    const auto has = [this](std::string_view state) { return std::ranges::find(userPuzzle->status, state) != userPuzzle->status.end(); };
    return has("1") || (!has("0") && userPuzzle->isGet == 0);
}

Ptr<Base_puzzle> PuzzlePort::GetBaseBuyIndex(int32_t index) const
{
    return ListBase.First([index](const Base_puzzle& piece) { return piece.sort == index + 1; });
}
