#include "platform/motion/animator.h"
#include "platform/ui/templates.h"
#include "testing/game.h"
#include "ui/common/awards/movemoney.h"
#include "ui/common/widgets/animevents.h"
#include "ui/common/widgets/btnmanager.h"

// Tests of small components that any template may contain.

namespace {

class CuePanel : public Component {
public:
    void OnShown() { told += "shown "; }
    std::string told;
};

constexpr const char* parts = R"xml(<Templates><View name="TestCues" class="CuePanel"><Row at="center" gap="20">
    <Box id="cues" w="40" h="40"><AnimEventCommon evt="OnShown"/><AnimationTimeScale/><motion.Animator/></Box>
    <Box id="back" w="40" h="40" frame="slot"><BGAlphaTween/></Box>
    <Image id="gold" src="ui/gold" size="30"><MoveGold/></Image><Image id="spar" src="ui/spar" size="30"><MoveSpar/></Image>
    <Row id="tabs"><BtnManager/>
      <Button id="btns" text="A" w="70"/><Button id="btns" text="B" w="70"/>
      <Button id="btnDisables" text="A!" w="70"/><Button id="btnDisables" text="B!" w="70"/></Row>
</Row></View></Templates>)xml";

}
DESCRIBE(CuePanel, OnShown)

TEST_F(GameTest, TemplatesCanAnimateTheirParts)
{
    templates.LoadText("test cues", parts);
    const auto panel = templates.Make("TestCues", *client.ui);
    const auto part = [&](const char* id) { return client.ui->Find(id); };
    client.Pass(0.1);
    const auto clip = part("cues")->object;
    clip->Find<AnimEventCommon>()->PlayEnd();
    clip->Find<AnimEventCommon>()->EventHandle(); // no handler is bound to this signal
    EXPECT_EQ(panel->Find<CuePanel>()->told, "shown ");
    clip->Find<AnimationTimeScale>()->SetTime(0.5f);
    EXPECT_EQ(world.clock.Scale(), 0.5f);
    AnimatorUnScaledTime::Add(*clip);
    EXPECT_EQ(clip->Find<motion::Animator>()->timing, Timing::Real);
    AnimatorUnScaledTime::Remove(*clip);
    clip->Find<AnimationTimeScale>()->Reset();
    client.Pass(0.1);
    EXPECT_NE(clip->Find<motion::Animator>()->timing, Timing::Real);

    part("back")->object->Find<BGAlphaTween>()->TweenAlpha();
    EXPECT_NEAR(part("back")->alpha, 0.3f, 0.01f);
    const Ref<Widget> gold = part("gold"), spar = part("spar");
    gold->object->Find<MoveGold>()->moveGetGold(90, 0);
    bool isThere = false;
    spar->object->Find<MoveSpar>()->moveTo({ 0, 0 }, { 0, 50 }, 0.5f, 0.5f, [&] { isThere = true; });
    client.Pass(1.2);
    EXPECT_EQ(part("back")->alpha, 1);
    EXPECT_TRUE(isThere && gold && spar->shift.y == 50);
    client.Pass(0.6);
    EXPECT_FALSE(gold);

    client.ui->Click(*part("tabs")->object->FindAll<Button>().at(1));
    client.Pass(0.1);
    EXPECT_EQ(part("tabs")->object->Find<BtnManager>()->CurrIndex(), 1);
    EXPECT_EQ(client.ui->TextOf("btnDisables"), "B!");
    EXPECT_EQ(client.ui->TextOf("btns"), "A");
}
