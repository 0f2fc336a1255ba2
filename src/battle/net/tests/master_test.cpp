#include "battle/net/connectiontomaster.h"
#include "core/globaldata.h"
#include "testing/game.h"

using Keelhall::MasterServer::ConnectionToMaster;

TEST_F(GameTest, TheLineToTheMasterServerIsSetUpAgain)
{
    client.servers.master.Shut();
    const auto master = client.world.Create("master")->Add<ConnectionToMaster>();
    MasterConnection& line = master->GetConnection();
    master->ServerPort = GlobalData::I()->masterPort();
    master->ConnectToServer();
    client.Pass(3);
    EXPECT_FALSE(line.IsConnected());
    client.servers.master.Open();
    ASSERT_TRUE(client.PassUntil([&] { return line.IsConnected(); }, 5));

    std::vector<std::string> errors;
    const auto ask
        = [&] { line.RequestSpawn({ { "room", "r1" } }, "", [&](const auto&, const std::string& error) { errors.push_back(error); }); };
    ask();
    EXPECT_TRUE(client.PassUntil([&] { return errors.size() == 1; }, 5));
    EXPECT_EQ(errors.at(0), "no machine has room for a battle");
    client.servers.master.isSilent = true;
    ask();
    client.Pass(0.2);
    client.servers.master.Break(); // who waits hears of it, and the line comes back by itself
    EXPECT_TRUE(client.PassUntil([&] { return errors.size() == 2 && line.IsConnected(); }, 10));
    master->Disconnect();
    client.Pass(5);
    EXPECT_FALSE(line.IsConnected());
}
