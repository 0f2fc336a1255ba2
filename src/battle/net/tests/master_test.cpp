#include "battle/net/connectiontomaster.h"
#include "core/globaldata.h"
#include "platform/tests/await.h"
#include "testing/game.h"

using Keelhall::MasterServer::ConnectionToMaster;

TEST_F(GameTest, TheLineToTheMasterServerIsSetUpAgain)
{
    // Messages about a connection come in real time, however fast the world's clock runs.
    const auto comes = [this](const std::function<bool()>& news) { return Await(news, [this] { client.Pass(0.02); }); };
    client.servers.rooms.Shut();
    const Ref<ConnectionToMaster> master = ConnectionToMaster::I();
    MasterConnection& line = master->GetConnection();
    master->ServerPort = GlobalData::I()->masterPort();
    master->ConnectToServer();
    client.Pass(3);
    EXPECT_FALSE(line.IsConnected());
    client.servers.rooms.Open();
    ASSERT_TRUE(comes([&] { return line.IsConnected(); }));

    std::vector<std::string> errors;
    line.RequestSpawn({ { "kelf.RoomnetRoomName", "r1" } }, "", [&](const auto&, const std::string& error) { errors.push_back(error); });
    ASSERT_TRUE(comes([&] { return errors.size() == 1; }));
    EXPECT_EQ(errors.at(0), "only the master of a room can ask for a battle server");
    client.servers.rooms.Shut(); // the client must connect again by itself
    client.servers.rooms.Open();
    EXPECT_TRUE(comes([&] { return !line.IsConnected(); }));
    EXPECT_TRUE(comes([&] { return line.IsConnected(); }));
    master->Disconnect();
    client.Pass(5);
    EXPECT_FALSE(line.IsConnected());
}
