#include "boot/cover/cover.h"
#include "boot/role/rolenames.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "testing/ports.h"
#include "ui/framework/loading/uisceneloader.h"

namespace {

/// A new player on the screen where the main role is chosen.
class ChooseRoleTest : public PortsTest {
protected:
    explicit ChooseRoleTest(const char* scene = "Scene_Choose", const char* button = "btnChoose")
    {
        AnswerRequestsOf("anna");
        UISceneLoader::Create({ { scene, true, 100 } });
        EXPECT_TRUE(client.PassUntil([=, this] { return bool(client.ui->Find(button)); }));
        client.Pass(3);
    }

    /// Drags a finger to the left across the roles.
    void Drag()
    {
        client.ui->Down(0, { 640, 330 });
        for (float x = 620; x >= 400; x -= 20) {
            client.ui->Move(0, { x, 330 });
            client.Pass(0.02);
        }
        client.ui->Up(0, { 400, 330 });
        client.Pass(2);
    }
    /// Returns the name of the role that the screen describes.
    std::string Shown()
    {
        for (const auto& name : client.ui->object->FindAll<Label>())
            if (name->object->name == "txtNames")
                return name->text;
        return "";
    }
    bool IsInTown()
    {
        return client.PassUntil([this] { return bool(client.ui->Find("Main")); });
    }
};

/// The same choice on a stage that turns.
struct TurningStageTest : ChooseRoleTest {
    TurningStageTest()
        : ChooseRoleTest("Scene_Turn", "btn_confirm")
    {
    }

    /// Drags a finger across the stage: `way` units to the right, in so many seconds.
    void Sweep(float way, double seconds)
    {
        client.ui->Down(0, { 640, 330 });
        for (int step = 1; step <= 10; ++step) {
            client.Pass(seconds / 10, seconds / 10);
            client.ui->Move(0, { 640 + way * float(step) / 10, 330 });
        }
        client.ui->Up(0, { 640 + way, 330 });
        client.Pass(2);
    }
};

/// The same choice with both roles beside each other, as new players see it.
struct PickTest : ChooseRoleTest {
    PickTest()
        : ChooseRoleTest("Scene_Pick", "btn_confirm")
    {
    }
    void Touch(glm::vec2 at)
    {
        client.ui->Down(0, at);
        client.Pass(0.1);
        client.ui->Up(0, at);
        client.Pass(3);
    }
};

}

TEST_F(PickTest, OnlyATouchOnAFigureChoosesIt)
{
    const std::string first = Shown();
    Touch({ 700, 708 }); // just missed "Begin"
    Touch({ 714, 60 }); // the sky above the figures
    EXPECT_EQ(Shown(), first);
    Touch({ 714, 420 });
    EXPECT_NE(Shown(), first);
}

TEST_F(TurningStageTest, RollsToARoleHoweverItIsLetGo)
{
    const std::string first = Shown();
    Sweep(-60, 1); // a short slow drag: the stage turns back
    EXPECT_EQ(Shown(), first);
    Sweep(-60, 0.1); // a short quick drag: it turns on to the next role
    const std::string second = Shown();
    EXPECT_NE(second, first);
    Sweep(60, 1);
    EXPECT_EQ(Shown(), second);
    Sweep(300, 1); // a long drag
    EXPECT_EQ(Shown(), first);
}

TEST_F(TurningStageTest, TheNameIsAskedForAfterTheChoice)
{
    Ui& ui = *client.ui;
    const auto confirm = [&] {
        ui.Click("btn_confirm");
        return client.PassUntil([&] { return bool(ui.Find("btnSure")); });
    };
    ASSERT_TRUE(confirm());
    ui.Click("btnCancel"); // to choose the other role instead
    client.Pass(1);
    Sweep(-300, 1);
    ASSERT_TRUE(confirm());
    ui.Type("resetName", "Ann"); // too short a name
    ui.Click("btnSure");
    client.Pass(2);
    EXPECT_TRUE(ui.Find("btnSure"));
    ui.Type("resetName", "Anna");
    ui.Click("btnSure");
    EXPECT_TRUE(IsInTown());
    EXPECT_EQ(DataPort::user->data->roleId, 3000);
    EXPECT_EQ(DataPort::user->data->name, "Anna");
}

TEST_F(ChooseRoleTest, TheOneInFrontComesToTheTown)
{
    Ui& ui = *client.ui;
    EXPECT_EQ(ui.TextOf("txtCareer"), "Warrior");
    Drag();
    EXPECT_EQ(ui.TextOf("txtCareer"), "Mage");
    ui.Type("inputName", "A"); // too short a name
    ui.Click("btnChoose");
    client.Pass(2);
    ui.Type("inputName", "A n-na");
    ui.Click("btnChoose");
    EXPECT_TRUE(IsInTown());
    EXPECT_EQ(DataPort::user->data->roleId, 3000);
    EXPECT_EQ(DataPort::user->data->name, "Anna");
}

TEST_F(ChooseRoleTest, HasANameWithoutTyping)
{
    client.ui->Click("btnChoose");
    EXPECT_TRUE(IsInTown());
    EXPECT_EQ(DataPort::user->data->roleId, 1001);
    EXPECT_EQ(DataPort::user->data->name, "Brann");
    EXPECT_NE(Cover::LoginTimeGet(), "0") << "what isn't asked again until the next login needs to know this one";
}

TEST_F(ChooseRoleTest, DrawsNamesThatMayBeTyped)
{
    for (int i = 0; i < 20; ++i) {
        client.ui->Click("btnRand");
        const std::string name = client.ui->TextOf("inputName");
        EXPECT_GE(name.size(), 9u);
        EXPECT_EQ(name.find("none"), name.npos) << name;
    }
}

TEST_F(ChooseRoleTest, LettersHideNoForbiddenWord)
{
    EXPECT_TRUE(RoleNames::IsAllowed("小x明"));
    EXPECT_FALSE(RoleNames::IsAllowed("系x统"));
}
