#include "plot/triggers/advancedtrigger.h"

#include "platform/motion/animator.h"
#include "platform/stage/body.h"
#include "platform/text/facts.h"
#include "testing/game.h"
#include "town/scene/npcanimation.h"

namespace Trigger = M::Common::Trigger;
using M::Common::Trigger::M_AdvancedTrigger;

namespace {

/// Counts the calls that triggers send to it.
class Bell : public Component {
public:
    void Ring() { ++rung; }
    int rung = 0;
};

}

DESCRIBE(Bell, Ring)

struct Triggers : GameTest { };

TEST_F(Triggers, ChangeTheirSceneAndGoOnWithTheirWords)
{
    const Ref<GameObject> scene = world.Create("scene"), gate = world.Create("gate", scene), bridge = world.Create("bridge", scene);
    bridge->Active(false);
    const Ref<story::Story> story = world.Find<story::Story>();
    const Ref<M_AdvancedTrigger> trigger = gate->Add<M_AdvancedTrigger>();
    trigger->set = { "gate = open", "gate.2 = done" };
    trigger->setActive = { "bridge" };
    trigger->bark = "bark_kill_1001";
    trigger->barkOrder = story::Story::Order::Sequential;
    trigger->conversation = "nobody talks";
    trigger->skipIfNoValidEntries = true;
    trigger->OnUse();
    EXPECT_TRUE(text::Test("gate = open and gate.2 = done").Holds(*story->facts));
    EXPECT_TRUE(bridge->Active());
    EXPECT_FALSE(story->Talking());
    story->Barked("bark_kill_1001") = 0; // as after a restart of the program
    trigger->OnUse();
    EXPECT_EQ(story->Barked("bark_kill_1001"), 2u);
}

TEST_F(Triggers, LetPeopleTalkOverTheirHeadsWithoutEndingWhatThePlayerReads)
{
    const Ref<story::Story> story = world.Find<story::Story>();
    const auto usual = story->display;
    for (const char* name : { "Oona", "Barnaby" })
        world.Create(name);
    const auto overhear = [&](const std::string& title) { story->Play("StartConversation(" + title + ",,Oona,Barnaby,Bubbles)"); };
    ASSERT_TRUE(story->Talk("ClawFalls"));
    overhear("TownChat1");
    EXPECT_EQ(story->Title(), "ClawFalls");
    story->StopTalk();
    overhear("nobody talks");
    EXPECT_EQ(story->display, usual);
    overhear("TownChat1");
    EXPECT_EQ(story->Title(), "TownChat1");
    EXPECT_NE(story->display, usual);
    EXPECT_TRUE(client.PassUntil([&] { return !story->Talking(); }, 60));
    EXPECT_EQ(story->display, usual);
}

TEST_F(Triggers, CallSomebodyWhoActsAndGoesAgain)
{
    const Ref<GameObject> place = world.Create("place"), sign = world.Create("sign");
    const Ref<GameObject> somebody = world.Create("somebody", place);
    somebody->Add<stage::Body>()->look = stage::FigureText::Read("mage");
    const auto figure = somebody->Add<motion::Animator>();
    figure->Controller("PickRole");
    place->Active(false);
    const auto acts = sign->Add<NpcAnimation>();
    acts->parentObj = place;
    acts->animation = figure;
    acts->playName = "Win2";
    const auto trigger = world.Create("gate")->Add<M_AdvancedTrigger>();
    trigger->sendMessages = { "sign.startAction" };
    trigger->OnUse();
    EXPECT_TRUE(place->Active());
    EXPECT_EQ(figure->State(), "Win2");
    acts->playComplete();
    EXPECT_FALSE(place->Active());
}

TEST_F(Triggers, HearWhatHappensToTheirObject)
{
    const Ref<story::Story> story = world.Find<story::Story>();
    const Ref<Bell> bell = world.Create("Bell")->Add<Bell>();
    const Ref<GameObject> scene = world.Create("scene"), other = world.Create("other");
    const struct {
        const char* what;
        Trigger::Event event;
        std::function<void(const Ref<GameObject>& gate)> happens;
        int rings;
    } cases[] {
        { "its bark ends", Trigger::Event::BarkEnded, [&](const auto& gate) { story->Bark("bark_kill_1001", gate); }, 1 },
        { "somebody else's bark ends", Trigger::Event::BarkEnded, [&](const auto&) { story->Bark("bark_kill_1001", other); }, 0 },
        { "its sequence ends", Trigger::Event::SequenceEnded, [&](const auto& gate) { story->Play("Wait(0.5)", { other, gate }); }, 1 },
        { "it is switched off", Trigger::Event::Disabled, [](const auto& gate) { gate->Active(false); }, 1 },
        { "it is destroyed", Trigger::Event::Destroyed, [](const auto& gate) { gate->Destroy(); }, 1 },
        { "its scene ends", Trigger::Event::Destroyed, [&](const auto&) { scene->Destroy(); }, 0 },
    };
    for (const auto& test : cases) {
        const Ref<GameObject> gate = world.Create("gate", scene);
        const Ref<M_AdvancedTrigger> trigger = gate->Add<M_AdvancedTrigger>();
        trigger->trigger = test.event;
        trigger->sendMessages = { "Bell.Ring" };
        client.Pass(0.1);
        bell->rung = 0;
        test.happens(gate);
        client.Pass(5);
        EXPECT_EQ(bell->rung, test.rings) << test.what;
        if (gate)
            gate->Destroy();
        client.Pass(0.1);
    }
}
