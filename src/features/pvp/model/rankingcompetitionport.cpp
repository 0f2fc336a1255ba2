#include "features/pvp/model/rankingcompetitionport.h"

#include "data/ports/loads.h"
#include "data/records/ladder.h"

static const bool registered = DataPort::rankingCompetitionPort.Register()
    && Loads("Match", DataPort::rankingCompetitionPort, &RankingCompetitionPort::Load)
    && OnBroadcast("Match", [](const json::object& push) { LoadReplyKeys(push); }); // a season has ended

void RankingCompetitionPort::Load(const json::value& value)
{
    Refresh(userMatching, value);
    onValueChanged();
}
