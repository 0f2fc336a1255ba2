#include "battle/flow/ingamemanager.h"
#include "testing/players.h"
#include "testing/run.h"

#include <gtest/gtest.h>

using M::Battle::InGameManager;

/// Beside the stick a short touch strikes. A frame takes as long as a step here, as on most devices; tours are faster.
TEST(BattleControls, ATapStrikesWhenAFrameIsOneStepLong)
{
    constexpr double frame = 1. / 30;
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    run.Do({ "battle", "stage", "101" });
    Client& client = run.TheClient();
    client.Pass(1, frame);
    const glm::vec2 besideTheStick(430, 380);
    int strikes = 0;
    for (int i = 0; i < 5; ++i) {
        run.TheUi().Down(5, besideTheStick);
        client.Pass(2 * frame, frame);
        run.TheUi().Up(5, besideTheStick);
        bool hasStruck = false;
        for (int passed = 0; passed < 30; ++passed) {
            client.Pass(frame, frame);
            hasStruck |= InGameManager::I()->player->currentMoveName().starts_with("Attack");
        }
        strikes += hasStruck;
    }
    EXPECT_EQ(strikes, 5);
}

/// Beside the stick, too, a swipe rolls, and a finger that has rested and is lifted over a skill's button casts that skill.
TEST(BattleControls, ASwipeRollsAndAChargeCasts)
{
    constexpr double frame = 1. / 30;
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    run.Do({ "battle", "stage", "101" });
    Client& client = run.TheClient();
    client.Pass(1, frame);
    Ui& ui = run.TheUi();
    const glm::vec2 besideTheStick(430, 380);
    const auto sees = [&client](const char* move) {
        bool isSeen = false;
        for (int passed = 0; passed < 30; ++passed) {
            client.Pass(frame, frame);
            isSeen |= InGameManager::I()->player->currentMoveName().starts_with(move);
        }
        return isSeen;
    };
    ui.Down(5, besideTheStick);
    client.Pass(frame, frame);
    ui.Move(5, besideTheStick + glm::vec2(90, 0));
    client.Pass(frame, frame);
    ui.Up(5, besideTheStick + glm::vec2(90, 0));
    EXPECT_TRUE(sees("Roll"));
    client.Pass(2, frame);

    ui.Down(5, besideTheStick);
    client.Pass(1, frame);
    const glm::vec2 skill = ui.Find("Skill1")->OnScreen().Middle();
    ui.Move(5, skill);
    client.Pass(2 * frame, frame);
    ui.Up(5, skill);
    EXPECT_TRUE(sees("Skill1"));
}
