#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct User_matching;

/// The player's results in the current season of ranked matches.
class RankingCompetitionPort : public Port {
public:
    void Load(const json::value& value);

    Signal<> onValueChanged;
    Ptr<User_matching> userMatching;
    int32_t mode = 0; // the size of teams that the player has chosen last: 0 is 1v1, 1 is 2v2, 2 is 3v3
};
