#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/pvp/rows.h"

struct User_ladder_high;
struct User_ladder_high_rank;

/// The player's record in the high ladder, which runs in seasons.
class LadderCompetitionPort : public Port {
public:
    LadderCompetitionPort();

    /// Loads a whole reply of the server, and then requests the rankings.
    void Load(const json::object& reply);
    void LoadUserLadderHigh(const json::value& value);
    void LoadBaseLadderHighAdd(const json::object& row);

    /// Returns whether the prize of the day, or that of the season, can be collected.
    bool GetDayAward() const;
    bool GetSeasonReward() const;

    /// Returns the table row for the player's ladder level, or null.
    const Ptr<Base_ladder_high>& BaseLadderHigh() const { return My_Base_ladder_high; }
    const Ptr<Base_ladder_high_add>& BaseLadderHighAdd() const { return blha; }
    const Ptr<User_ladder_high>& UserLadderHigh() const { return queue; }
    const Ptr<User_ladder_high_rank>& MyUserLadderHighRank() const { return myUserLadderHighRank; }
    const Ptr<User_ladder_high_rank>& MyOldUserLadderHighRank() const { return myOldUserLadderHighRank; }
    const std::vector<Ptr<User_ladder_high_rank>>& UserLadderHighRankArray() const { return userLadderHighRankArray; }
    const std::vector<Ptr<User_ladder_high_rank>>& OldUserLadderHighRankArray() const { return oldUserLadderHighRankArray; }
    const std::vector<Ptr<Base_ladder_high>>& listActive() { return blhArray.All(); }

    Signal<Ptr<User_ladder_high>> onValueChanged, OnUserLadderHighChanged;
    Signal<Ptr<Base_ladder_high_add>> OnBaseLadderHighAddChanged;
    Signal<> OnRankingsChanged;

private:
    void LoadRankings(const json::object& reply);

    Ptr<User_ladder_high> queue;
    CachedTable<Base_ladder_high> blhArray { "base_ladder_high" };
    Ptr<Base_ladder_high> My_Base_ladder_high;
    Ptr<Base_ladder_high_add> blha;
    Ptr<User_ladder_high_rank> myUserLadderHighRank, myOldUserLadderHighRank;
    std::vector<Ptr<User_ladder_high_rank>> userLadderHighRankArray, oldUserLadderHighRankArray;
};
