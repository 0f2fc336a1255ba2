#include "battle/flow/gameinfo.h"
#include "battle/net/netinputdata.h"
#include "battle/net/netroomplayers.h"
#include "battle/net/netsound.h"
#include "battle/net/networkmanager.h"
#include "battle/net/testgame.h"
#include "battle/net/utility.h"
#include "core/application.h"
#include "core/globaldata.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "platform/room/rooms.h"
#include "testing/game.h"

namespace {

/// An offline player in a room with a robot.
class RoomUtility : public GameTest {
protected:
    RoomUtility()
    {
        rooms.PlayOffline();
        rooms.Create("", { { .places = 2 } });
        rooms.AddLocal(robot);
    }
    RoutineHandle Start(Routine routine) { return world.Create("waiter")->Start(std::move(routine)); }

    Rooms& rooms = world.Get<Rooms>();
    const Ptr<room::Player> robot = New<room::Player>(room::Player { 2, "9", "robot" });
};

}

TEST_F(RoomUtility, KeysReadAsWhatTheyHold)
{
    M_Utility::SetNetRoomProperties({ { "nr10", 3 }, { "nr8", nullptr } });
    EXPECT_EQ(M_Utility::GetNetRoomProperties("nr10", 7), 3);
    EXPECT_EQ(M_Utility::GetNetRoomProperties("nr11", 7), 7);
    EXPECT_EQ(M_Utility::GetNetRoomProperties("nr10", 0.5f), 0.5f); // integers aren't converted to floats
    EXPECT_EQ(M_Utility::GetNetRoomProperties<std::string>("nr8", "otherwise"), "");
    M_Utility::SetNetPlayerProperties(robot, { { "np5", 1 } });
    EXPECT_EQ(M_Utility::GetNetPlayerProperties(robot, "np5", -1), 1);
    EXPECT_EQ(M_Utility::GetNetPlayerProperties(nullptr, "np5", -1), -1);
}

TEST_F(RoomUtility, RolesAreTold)
{
    const auto ofRobot = world.Create("hero")->Add<RoomView>();
    ofRobot->Id(2 * room::ViewsPerMember + 1);
    EXPECT_TRUE(M_Utility::isNotNetGameOrIsServer() && !M_Utility::isNetGameAndServer() && !M_Utility::isNetGameAndNotMine(ofRobot));
    M_Utility::isNetGame = true;
    EXPECT_TRUE(M_Utility::isNotNetGameOrIsServer() && M_Utility::isNetGameAndServer() && M_Utility::isNetGameAndNotMine(ofRobot));
    EXPECT_FALSE(M_Utility::IsOwnServer());
    rooms.Me()->user = room::BattleServerUser;
    EXPECT_TRUE(M_Utility::IsOwnServer());
    EXPECT_EQ(M_Utility::IsIncludeSelf(To::All), 1);
    EXPECT_EQ(M_Utility::IsIncludeSelf(To(To::AllViaServer).Buffered()), 0);
    EXPECT_EQ(M_Utility::IsIncludeSelf(To::Others), -1);
}

TEST_F(RoomUtility, ThoseWhoAreLateArePassedOver)
{
    const RoutineHandle wait = Start(M_Utility::WaitWhileRoomnetPlayer("np28", true, false, 30));
    client.Pass(29.9);
    EXPECT_TRUE(wait.Running());
    client.Pass(0.2);
    EXPECT_FALSE(wait.Running());
    EXPECT_TRUE(M_Utility::GetNetPlayerProperties(robot, "np28", false));

    const RoutineHandle next = Start(M_Utility::WaitWhileRoomnetPlayer("np17", true, false, 30));
    client.Pass(10.2);
    EXPECT_FALSE(next.Running()) << "not as long again";

    const auto failed = New<bool>(false);
    rooms.Disconnect(Leaving::ForGood);
    const RoutineHandle forMaster = Start(M_Utility::WaitWhileMasterServer("np29", true, false, failed));
    EXPECT_TRUE(!forMaster.Running() && *failed);
}

TEST_F(RoomUtility, ValuesMayDifferALittle)
{
    const std::tuple<room::Value, room::Value, bool> cases[] = {
        { 1.f, 1.00005f, true },
        { 1.f, 1.0001f, false },
        { 1, 1.f, false },
        { 1, 1, true },
        { {}, {}, true },
        { {}, 1, false },
        { glm::vec3(0), glm::vec3(0.009f, 0, 0), true },
        { glm::vec3(0), glm::vec3(0.011f, 0, 0), false },
        { glm::angleAxis(0.f, glm::vec3(0, 1, 0)), glm::angleAxis(0.017f, glm::vec3(0, 1, 0)), true },
        { glm::angleAxis(0.f, glm::vec3(0, 1, 0)), glm::angleAxis(0.018f, glm::vec3(0, 1, 0)), false },
    };
    for (const auto& [one, two, areClose] : cases)
        EXPECT_EQ(M_Utility::AlmostEquals(one, two), areClose) << &one - &std::get<0>(cases[0]);
    EXPECT_TRUE(M_Utility::AlmostEquals(room::List { 1.f, 2 }, room::List { 1.00005f, 2 }));
    EXPECT_FALSE(M_Utility::AlmostEquals(room::List { 1.f }, room::List { 1.f, 2 }));
}

TEST_F(RoomUtility, HeroesHaveTheSameNumbersEverywhere)
{
    using M::Network::NetRoomPlayers;
    rooms.Me()->user = "7";
    rooms.SetPlayer({ { "np6", std::vector<std::string> { "fox", "owl", "elk" } }, { "np19", 2 } });
    rooms.SetPlayer(robot, { { "np6", std::vector<std::string> { "wolf" } }, { "np5", 1 }, { "np19", 1 } });
    const std::string text = NetRoomPlayers::OfRoom().ToText();
    EXPECT_TRUE(text.starts_with(
        R"({"players":[{"actorNumber":1,"uid":"7","camp":0,"position":2,"players":[{"uid":"7","actorNumber":1,"viewId":9979,"name":"fox","views":[]})"))
        << text;
    const NetRoomPlayers roster = NetRoomPlayers::FromText(text);
    EXPECT_EQ(roster.GetPlayer(9919)->name, "wolf");
    EXPECT_EQ(roster.GetPlayer(1), nullptr);
    EXPECT_EQ(roster.GetPlayerCamp(2), 1);
    EXPECT_EQ(roster.GetPlayerPosition(3), -1);
    EXPECT_EQ(roster.GetAllPlayerUIDList("7"), "9");
    EXPECT_EQ(roster.GetAllPlayerUIDList("9,"), "7,9");

    const auto hero = New<User_pet>();
    hero->pid = 1002;
    M::Battle::GameInfo::netUserPet = { { 2, { hero } } };
    EXPECT_EQ(NetRoomPlayers::OfRoom().GetPlayer(9919)->name, hero->BasePet()->urlSwf) << "players can't choose a figure by its name";
    M::Battle::GameInfo::netUserPet.clear();
}

TEST_F(RoomUtility, ObjectsChangeTheirParentsForAll)
{
    using M::Common::NetworkManager;
    NetworkManager::CreateNetworkManager();
    EXPECT_EQ(M_Utility::FindRoomnetView(999), NetworkManager::I()->View());
    const auto add = [&](const char* name, int32_t view) {
        const auto object = world.Create(name);
        object->Add<RoomView>()->Id(view);
        return object;
    };
    const auto hero = add("hero", 9979), boat = add("boat", 1000), rock = world.Create("rock");
    NetworkManager::SetParent(To::All, hero->transform, boat->transform, true);
    EXPECT_EQ(hero->transform->Parent(), boat);
    NetworkManager::SetParent(To::All, rock->transform, boat->transform, true); // has no `RoomView`, so its parent only changes here
    EXPECT_EQ(rock->transform->Parent(), boat);

    const int32_t port = GlobalData::I()->roomnetPort();
    MessageBus::SendMessage(ConstUtility::MESSAGENETWORKSETTING,
        New<json::object>(
            json::object { { "rumqCodeV", "7" }, { "rumqLobby", "Lobby" }, { "roomnetPort", -1 }, { "roomnetIP", nullptr } }));
    EXPECT_EQ(GlobalData::I()->roomnetLobby(), "Lobby7");
    EXPECT_EQ(GlobalData::I()->roomnetPort(), port);
}

TEST_F(RoomUtility, ASoundEndsForAllWhenItsOwnerEndsIt)
{
    M_Utility::isNetGame = true;
    const auto add = [&](int32_t view) {
        const auto object = world.Create("sound");
        object->Add<RoomView>()->Id(view);
        object->Add<M_NetSound>();
        return object;
    };
    const auto mine = add(1000), copy = add(2 * room::ViewsPerMember + 1000);
    mine->Active(false);
    EXPECT_EQ(M_Utility::FindRoomnetView(1000), nullptr);
    copy->Find<M_NetSound>()->RumqRPC_OnDisable(); // as the robot's machine would send it
    client.Pass(0.1);
    EXPECT_FALSE(copy);
    const auto other = add(2 * room::ViewsPerMember + 1001);
    other->Find<M_NetSound>()->RumqRPC_Destroy();
    client.Pass(0.1);
    EXPECT_FALSE(other);
}

TEST_F(RoomUtility, ATrialOfTheBattleProgramEndsByItself)
{
    client.world.Create("TestGame")->Add<M::MasterServer::Test::TestGame>();
    client.Pass(9);
    EXPECT_FALSE(Application::isQuitting);
    client.Pass(2);
    EXPECT_TRUE(std::exchange(Application::isQuitting, false));
}

TEST(NetInputData, OneNumberTellsAnInput)
{
    EXPECT_EQ(NetInputData::DecodingInput("horizontalFB", NetInputData::Axis, -0.5f), -10000.5f);
    EXPECT_EQ(NetInputData::DecodingInput("attack2", NetInputData::Button, 1), 52001);
    const auto axis = NetInputData::DecodingInput(-10000.5f);
    EXPECT_TRUE(axis.name == "horizontalFB" && axis.type == NetInputData::Axis && axis.valueFloat == -0.5f);
    const auto button = NetInputData::DecodingInput(52001);
    EXPECT_TRUE(button.name == "attack2" && button.type == NetInputData::Button && button.valueInt == 1);
    EXPECT_EQ(NetInputData::DecodingInput(NetInputData::DecodingInput("dance", NetInputData::Button, 1)).name, "");
    EXPECT_EQ(NetInputData::DecodingInput(std::numeric_limits<float>::quiet_NaN()).name, "");
    NetInputData::DecodingInput(std::numeric_limits<int32_t>::min());
}

TEST(NetInputData, RecordsHaveAFixedLayout)
{
    NetInputData input;
    EXPECT_EQ(input.Serialize().bytes, std::string(28, '\0'));
    input.cButton = 1;
    EXPECT_EQ(input.Serialize().bytes.substr(10, 2), std::string("\0\1", 2));
    EXPECT_EQ(NetInputData::Deserialize(input.Serialize()).cButton, 1);
    NetPlayerData player;
    player.gw = 1;
    player.velocity3 = -2;
    EXPECT_EQ(player.Serialize().bytes.substr(0, 4), std::string("\x3f\x80\0\0", 4));
    EXPECT_EQ(NetPlayerData::Deserialize(player.Serialize()).velocity3, -2);
    EXPECT_THROW(NetPlayerData::Deserialize(input.Serialize()), std::invalid_argument);
    room::sharedNames.Set({ "run", "slash" });
    const RumqRPC_PlayAnimationData clip { "slash", 0.1f, 0.5f, true }, unknown { "dance" };
    EXPECT_EQ(clip.Serialize().substr(10), std::string("\0\1\0\0\0\0", 6));
    EXPECT_EQ(RumqRPC_PlayAnimationData::Deserialize(clip.Serialize()).clipName, "slash");
    EXPECT_EQ(RumqRPC_PlayAnimationData::Deserialize(unknown.Serialize()).clipName, "");
    room::sharedNames.Set({});
}
