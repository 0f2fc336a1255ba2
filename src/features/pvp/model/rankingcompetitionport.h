#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"

struct User_matching;

/// The season of ranked matches.
class RankingCompetitionPort : public Port {
public:
    void Load(const json::value& value);

    Signal<> onValueChanged;
    Ptr<User_matching> userMatching;
};
