#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/attackbutton.h"
#include "battle/hud/panels/introduceui.h"
#include "battle/hud/results/fightend.h"
#include "battle/hud/slidervalues.h"

#include "data/base/dataport.h"
#include "data/fights/fightrolevo.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "platform/story/story.h"
#include "platform/ui/templates.h"
#include "testing/players.h"
#include "testing/run.h"

#include <gtest/gtest.h>

using namespace M::Battle;

/// The bar shows 1000 points of life in five layers.
TEST(BattleInterface, ALayeredLifeShowsItsTopLayer)
{
    Client client;
    const Ref<M::UI::SliderValues> bar = templates.Make("LayeredBar", client.world)->Find<M::UI::SliderValues>();
    bar->Init(1000, 5);
    const std::tuple<float, int32_t, float> cases[] {
        { 1000, 5, 1 }, { 999, 5, 0.995f }, { 800, 4, 1 }, { 799, 4, 0.995f }, { 1, 1, 0.005f }, { 0, 1, 0 },
        { 5000, 5, 1 }, // a buff has raised the life above its maximum
    };
    for (const auto& [life, layer, fill] : cases) {
        bar->SetValue(life, true);
        EXPECT_EQ(bar->CurrentLayer(), layer) << life;
        EXPECT_NEAR(bar->Fill(), fill, 1e-4f) << life;
    }
}

TEST(BattleInterface, AwardsAreSortedForTheResult)
{
    const FightAwards awards({ { "addWards", "exp:20,pexp:30,gold:120,i_1001:1,e_31301:1" }, { "addAwards", "gold:9" } });
    EXPECT_EQ(awards.expRole, 20);
    EXPECT_EQ(awards.expPet, 30);
    EXPECT_EQ(awards.gold, 120);
    EXPECT_EQ(awards.others, "i_1001:1,e_31301:1");
}

TEST(BattleInterface, NothingIsLeftToLearnAtTheHighestLevel)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    for (const char* table : { "user", "user_pet" })
        run.Do({ "change", table, "lv", "90" });
    run.Do({ "battle", "stage", "101" });
    run.Do({ "win" });
    run.Do({ "wait", "expBar", "20" });
    run.Do({ "step", "3" });
    const Ref<Bar> bar = run.TheUi().Find("expBar")->object->Find<Bar>();
    ASSERT_TRUE(bar);
    EXPECT_EQ(bar->value, 1);
}

/// Players whose heroes are still alive would otherwise not know why they have lost.
TEST(BattleInterface, ADefeatSaysThatTheTimeWasUp)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    run.Do({ "battle", "stage", "101" });
    run.Do({ "enemies", "1" });
    InGameManager::I()->GameRunTime = float(GameInfo::battleTime()) - 0.1f;
    run.Do({ "wait", "FEFailureCommon", "20" });
    run.Do({ "see", "cause", "Time ran out." });
}

/// More than a thousand numbers are keys of texts, and names may consist of digits.
TEST(BattleInterface, ABannerShowsThePlayersNameAsItIs)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    run.Do({ "player", "raised", "42" });
    DataPort::user->Role()->setUserName("0042");
    run.Do({ "battle", "stage", "101" });
    EXPECT_EQ(run.TheClient().world.Find<story::Story>()->facts->Get("hero").Text(), "0042") << "in conversations";
    Player& hero = *InGameManager::I()->player;
    hero.fightRoleVo()->nameInfo = "1024";
    const auto banners = run.TheClient().ui->object->FindAll<UI::IntroduceUIController>(Look::Everywhere);
    ASSERT_EQ(banners.size(), 1);
    EXPECT_TRUE(banners.front()->StartIntroduce(hero, 1, {}));
    run.Do({ "see", "Name_S", "1024" });
}

/// The buttons of the skills stand close together.
TEST(BattleInterface, TheLevelOfALockedSkillCoversNoOtherButton)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "raised", 3);
    run.Do({ "battle", "stage", "103" });
    run.Do({ "step", "3" });
    const auto buttons = run.TheUi().object->FindAll<AttackButton>();
    int labels = 0;
    for (const Ref<Label>& label : run.TheUi().object->FindAll<Label>()) {
        if (label->object->name != "tip")
            continue;
        ++labels;
        const layout::Rect text = label->OnScreen();
        const auto holds = [&](const Ref<AttackButton>& button) {
            const layout::Rect box = button->OnScreen();
            return box.Has({ text.x, text.y + text.h }) || box.Has({ text.Middle().x, text.y + text.h });
        };
        EXPECT_EQ(std::ranges::count_if(buttons, holds), 1) << label->text;
    }
    EXPECT_GT(labels, 0);
}
