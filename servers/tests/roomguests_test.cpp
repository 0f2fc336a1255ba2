#include "platform/room/rooms.h"
#include "platform/world.h"
#include "servers/roomguests.h"

#include <gtest/gtest.h>

/// The game server's word often reaches the rooms after the player has left, as it takes another way.
TEST(RoomGuests, FollowAPlayerWhoHasAlreadyLeft)
{
    for (const double late : { 0., 1., 5. }) {
        room::Hall hall;
        server::RoomGuests guests(hall);
        World world;
        Rooms& rooms = world.Get<Rooms>();
        double now = 0;
        const auto pass = [&](double seconds) {
            for (const double end = now + seconds; now < end; now += 0.05) {
                world.Frame(0.05);
                hall.Update(now);
                guests.Update(now);
            }
        };
        const auto send = [&] {
            const json::value stops
                = json::parse(R"([{ "room": "team" }, { "filter": "C0 = 7", "lobby": "fights", "places": 6, "patience": 60 }])");
            guests.Send({ { "user", "200001" }, { "caller", "7" }, { "name", "Corvo" }, { "keys", json::object() }, { "stops", stops } });
        };
        auto [mine, halls] = room::ShortLine();
        hall.Enter(std::move(halls));
        rooms.Connect(std::move(mine), { "7" });
        pass(0.2);
        rooms.JoinOrCreate("team", { { .places = 2 } });
        send();
        pass(2);
        ASSERT_EQ(rooms.Members().size(), 2u);

        rooms.Leave(Leaving::ForGood);
        pass(0.2);
        rooms.JoinOrCreate("fight", { { .places = 6, .listed = { "C0" } }, { { "C0", 7 } }, {}, room::Lobby { "fights", 2 } });
        pass(late);
        send();
        pass(8);
        EXPECT_EQ(rooms.Members().size(), 2u) << late;
    }
}

/// Any player can call residents, and name any room.
TEST(RoomGuests, StayOutOfRoomsForOtherBattles)
{
    for (const auto& [lobby, members] : { std::pair("fights", 2u), std::pair("bosses", 1u) }) {
        room::Hall hall;
        server::RoomGuests guests(hall);
        World world;
        Rooms& rooms = world.Get<Rooms>();
        auto [mine, halls] = room::ShortLine();
        hall.Enter(std::move(halls));
        rooms.Connect(std::move(mine), { "7" });
        auto pass = [&, now = 0.](double seconds) mutable {
            for (const double end = now + seconds; now < end; now += 0.05) {
                world.Frame(0.05);
                hall.Update(now);
                guests.Update(now);
            }
        };
        pass(0.2);
        rooms.JoinOrCreate("team", { { .places = 4 }, {}, {}, room::Lobby { lobby, 0 } });
        guests.Send({ { "user", "200001" }, { "caller", "7" }, { "name", "Corvo" }, { "keys", json::object() },
            { "stops", json::parse(R"([{ "room": "team", "lobby": "fights" }])") } });
        pass(2);
        EXPECT_EQ(rooms.Members().size(), members) << lobby;
    }
}

/// Anybody may open a room and claim that it is somebody else's.
TEST(RoomGuests, JoinTheirHostWhateverOtherRoomsSay)
{
    room::Hall hall;
    server::RoomGuests guests(hall);
    World liars, owners;
    double now = 0;
    const auto pass = [&](double seconds) {
        for (const double end = now + seconds; now < end; now += 0.05) {
            liars.Frame(0.05);
            owners.Frame(0.05);
            hall.Update(now);
            guests.Update(now);
        }
    };
    for (const auto& [world, user] : { std::pair(&liars, "8"), std::pair(&owners, "7") }) {
        auto [mine, halls] = room::ShortLine();
        hall.Enter(std::move(halls));
        world->Get<Rooms>().Connect(std::move(mine), { user });
        pass(0.2);
        world->Get<Rooms>().JoinOrCreate(user, { { .places = 6, .listed = { "C0" } }, { { "C0", 7 } }, {}, room::Lobby { "fights", 2 } });
        pass(0.2);
    }
    guests.Send({ { "user", "200001" }, { "caller", "7" }, { "name", "Corvo" }, { "keys", json::object() },
        { "stops", json::parse(R"([{ "filter": "C0 = 7", "lobby": "fights", "host": "7", "places": 6 }])") } });
    pass(3);
    EXPECT_EQ(owners.Get<Rooms>().Members().size(), 2u);
    EXPECT_EQ(liars.Get<Rooms>().Members().size(), 1u);

    // Nor does anybody keep them by calling them, too.
    for (const char* stops : { R"([{ "room": "nowhere" }])", R"([{ "room": "8" }])" }) {
        guests.Send(
            { { "user", "200001" }, { "caller", "8" }, { "name", "Corvo" }, { "keys", json::object() }, { "stops", json::parse(stops) } });
        pass(3);
        EXPECT_EQ(owners.Get<Rooms>().Members().size(), 2u);
    }
    EXPECT_EQ(liars.Get<Rooms>().Members().size(), 2u) << "they are in both";
}

/// The whole guild knows the names of its teams' rooms, and anybody may claim to lead one.
TEST(RoomGuests, FollowOnlyWhoHasBeenInTheirRoom)
{
    room::Hall hall;
    server::RoomGuests guests(hall);
    World world;
    Rooms& rooms = world.Get<Rooms>();
    auto pass = [&, now = 0.](double seconds) mutable {
        for (const double end = now + seconds; now < end; now += 0.05) {
            world.Frame(0.05);
            hall.Update(now);
            guests.Update(now);
        }
    };
    const auto callAs = [&](const std::string& caller) {
        const std::string stops
            = R"([{ "room": "team" }, { "filter": "C0 = )" + caller + R"(", "lobby": "fights", "places": 6, "patience": 60 }])";
        guests.Send({ { "user", "200001" }, { "caller", caller }, { "name", "Corvo" }, { "keys", json::object() },
            { "stops", json::parse(stops) } });
    };
    auto [mine, halls] = room::ShortLine();
    hall.Enter(std::move(halls));
    rooms.Connect(std::move(mine), { "7" });
    pass(0.2);
    rooms.JoinOrCreate("team", { { .places = 2 } });
    callAs("8");
    pass(2);
    ASSERT_EQ(rooms.Members().size(), 2u);

    callAs("7");
    callAs("8");
    rooms.Leave(Leaving::ForGood);
    pass(0.2);
    callAs("8");
    rooms.JoinOrCreate("fight", { { .places = 6, .listed = { "C0" } }, { { "C0", 7 } }, {}, room::Lobby { "fights", 2 } });
    pass(8);
    EXPECT_EQ(rooms.Members().size(), 2u);
}
