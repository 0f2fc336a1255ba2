#include "data/base/build.h"
#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "game/singleton.h"
#include "net/socketcontroller.h"
#include "platform/tests/await.h"
#include "testing/game.h"
#include "ui/common/awards/power.h"

TEST_F(GameTest, GrownPowerIsToldToTheServerNowAndThen)
{
    client.SignIn("anna");
    tables::UseSource();
    client.game.Ask("anna", "Main.test", { { "name", "Anna" }, { "roleId", 1001 } }); // nobody is answered without a role
    ASSERT_TRUE(client.Connect());

    Singleton::Instance()->curServerTime(static_cast<int32_t>(world.clock.WallNow())); // the login reply also sets this time
    DataPort::user->Load(json::parse(R"({"uid":100,"lv":1,"roleId":1001,"adventureFormation":"1001"})"));
    const Ptr<User_pet> hero = New<User_pet>();
    hero->pid = 1001;
    hero->isRobot = true;
    DataPort::pet->queue.Add(hero);
    const auto become = [&](int32_t power) {
        hero->fightRobot = power;
        DataPort::pet->UpdateRolePet({});
    };
    const auto known = [&] { return client.servers.players.Find("anna").Record("user")["fight"]; };
    // Waits until the server has received this power. Frames of 0 seconds keep game time still, because `client.Pass` wouldn't wait: the
    // client expects no answer to this request.
    const auto isTold = [&](int32_t power) {
        const auto step = [&] {
            world.Frame(0);
            client.servers.Poll();
        };
        Await([&] { return known() == power; }, step);
        SocketController::api("Main.socket_hold_link", {}, [](const json::object&) { });
        client.Pass(0.1); // answers arrive in order, so the client has also handled the one that sets the player's power
        return known() == power;
    };
    const Ptr<User> user = DataPort::user->data;

    become(1000);
    const Ref<GameObject> main = world.Create("main");
    UpDatePower::AddCompAction(*main);
    UpDatePower::AddCompAction(*main);
    client.Pass(0.3);
    EXPECT_TRUE(isTold(1000));
    EXPECT_EQ(main->FindAll<UpDatePower>().size(), 1u);

    become(1100);
    client.Pass(0.1);
    become(1200);
    client.Pass(0.1);
    EXPECT_EQ(user->fight, 1000) << "many changes at once are one";
    client.Pass(0.2);
    EXPECT_EQ(user->fight, 1200);
    client.Pass(10);
    EXPECT_EQ(known(), 1000) << "not twice in two minutes";
    Singleton::Instance()->curServerTime(Singleton::Instance()->curServerTime() + 120);
    client.Pass(10);
    EXPECT_TRUE(isTold(1200));

    UpDatePower::powerOld(1200);
    become(900);
    client.Pass(0.3);
    EXPECT_EQ(UpDatePower::powerOld(), 900) << "a loss is not shown";
    EXPECT_EQ(user->fight, 900);
}
