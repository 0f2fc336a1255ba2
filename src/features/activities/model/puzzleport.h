#pragma once

#include "data/activities/rows.h"
#include "data/base/cachedtable.h"
#include "data/base/port.h"

struct User_puzzle;

/// The puzzle activity: a picture of a hero, whose pieces the player earns one by one.
class PuzzlePort : public Port {
public:
    void Load(const json::value& value);

    /// Returns whether a prize can be claimed: for a piece, or the hero for the complete picture.
    bool IsRedTip() const;
    /// Returns the row of a piece, counted from 0, or null.
    Ptr<Base_puzzle> GetBaseBuyIndex(int32_t index) const;

    Signal<> onValueChanged;
    Ptr<User_puzzle> userPuzzle;

private:
    CachedTable<Base_puzzle> ListBase { "base_puzzle", "sort" };
};
