#include "features/pvp/model/rankingcompetitionport.h"

#include "data/ports/loads.h"
#include "data/records/ladder.h"

static const bool registered = DataPort::rankingCompetitionPort.Register()
    && Loads("Match", DataPort::rankingCompetitionPort, &RankingCompetitionPort::Load)
    && OnBroadcast("Match", [](const json::object& push) { DataPort::rankingCompetitionPort->Load(push.at("Match")); });

void RankingCompetitionPort::Load(const json::value& value)
{
    Refresh(userMatching, value);
    onValueChanged();
}
