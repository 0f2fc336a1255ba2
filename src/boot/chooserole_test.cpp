#include "data/ports/user.h"
#include "data/records/user.h"
#include "testing/ports.h"
#include "uisceneloader.h"

namespace {

/// A new player before the plate with the roles. Requests are answered at once, without a network.
class ChooseRoleTest : public PortsTest {
protected:
    ChooseRoleTest()
    {
        SocketController::answersOffline = [this](std::string_view name, const json::object& wish, const SocketController::Answered& done) {
            json::object reply = client.game.Ask("anna", std::string(name), wish).reply;
            SocketController::before(reply);
            if (done)
                done(reply);
            return true;
        };
        UISceneLoader::Create({ { "Scene_Choose", true, 100 } });
        EXPECT_TRUE(client.PassUntil([this] { return bool(client.ui->Find("btnChoose")); }));
        client.Pass(3);
    }
    ~ChooseRoleTest() override { SocketController::answersOffline = nullptr; }

    /// Over the roles, to the left.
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
    bool IsInTown()
    {
        return client.PassUntil([this] { return bool(client.ui->Find("Main")); });
    }
};

}

TEST_F(ChooseRoleTest, TheOneInFrontComesToTheTown)
{
    Ui& ui = *client.ui;
    EXPECT_EQ(ui.TextOf("txtCareer"), "Warrior");
    Drag();
    EXPECT_EQ(ui.TextOf("txtCareer"), "Mage");
    ui.Type("inputName", "A"); // too short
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
