#include "battle/fighter/player.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/panels/starmissions.h"
#include "battle/hud/roleinfo.h"
#include "core/constutility.h"
#include "core/theworld.h"
#include "platform/stage/set.h"
#include "platform/story/story.h"
#include "plot/plot.h"
#include "plot/screens/storydisplay.h"
#include "testing/players.h"
#include "testing/run.h"
#include "town/scene/localrolecreater.h"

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

namespace {

/// Somebody who speaks wherever the test puts them.
class SpeechBubbles : public testing::Test {
protected:
    SpeechBubbles() { tour::Enter(run, "known"); }

    Ref<GameObject> Somebody(const char* tag = "")
    {
        const Ref<GameObject> somebody = TheWorld().Create("somebody", TheWorld().Find<stage::Set>()->object);
        somebody->tag = tag;
        return somebody;
    }
    void Speak(const Ref<GameObject>& who) { TheWorld().Find<story::Story>()->Bark("bark_kill_1001", who); }
    /// Returns the places of all bubbles that the player sees.
    std::vector<layout::Rect> Seen()
    {
        run.Do({ "step", "0.3" });
        std::vector<layout::Rect> seen;
        for (const Ref<BarkBubble>& bubble : run.TheUi().object->FindAll<BarkBubble>())
            if (bubble->alpha > 0)
                seen.push_back(bubble->OnScreen());
        return seen;
    }

    const Tour::Settings settings;
    tour::Run run { settings };
};

bool AreApart(const layout::Rect& a, const layout::Rect& b)
{
    return a.x >= b.x + b.w || b.x >= a.x + a.w || a.y >= b.y + b.h || b.y >= a.y + a.h;
}

}

/// The lines of fighters tell what to do, so they are never cut off. They also cover neither the player's life nor the goals.
TEST_F(SpeechBubbles, OfFightersLeaveFreeWhatThePlayerWatches)
{
    run.Do({ "battle", "stage", "101" });
    run.Do({ "enemies", "1" });
    const Ref<GameObject> hero = M::Battle::InGameManager::I()->player->object, enemy = Somebody(ConstUtility::TagEnemy);
    const layout::Rect all = run.TheUi().Place();
    run.Do({ "step", "2" });
    const Widget& life = *TheWorld().Find<M::Battle::RoleInfo>()->object->Find<Widget>();
    const Widget& goals = *TheWorld().Find<M::Battle::StarMissions>()->object->Find<Widget>();
    int32_t heard = 0;
    for (const int32_t x : { -12, -8, -4, 0, 4, 8, 12 })
        for (const int32_t z : { -4, 0, 4, 8, 12 }) {
            enemy->transform->position = hero->transform->WorldPosition() + glm::vec3(x, 0, z);
            Speak(enemy);
            const auto seen = Seen();
            EXPECT_LE(seen.size(), 1u) << "only what was said last";
            for (const layout::Rect& words : seen) {
                ++heard;
                EXPECT_TRUE(words.x >= 0 && words.y >= 0 && words.x + words.w <= all.w && words.y + words.h <= all.h) << x << " " << z;
                EXPECT_TRUE(AreApart(words, life.OnScreen()) && AreApart(words, goals.OnScreen())) << x << " " << z;
            }
        }
    EXPECT_GT(heard, 20);
    enemy->Destroy();
    Speak(hero);
    const auto own = Seen();
    ASSERT_EQ(own.size(), 1u);
    const glm::vec2 feet = TheWorld().Find<stage::Set>()->Seen().OnScreen(hero->transform->WorldPosition());
    EXPECT_GT(own.front().y, feet.y) << "the opponents stand above";
    run.Do({ "click", "btnPause" });
    EXPECT_TRUE(Seen().empty());
}

TEST_F(SpeechBubbles, OfTownsfolkGiveWay)
{
    const Ref<GameObject> first = Somebody(), second = Somebody();
    const glm::vec3 here = Quorl2::Walk::LocalRoleCreater::role->WorldPosition();
    first->transform->position = second->transform->position = here;
    Speak(first);
    EXPECT_EQ(Seen().size(), 1u);
    Speak(second);
    EXPECT_EQ(Seen().size(), 1u) << "whoever speaks first is heard out";
    first->Destroy();
    run.Do({ "step", "0.5" });
    EXPECT_EQ(Seen().size(), 1u);
    for (const float step : { -0.5f, 0.5f }) {
        second->transform->position = here;
        Speak(second);
        for (auto seen = Seen(); !seen.empty(); seen = Seen()) {
            const layout::Rect& words = seen.front();
            EXPECT_TRUE(words.x >= 0 && words.x + words.w <= run.TheUi().Place().w);
            for (const Ref<Button>& button : run.TheUi().object->FindAll<Button>())
                EXPECT_TRUE(AreApart(words, button->OnScreen())) << button->object->name;
            second->transform->position.x += step;
            Speak(second);
        }
    }
}
