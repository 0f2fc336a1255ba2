#include "battle/fighter/player.h"
#include "battle/flow/ingamemanager.h"
#include "features/plot/model/plotmanager.h"
#include "platform/stage/set.h"
#include "testing/players.h"

#include <gtest/gtest.h>

/// A plot pauses the battle while the player reads, so that no fighter is hurt. Afterwards the battle continues.
TEST(Plots, StopAFight)
{
    using M::Battle::InGameManager;
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    run.Do({ "battle", "stage", "101" });
    run.Do({ "enemies", "1" });
    const Ref<M::Plot::Plot> plot = run.TheClient().world.Find<stage::Set>()->object->Add<M::Plot::Plot>();
    plot->plotID = "FirstLamp";
    plot->Play();
    run.Do({ "wait", "PlotTalk", "10" });
    const float life = InGameManager::I()->player->CurrentLifePoints();
    for (const auto& fighter : InGameManager::I()->allList)
        EXPECT_FALSE(fighter && !fighter->IsDied() && fighter->object->Active());
    run.Do({ "step", "5" });
    EXPECT_EQ(InGameManager::I()->player->CurrentLifePoints(), life);
    run.Do({ "listen" });
    run.Do({ "step", "2" });
    EXPECT_FALSE(plot->IsInPlot());
    EXPECT_TRUE(InGameManager::I()->player->object->Active());
    run.Do({ "slay", "90" });
    run.Do({ "won", "30" });
}
