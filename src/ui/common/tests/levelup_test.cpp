#include "ui/common/notices/levelup.h"

#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/unlocks/openfunc.h"
#include "testing/players.h"
#include "ui/common/dialogs/tipopenfunc.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/smallcells.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/townontop.h"

#include <gtest/gtest.h>

TEST(LevelUp, LevelsGainedElsewhereAreCelebratedOnceInTown)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    run.TheClient().Pass(2);
    EXPECT_FALSE(run.TheUi().Find("TipTeamLvUp")) << "nothing was gained";

    run.TheClient().game.Find("known").Record("user")["lv"] = 44;
    run.TheClient().game.Ask("known", "BoxFree.init", {}); // the server saves the player with any answer
    tour::Enter(run, "known");
    ASSERT_TRUE(run.TheClient().PassUntil([&] { return bool(run.TheUi().Find("TipTeamLvUp")); }, 5));
    EXPECT_EQ(run.TheUi().TextOf("txt_lvNew"), "44");
    run.TheClient().Settle();
    EXPECT_EQ(run.TheClient().game.Find("known").Record("user")["oldLv"], 44);
}

/// An offer takes the place of the usual window once, for players who have never bought anything. What waits for that window, such as a
/// story, then goes on after the offer.
TEST(LevelUp, AnOfferHoldsNothingUp)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    Client& client = run.TheClient();
    client.Pass(2);
    client.world.Get<Popups>().areOff = false;
    DataPort::isFirstLoginImpulse = true;
    int32_t goneOn = 0;
    for (const auto& [spent, window] : { std::pair(60, "TipTeamLvUp"), { 0, "ActivityFirstImpulse" }, { 0, "TipTeamLvUp" } }) {
        DataPort::user->data->totalCharge = spent;
        TipOpenFunc::lvUpCallBack = [&] { ++goneOn; };
        TipPort::ViewTeamLvUp(DataPort::user->data->lv - 1);
        client.Pass(1);
        EXPECT_TRUE(run.TheUi().Find(window)) << window;
        MainController::CloseUI(window);
        client.Pass(1);
    }
    EXPECT_EQ(goneOn, 1);
    TipOpenFunc::lvUpCallBack = nullptr;
}

TEST(LevelUp, AllThatTheNextLevelBringsCanBeReached)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    for (size_t i = 0; i < 4; ++i) {
        const auto& coming = OpenFunc::baseList().at(i);
        coming->openType = 1;
        coming->lv = DataPort::user->data->lv + 1;
        coming->tipNext(1);
    }
    MainController::OpenUI("TipTeamLvUp", { .data = New<Tip_TeamLvUpVO>(DataPort::user->data->lv - 1) });
    run.TheClient().Pass(2);
    EXPECT_GE(run.TheUi().object->FindAll<OpenFuncLvUpCell>().size(), 4u);
    const auto list = run.TheUi().Find("cellParent")->object->Find<ScrollView>();
    EXPECT_GT(list->Longest(), 60);
    EXPECT_GT(list->Place().h, 100);
}
