#include "data/pvp/highladderport.h"

#include "data/base/loads.h"
#include "data/base/recordlist.h"
#include "data/pvp/records.h"
#include "net/socketcontroller.h"

static const bool registered = DataPort::ladderCompetitionPort.Register()
    && OnReplyKey("highladder", [](const json::value&, const json::object& reply) { DataPort::ladderCompetitionPort->Load(reply); });

LadderCompetitionPort::LadderCompetitionPort()
    : blha(New<Base_ladder_high_add>())
    , myUserLadderHighRank(New<User_ladder_high_rank>())
    , myOldUserLadderHighRank(New<User_ladder_high_rank>())
{
}

void LadderCompetitionPort::Load(const json::object& reply)
{
    LoadUserLadderHigh(reply.at("highladder"));
    LoadBaseLadderHighAdd(reply);
    My_Base_ladder_high = blhArray.First([this](const Base_ladder_high& row) { return row.level == queue->highLv; });
    // Sent without a waiting screen, because this also happens after each reconnection, even during a fight.
    SocketController::api(
        "LadderHigh.openRank", {},
        [port = Ref<LadderCompetitionPort>(*this)](const json::object& ranks) {
            if (port)
                port->LoadRankings(ranks);
        },
        {}, Curtain::Hide);
    onValueChanged(queue);
}

void LadderCompetitionPort::LoadUserLadderHigh(const json::value& value)
{
    Refresh(queue, value);
    OnUserLadderHighChanged(queue);
}

void LadderCompetitionPort::LoadBaseLadderHighAdd(const json::object& row)
{
    blha->SetData(row);
    OnBaseLadderHighAddChanged(blha);
}

/// Loads the rankings of this season and of the last one, with the player's own ranks.
void LadderCompetitionPort::LoadRankings(const json::object& reply)
{
    const auto load = [&](std::string_view key, auto use) {
        if (const json::value* value = reply.if_contains(key))
            ForEachRow(*value, use);
    };
    load("myRank", [this](const json::object& row) { myUserLadderHighRank->SetData(row); });
    load("myOldRank", [this](const json::object& row) { myOldUserLadderHighRank->SetData(row); });
    userLadderHighRankArray.clear();
    oldUserLadderHighRankArray.clear();
    load("list", [this](const json::object& row) { userLadderHighRankArray.push_back(NewRecord<User_ladder_high_rank>(row)); });
    load("oldlist", [this](const json::object& row) { oldUserLadderHighRankArray.push_back(NewRecord<User_ladder_high_rank>(row)); });
    OnRankingsChanged();
}

bool LadderCompetitionPort::GetDayAward() const { return queue && !(queue->gameReward.empty() && queue->winReward.empty()); }

bool LadderCompetitionPort::GetSeasonReward() const
{
    return queue && !queue->seasonReward.empty() && queue->seasonReward != "SeasonReceive"; // the mark of a prize that was collected
}
