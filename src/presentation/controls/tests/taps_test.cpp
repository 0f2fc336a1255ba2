#include "battle/flow/ingamemanager.h"
#include "battle/hud/attackbutton.h"
#include "testing/players.h"
#include "testing/run.h"

#include <gtest/gtest.h>

using M::Battle::InGameManager;

/// What a finger does beside the stick. A frame takes as long as a step here, as on most devices; tours are faster.
class BattleControls : public testing::Test {
protected:
    /// Waits a second, and returns whether the hero has begun such a move.
    bool Sees(const char* move)
    {
        bool isSeen = false;
        for (int passed = 0; passed < 30; ++passed) {
            client.Pass(frame, frame);
            isSeen |= InGameManager::I()->player->currentMoveName().starts_with(move);
        }
        return isSeen;
    }

    static constexpr double frame = 1. / 30;
    const Tour::Settings settings;
    tour::Run run { settings };
    Client& client = BeginBattle();
    Ui& ui = run.TheUi();
    const glm::vec2 besideTheStick { 430, 380 };

private:
    Client& BeginBattle()
    {
        tour::Enter(run, "known");
        run.Do({ "battle", "stage", "101" });
        run.TheClient().Pass(1, frame);
        return run.TheClient();
    }
};

TEST_F(BattleControls, ATapStrikes)
{
    int strikes = 0;
    for (int i = 0; i < 5; ++i) {
        ui.Down(5, besideTheStick);
        client.Pass(2 * frame, frame);
        ui.Up(5, besideTheStick);
        strikes += Sees("Attack");
    }
    EXPECT_EQ(strikes, 5);
}

TEST_F(BattleControls, ASwipeRolls)
{
    const glm::vec2 end = besideTheStick + glm::vec2(90, 0);
    ui.Down(5, besideTheStick);
    client.Pass(frame, frame);
    ui.Move(5, end);
    client.Pass(frame, frame);
    ui.Up(5, end);
    EXPECT_TRUE(Sees("Roll"));
}

TEST_F(BattleControls, AFingerThatSlidesFromOneButtonOntoAnotherPressesThat)
{
    const glm::vec2 attack = ui.Find("Attack")->OnScreen().Middle(), roll = ui.Find("Roll")->OnScreen().Middle();
    ui.Down(5, attack);
    EXPECT_TRUE(Sees("Attack"));
    ui.Move(5, roll);
    EXPECT_TRUE(Sees("Roll"));
    ui.Up(5, roll);
    EXPECT_FALSE(ui.Find("Roll")->object->Find<M::Battle::AttackButton>()->IsDown);
}

TEST_F(BattleControls, AFingerThatHasRestedCastsTheSkillOverWhichItIsLifted)
{
    ui.Down(5, besideTheStick);
    client.Pass(1, frame);
    const glm::vec2 skill = ui.Find("Skill1")->OnScreen().Middle();
    ui.Move(5, skill);
    client.Pass(2 * frame, frame);
    ui.Up(5, skill);
    EXPECT_TRUE(Sees("Skill1"));
}
