#include "features/activities/model/puzzleport.h"

#include "data/ports/loads.h"
#include "data/records/activity.h"

static const bool known = DataPort::puzzle.Register() && Loads("user_puzzle", DataPort::puzzle, &PuzzlePort::Load);

void PuzzlePort::Load(const json::value& value)
{
    Refresh(userPuzzle, value);
    onValueChanged();
}
