#include "data/ports/rankingcompetitionport.h"

#include "data/ports/loads.h"
#include "data/records/ladder.h"
#include "net/replyloader.h"

static const bool registered = DataPort::rankingCompetitionPort.Register()
    && Loads("Match", DataPort::rankingCompetitionPort, &RankingCompetitionPort::Load) && OnBroadcast("Match", LoadReplyKeys);

void RankingCompetitionPort::Load(const json::value& value)
{
    Refresh(userMatching, value);
    onValueChanged();
}
