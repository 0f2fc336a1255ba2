#include "battle/net/connectiontomaster.h"
#include "core/globaldata.h"
#include "testing/game.h"

using Keelhall::MasterServer::ConnectionToMaster;

TEST_F(GameTest, TheLineToTheMasterServerIsSetUpAgain)
{
    client.servers.rooms.Shut();
    const Ref<ConnectionToMaster> master = ConnectionToMaster::I();
    MasterConnection& line = master->GetConnection();
    master->ServerPort = GlobalData::I()->masterPort();
    master->ConnectToServer();
    client.Pass(3);
    EXPECT_FALSE(line.IsConnected());
    client.servers.rooms.Open();
    ASSERT_TRUE(client.PassUntil([&] { return line.IsConnected(); }, 5));

    std::vector<std::string> errors;
    line.RequestSpawn({ { "kelf.RoomnetRoomName", "r1" } }, "", [&](const auto&, const std::string& error) { errors.push_back(error); });
    EXPECT_TRUE(client.PassUntil([&] { return errors.size() == 1; }, 5));
    EXPECT_EQ(errors.at(0), "only the master of a room can ask for a battle server");
    client.servers.rooms.Shut(); // the line comes back by itself
    client.servers.rooms.Open();
    EXPECT_TRUE(client.PassUntil([&] { return !line.IsConnected(); }, 15));
    EXPECT_TRUE(client.PassUntil([&] { return line.IsConnected(); }, 10));
    master->Disconnect();
    client.Pass(5);
    EXPECT_FALSE(line.IsConnected());
}
