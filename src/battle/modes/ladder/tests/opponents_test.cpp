#include "battle/fighter/character.h"
#include "battle/fighter/moves/moveinfo.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "data/heroes/records.h"
#include "testing/players.h"

#include <gtest/gtest.h>

using M::Battle::GameInfo, M::Battle::InGameManager;

namespace {

struct Opponents : testing::Test {
    Opponents()
    {
        run.Do({ "player", "raised", "20" });
        run.Do({ "wait", "Main", "60" });
    }

    /// Waits until an opponent plays a move of that kind.
    bool Comes(bool (M::MoveInfo::*isKind)() const, double seconds)
    {
        return run.TheClient().PassUntil(
            [isKind] {
                return std::ranges::any_of(InGameManager::I()->enemyList, [isKind](const auto& enemy) {
                    const Ptr<M::MoveInfo> move = enemy ? enemy->currentMove() : nullptr;
                    return move && ((*move).*isKind)();
                });
            },
            seconds);
    }

    const Tour::Settings settings;
    tour::Run run { settings };
};

}

TEST_F(Opponents, OwnRolesOfOtherPlayersUseTheirSkills)
{
    GameInfo::netUserPet[2] = tour::Equals(run, 1);
    ASSERT_TRUE(GameInfo::netUserPet[2].front()->IsRole());
    GameInfo::LoadLadderBattleScene();
    run.Do({ "fighting", "60" });
    EXPECT_TRUE(Comes(&M::MoveInfo::isSkill, 20));
}

TEST_F(Opponents, OfATeamBeginWithBlows)
{
    run.Do({ "room", "teams", "0" });
    run.Do({ "fighting", "60" });
    EXPECT_FALSE(Comes(&M::MoveInfo::isSkill, 1));
    EXPECT_TRUE(Comes(&M::MoveInfo::isSkill, 20));
}
