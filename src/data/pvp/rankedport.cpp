#include "data/pvp/rankedport.h"

#include "data/base/loads.h"
#include "data/pvp/records.h"
#include "net/replyloader.h"

static const bool registered = DataPort::rankingCompetitionPort.Register()
    && Loads("Match", DataPort::rankingCompetitionPort, &RankingCompetitionPort::Load) && OnBroadcast("Match", LoadReplyKeys);

void RankingCompetitionPort::Load(const json::value& value)
{
    Refresh(userMatching, value);
    onValueChanged();
}
