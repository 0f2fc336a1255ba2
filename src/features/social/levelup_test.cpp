#include "levelup.h"

#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/user.h"
#include "testing/players.h"

#include <gtest/gtest.h>

TEST(LevelUp, LevelsGainedElsewhereAreCelebratedOnceInTown)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    run.TheClient().Pass(2);
    EXPECT_FALSE(run.TheUi().Find("TipTeamLvUp")) << "nothing was gained";

    run.TheClient().game.Find("known").Record("user")["lv"] = 44;
    run.TheClient().game.Ask("known", "BoxFree.init", {}); // the server keeps a player with each answer
    tour::Enter(run, "known");
    ASSERT_TRUE(run.TheClient().PassUntil([&] { return bool(run.TheUi().Find("TipTeamLvUp")); }, 5));
    EXPECT_EQ(run.TheUi().TextOf("txt_lvNew"), "44");
    run.TheClient().Settle();
    EXPECT_EQ(run.TheClient().game.Find("known").Record("user")["oldLv"], 44);
}
