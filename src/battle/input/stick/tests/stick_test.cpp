/*
 * Checks two sticks and the grid of the jelly. The stick tests send fingers and keys through a
 * client's user interface, run frames by hand, and compare what a Diary has written down with a
 * short text of words in the order of the events. The grid test needs no client and calls the
 * plane and the filter directly.
 */
#include "battle/input/stick/qtcjoystick.h"
#include "battle/input/stick/skilllauncher.h"
#include "battle/input/stick/slimegrid.h"
#include "battle/input/stick/virtualjoystick.h"
#include "platform/ui/keymap.h"
#include "platform/ui/templates.h"
#include "platform/ui/ui.h"
#include "platform/world.h"
#include "testing/client.h"

#include <gtest/gtest.h>

using Marrow::Squidge::ParametricPlane;
using Marrow::Squidge::SlimeGrid;

namespace {

/// Writes down the events of a skill launcher or a stick.
class Diary : public Component {
public:
    void Listen(M::Battle::SkillLauncher& launcher)
    {
        launcher.OnControlMove.Add(*this, &Diary::Move);
        launcher.OnControlTap.Add(*this, &Diary::Tap);
        launcher.OnControlSwiftMove.Add(*this, &Diary::Swipe);
        launcher.OnChargeDown.Add(*this, &Diary::Charge);
        launcher.OnControlTouchUp.Add(*this, &Diary::Up);
    }

    std::string text;

    void Listen(M_QtcJoystick& stick)
    {
        stick.onMoveStart.Add(*this, &Diary::Begin);
        stick.onMove.Add(*this, &Diary::Push);
        stick.onMoveEnd.Add(*this, &Diary::Up);
        stick.OnDownRight.Add(*this, &Diary::Right);
        stick.OnDownUp.Add(*this, &Diary::Above);
    }

    glm::vec2 pushed { 0 };

private:
    void Begin() { Add("begin"); }
    // Writes no word, since pushes may come in each frame. The last direction stays here even
    // after the text is cleared.
    void Push(glm::vec2 way) { pushed = way; }
    void Right() { Add("right"); }
    void Above() { Add("above"); }
    void Add(const char* word)
    {
        // Events that are sent in each frame appear once in a row. A new word must not be the
        // ending of another one, as it would be swallowed after that.
        if (!text.ends_with(word))
            text += text.empty() ? word : fmt::format(" {}", word);
    }
    void Move() { Add("move"); }
    void Tap() { Add("tap"); }
    void Swipe() { Add("swipe"); }
    void Charge() { Add("charge"); }
    void Up() { Add("up"); }
};

}
DESCRIBE(Diary)

TEST(Stick, TellsWhatTheFingerDoes)
{
    Client client;
    World& world = client.world;
    const Ref<Ui> ui = client.ui;
    const Ref<M::Battle::VirtualJoyStick> stick = templates.Make<M::Battle::VirtualJoyStick>("Stick", *ui);
    stick->w = 460;
    stick->h = 430;
    const Ref<Diary> diary = world.Create("Diary")->Add<Diary>();
    diary->Listen(*stick->SkillLauncher());
    const auto pass = [&world](int frames) {
        for (int i = 0; i < frames; ++i)
            world.Frame(1 / 30.);
    };
    pass(2);
    // The offsets are chosen around the launcher's limits: 5 stays within the dead zone of 20,
    // while 30 leaves it, and 90 exceeds the 35 needed for a swipe. The 20 rests outlast the times
    // for a tap and a swipe, and complete a charge if the finger hasn't moved.
    struct {
        const char* name;
        std::vector<glm::vec2> way; // offsets from the place where the finger came down, one per frame
        int rests; // frames without movement before the finger is lifted
        const char* told;
    } const cases[] {
        { "a short touch", { { 5, 0 } }, 2, "tap up" },
        { "a touch within one frame that leaves the dead zone", {}, 0, "tap up" },
        { "a swipe", { { 30, 0 }, { 90, 0 } }, 0, "move swipe up" },
        { "a drag", { { 60, 0 } }, 20, "move up" },
        { "a drag that comes back is no tap", { { 60, 0 }, { 0, 0 } }, 3, "move up" },
        { "a charge", {}, 20, "charge up" },
        { "a long way counts as 250 at most", { { 400, 0 } }, 20, "move up" },
    };
    const glm::vec2 start = stick->OnScreen().Middle();
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        diary->text.clear();
        ui->Down(1, start);
        for (const glm::vec2 way : each.way) {
            // One frame for each offset, because the stick passes movement on to the launcher
            // frame by frame.
            ui->Move(1, start + way);
            pass(1);
        }
        // Without offsets and rests, no frame runs between touching and lifting. OnTouchUp then
        // calls OnTouch itself, so that the launcher still gets a touch.
        pass(each.rests);
        EXPECT_LE(stick->GetStickDistance(), 250);
        // Lifts the finger where it was last, so that lifting adds no movement. The text is
        // compared without another frame, so the events must have been sent by then.
        ui->Up(1, start + (each.way.empty() ? glm::vec2(0) : each.way.back()));
        EXPECT_EQ(diary->text, each.told);
        EXPECT_FALSE(stick->isPressing);
        pass(2);
    }
    diary->text.clear();
    ui->Down(1, start);
    ui->Move(1, start + glm::vec2(60, 0));
    pass(2);
    // The way of 60 is long enough for a swipe, but a cancelled touch must report only its end.
    stick->Shown(false); // hidden while the finger is on it
    pass(1);
    EXPECT_EQ(diary->text, "move up");
}

TEST(Stick, IsPushedByAFingerOrByKeys)
{
    Client client;
    World& world = client.world;
    const Ref<Ui> ui = client.ui;
    const Ref<M_QtcJoystick> stick = templates.Make<M_QtcJoystick>("RoundStick", *ui);
    stick->w = 290;
    stick->h = 280;
    const Ref<Diary> diary = world.Create("Diary")->Add<Diary>();
    diary->Listen(*stick);
    const auto pass = [&world] {
        for (int i = 0; i < 3; ++i)
            world.Frame(1 / 30.);
    };
    pass();
    // Clearing the text makes each check cover only the events since the last one, whereas the
    // direction is the last one ever pushed.
    const auto expect = [&](const char* told, glm::vec2 way) {
        EXPECT_EQ(diary->text, told);
        EXPECT_LT(glm::distance(diary->pushed, way), 0.01f);
        diary->text.clear();
    };
    const glm::vec2 start = stick->OnScreen().Middle();
    ui->Down(1, start);
    ui->Move(1, start + glm::vec2(100, 0)); // farther than the stick can be pushed
    pass();
    // The way of 100 is cut to length 1.
    expect("begin right", { 1, 0 });
    ui->Down(2, start);
    ui->Move(2, start + glm::vec2(-100, 0)); // a second finger has no effect
    pass();
    expect("", { 1, 0 });
    ui->Up(2, start);
    ui->Up(1, start);
    pass();
    // The direction is still (1, 0), so letting go must not send a push of zero.
    expect("up", { 1, 0 });
    keyboard.Press("W", true);
    pass();
    expect("begin above", { 0, 1 });
    stick->Shown(false); // hidden while it is pushed
    // No frame runs after hiding, so the end of the movement has to be sent at once.
    expect("up", { 0, 1 });
    // The keyboard doesn't belong to this test's client, so a key left pressed could affect later
    // tests.
    keyboard.Press("W", false);
}

TEST(SlimeGrid, FollowsAPullAndComesBack)
{
    ParametricPlane plane;
    plane.subdivisionsWidth = 4;
    plane.subdivisionsHeight = 2;
    plane.align = ParametricPlane::eAlign::alignZ;
    plane.CreateMesh();
    // 4 by 2 cells have 5 by 3 points, and two triangles each. As `invert` isn't set, the columns
    // run from right to left: point 0 is at x = 0.5 and point 4 at -0.5.
    ASSERT_EQ(plane.vertices.size(), 15u);
    EXPECT_EQ(plane.triangles.size(), 16u * 3);
    EXPECT_EQ(plane.vertices[0], glm::vec3(0.5f, 0.5f, 0));
    EXPECT_EQ(plane.vertices[4], glm::vec3(-0.5f, 0.5f, 0));
    EXPECT_EQ(plane.uv[14], glm::vec2(1, 0));
    EXPECT_EQ(plane.normal, glm::vec3(0, 0, 1));

    SlimeGrid grid;
    grid.Init(plane);
    // The corner is two cells away from the dragged point, hence 1 / 2.
    EXPECT_EQ(grid.CalcDragRate({ 2, 0 })[0], 0.5f);
    grid.m_TargetVector = { 0, 2, 0 };
    grid.Step(SlimeGrid::FilterTypes::Legacy);
    EXPECT_EQ(grid.Now()[2], glm::vec3(0, 2, 0)) << "the middle of the top is where the finger is";
    grid.m_TargetVector = { 0, 0.4f, 0 }; // too little to be visible, so the grid returns to its rest position
    // The pull left dt at 0.075, and each step adds as much, so the 14th step is the first with dt
    // above 1. The remaining ones bring the points closer still.
    for (int i = 0; i < 20; ++i)
        grid.Step(SlimeGrid::FilterTypes::Legacy);
    EXPECT_LT(glm::distance(grid.Now()[2], grid.Rest()[2]), 0.01f);
}
