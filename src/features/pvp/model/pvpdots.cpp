#include "data/base/dataport.h"
#include "data/dots/redmessage.h"
#include "data/dots/redmessagev2.h"
#include "data/dungeons/challengerows.h"
#include "data/pvp/highladderport.h"
#include "data/pvp/ladderport.h"
#include "data/pvp/matchrecords.h"
#include "data/pvp/rankedport.h"
#include "data/pvp/records.h"
#include "data/unlocks/btnfunccelltype.h"

// The conditions under which the modes for fights between players have a red dot.

using namespace RedMessage;

namespace {

// The numbers of these modes in the hall of challenges (Base_exercise::sign_red).
constexpr int32_t highLadder = 3, rankedMatches = 7;

/// Returns whether a mode of the hall of challenges is open now. `mark` is its number there.
bool IsRunning(int32_t mark)
{
    const auto& modes = Base_exercise::baseList();
    const auto mode = std::ranges::find(modes, mark, [](const auto& row) { return row->sign_red; });
    return mode != modes.end() && (*mode)->isOpen(/*isTip=*/false) && (*mode)->isOpenTime() && (*mode)->isOpenWeek();
}

bool HasLadderPrize(const Node_Red&)
{
    return IsRunning(highLadder)
        && (DataPort::redV2->HasServerData(RedNodeType::Strength_Ladder) || DataPort::ladderCompetitionPort->GetDayAward()
            || DataPort::ladderCompetitionPort->GetSeasonReward());
}

bool HasSeasonPrize(const Node_Red&)
{
    const auto& season = DataPort::rankingCompetitionPort->userMatching;
    return season && (!season->seasonReward.empty() || !season->seasonWinReward.empty()) && IsRunning(rankedMatches);
}

const bool nodes = CheckNode("Node_LadderCompetitionPrizeGet", { l历练天梯赛, HasLadderPrize })
    && CheckNode("Node_RankingCompetitionGetPrize", { l历练, HasSeasonPrize });

const bool keys = CheckKey("copyAct/ladder", { l历练竞技场 }, [] {
    return DataPort::ladder->userLadder && DataPort::ladder->userLadder->count > 0;
}) && CheckKey("ladder/record", { j竞技商店 }, IsListed<RedType::Ladder>);

}
