#pragma once

#include "data/base/cachedtable.h"
#include "data/ports/port.h"
#include "data/tables/activities.h"

struct User_puzzle;

/// The picture whose pieces are won one by one.
class PuzzlePort : public Port {
public:
    void Load(const json::value& value);

    /// A piece can be claimed, or the hero of the whole picture.
    bool IsRedTip() const;
    /// Returns the row of a piece, counted from 0, or null.
    Ptr<Base_puzzle> GetBaseBuyIndex(int32_t index) const;

    Signal<> onValueChanged;
    Ptr<User_puzzle> userPuzzle;

private:
    CachedTable<Base_puzzle> ListBase { "base_puzzle", "sort" };
};
