/*
 * Checks how buttons and axes get from a fighter's controls through an InputController to the
 * readings of an OstrelController. The fixture puts a Pad on the fighter. A test sets a button or
 * axis on it, calls Frame to have it read, and calls Step to see what a physics step makes of it.
 * Several steps may follow one frame, and all of them work with what that frame has read.
 */
#include "battle/input/inputcontroller.h"
#include "battle/input/ostrelcontroller.h"

#include "platform/ui/keymap.h"
#include "testing/game.h"

using namespace M;
using Enums::ButtonPress, Enums::InputType;

namespace {

/// Controls whose state is set by the test.
class Pad : public Component, public Battle::IInput {
public:
    float GetAxis(std::string_view name) const override { return name == axis ? value : 0; }
    // An empty `button` matches no named button, which is how the tests let go.
    bool GetButton(std::string_view name) const override { return name == button; }

    std::string axis, button;
    float value = 0;
};

}

DESCRIBE(Pad)

class FighterInput : public GameTest {
protected:
    FighterInput()
    {
        const auto fighter = world.Create("fighter");
        pad = fighter->Add<Pad>();
        holder = fighter->Add<OstrelController>();
        holder->humanController(fighter->Add<InputController>());
        holder->Initialize(StandardInputs());
        attack = holder->GetInputReference("attack1");
        stick = holder->GetInputReference("horizontalFB");
    }

    /// Runs one physics step. Returns the state of the attack button, and the seconds for which it was held before.
    std::string Step()
    {
        holder->DoFixedUpdate();
        holder->DoInputInfoUpdate(0.1f);
        // Without any state the text starts with the space, as in " 0.0"; one test checks just
        // that first character.
        return fmt::format("{}{}{} {:.1f}", attack->tempDoButtonDown ? "down" : "", attack->tempDoButton ? "held" : "",
            attack->tempDoButtonUp ? "up" : "", attack->tempHeldDown);
    }
    void Frame()
    {
        holder->DoUpdate();
        world.Frame(0.001);
    }

    Ref<Pad> pad;
    Ref<OstrelController> holder;
    Ptr<InputReferences> attack, stick;
};

TEST_F(FighterInput, AButtonGoesDownOnceIsHeldAndComesUpOnce)
{
    pad->button = "attack1";
    EXPECT_EQ(Step(), " 0.0") << "steps know what the last frame has read";
    Frame();
    EXPECT_EQ(Step(), "down 0.0");
    EXPECT_EQ(Step(), "held 0.1") << "a second step of the same frame";
    Frame();
    EXPECT_EQ(Step(), "held 0.2");
    pad->button = "";
    Frame();
    // The step of the release still reports the full time, three steps of 0.1 seconds. The step
    // after it is back at 0.
    EXPECT_EQ(Step(), "up 0.3");
    EXPECT_EQ(Step(), " 0.0");
    pad->button = "attack1";
    // Unlike Frame, this doesn't call DoUpdate while the button is pressed, so the holder doesn't
    // read the press.
    world.Frame(0.001);
    pad->button = "";
    Frame();
    EXPECT_EQ(Step(), " 0.0") << "too short for any frame";
}

TEST_F(FighterInput, AnAxisKeepsItsDirection)
{
    pad->axis = "horizontalFB";
    pad->value = -0.5f;
    Frame();
    for (int i = 0; i < 5; ++i)
        Step();
    EXPECT_EQ(stick->engineRelatedButton, ButtonPress::Back);
    EXPECT_EQ(stick->tempAxisRaw, -0.5f);
    pad->value = 0;
    Frame();
    Step();
    // Five steps of 0.1 seconds add up with rounding errors, hence the tolerance. The total moves
    // here while `heldDown` returns to 0.
    EXPECT_NEAR(stick->tempLastHeldDown, 0.5f, 1e-5);
    EXPECT_EQ(stick->heldDown, 0);
    EXPECT_EQ(stick->engineRelatedButton, ButtonPress::Back);
}

TEST_F(FighterInput, OneOfTwoSourcesCounts)
{
    holder->AddNewInput(attack->Clone());
    EXPECT_EQ(holder->readings().size(), StandardInputs().size()) << "that button is bound already";
    pad->button = "attack1";
    Frame();
    EXPECT_EQ(Step(), "down 0.0");
    const auto other = world.Create("mind")->Add<InputController>();
    holder->cpuController(other);
    // The second source is set, but `isCPU` is still false, so the pad counts and its press goes
    // on.
    EXPECT_EQ(Step().substr(0, 4), "held");
    holder->isCPU = true;
    Frame();
    EXPECT_EQ(Step()[0], ' ') << "it has no controls, so nothing is held";
    holder->isCPU = false;
    holder->ClearInput();
    EXPECT_FALSE(holder->GetButton(ButtonPress::Button1));
    // With neither source, frames and steps must still run and find the button up.
    holder->humanController({});
    holder->cpuController({});
    Frame();
    EXPECT_EQ(Step(), " 0.0");
}

TEST_F(FighterInput, KeysSteerWhateverHasNone)
{
    const auto human = world.Create("player")->Add<InputController>();
    holder->humanController(human);
    keyboard.SetKey({ "attack1", "J" });
    const auto probe = New<InputReferences>();
    probe->inputButtonName = "Horizontal";
    human->Initialize({ probe, attack });
    human->SelectInputType(InputController::Keys);
    for (const char* key : { "LeftArrow", "J" })
        keyboard.Press(key, true);
    human->DoUpdate();
    human->DoFixedUpdate();
    EXPECT_EQ(human->GetAxisRaw(probe.get()), -1);
    EXPECT_TRUE(human->GetButton(ButtonPress::Button1));
    keyboard = {};
}
