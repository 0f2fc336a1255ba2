#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"

struct User_puzzle;

/// The puzzle whose pieces are won one by one.
class PuzzlePort : public Port {
public:
    void Load(const json::value& value);

    Signal<> onValueChanged;
    Ptr<User_puzzle> userPuzzle;
};
