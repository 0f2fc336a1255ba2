#include "battle/modes/ladder/ladder.h"

#include "battle/fighter/moves/messages.h"
#include "battle/flow/gameinfo.h"
#include "battle/hud/results/fightend.h"
#include "battle/modes/room/netingamemanager.h"
#include "battle/modes/room/results.h"
#include "core/constutility.h"
#include "data/base/dataport.h"
#include "data/heroes/records.h"
#include "data/player/constantsport.h"
#include "platform/values/numbers.h"

DESCRIBE(M::Battle::InGameManager_Ladder)

namespace M::Battle {

namespace {

const std::vector<float>& Setting(std::string_view name) { return DataPort::gameConfig->GetFloatValueList(name); }

}

/// Resets the score, and begins to record the skills with which the player's hero hits.
void InGameManager_Ladder::InitBattle()
{
    InGameManager_Arena::InitBattle();
    LadderIntegral = unknown;
    moveTypeList.clear();
    MessageBus::AddListener(ConstUtility::MESSAGEHITSCORE, *this, &InGameManager_Ladder::PrecessHitScore);
}

/// Records the type of each skill with which the player's hero hits.
void InGameManager_Ladder::PrecessHitScore(const Message& message)
{
    const auto* hit = message.data.Value<com::Oxbrel::Messages::HitScoreMessage>();
    if (hit && player && hit->attacker == Ref<BattleStageObject>(player))
        moveTypeList.push_back(hit->skillType);
}

int32_t InGameManager_Ladder::TimePoints(float seconds)
{
    const std::vector<float>&times = Setting("ladderTimes"), &scores = Setting("ladderTimeScores");
    if (times.size() != scores.size() || times.empty())
        return 0;
    size_t best = times.size() - 1;
    float least = std::numeric_limits<float>::infinity();
    for (size_t i = 0; i < times.size(); ++i) {
        if (seconds < times[i] && times[i] < least)
            best = i, least = times[i];
    }
    return values::ToWhole(scores[best]);
}

// The limits are in descending order, and there is one score more than limits. Life that equals a limit gets its score, except at the last
// of several limits, which must be exceeded.
int32_t InGameManager_Ladder::LifePoints(float percent)
{
    const std::vector<float>&lifes = Setting("ladderLifes"), &scores = Setting("ladderLifeScores");
    if (scores.size() != lifes.size() + 1)
        return 0;
    const auto isAt = [&](float limit) { return std::abs(percent - limit) < 1e-4f; };
    size_t band = 0;
    while (band < lifes.size() && percent < lifes[band] && !isAt(lifes[band]))
        ++band;
    if (band > 0 && band + 1 == lifes.size() && isAt(lifes[band]))
        ++band;
    return values::ToWhole(scores[band]);
}

int32_t InGameManager_Ladder::SkillPoints(const std::vector<int32_t>& skillTypes)
{
    const std::vector<float>& scores = Setting("ladderSkillScores");
    int32_t points = 0;
    for (const int32_t type : skillTypes) {
        if (type >= 0 && type < int32_t(scores.size()))
            points += values::ToWhole(scores[size_t(type)]);
    }
    return points;
}

int32_t InGameManager_Ladder::Integral(int32_t points)
{
    const std::vector<float>&scores = Setting("ladderScores"), &integrals = Setting("ladderScoreIntegrals");
    if (scores.size() != integrals.size())
        return 0;
    int32_t integral = 0;
    for (size_t i = 0; i < scores.size(); ++i) {
        if (scores[i] < float(points))
            integral = values::ToWhole(integrals[i]);
    }
    return integral;
}

int32_t InGameManager_Ladder::GetFightScore()
{
    if (LadderIntegral != unknown)
        return LadderIntegral;
    float life = 0, full = 0;
    for (const Ref<Player>& own : players) {
        const Ref<Player> hero = FighterFor(own); // a hero summoned in its place has its life
        life += hero ? hero->CurrentLifePoints() : 0;
        full += hero ? hero->BattleStageObject::LifePoints() : 0;
    }
    const int32_t points = TimePoints(GameRunTime) + LifePoints(full > 0 ? 100 * life / full : 0) + SkillPoints(moveTypeList);
    const std::vector<float>& failure = Setting("ladderFailureIntegral");
    LadderIntegral = GameInfo::isWin() ? Integral(points) : failure.empty() ? 0 : values::ToWhole(failure.front());
    return LadderIntegral;
}

// The result for the server

static const FightEndRequest registered(FightStartTypeEnum::Ladder, [](FightEnd& end) {
    if (NetInGameManager::IsValid())
        return FillRoomLadder(end);
    const Ref<InGameManager_Ladder> battle = dynamic_cast<InGameManager_Ladder*>(InGameManager::I().Get());
    end.deltaScore = battle ? battle->GetFightScore() : 0;
    const Ptr<User_pet> enemy = GameInfo::LeaderOf(2); // 2: the opponent
    end.request = "LadderHigh.endBattle";
    end.parameters = { { "EnemyLv", enemy ? enemy->lv : 0 }, { "EnemyPic", enemy ? enemy->CurDressIcon() : "" },
        { "EnemyName", enemy ? enemy->UserName() : "" }, { "EnemyFight", enemy ? std::to_string(enemy->FightPower()) : "0" },
        { "changeCount", end.deltaScore }, { "win", end.isWin ? 1 : 0 } };
});

}
