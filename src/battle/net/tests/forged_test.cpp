#include "battle/net/tests/forgedmatch.h"

using Const = ConstUtility;

/// Otherwise players who see a strong opponent could leave each time before the match is loaded.
TEST_F(ForgedMatch, IsLostByWhoeverLeavesIt)
{
    rooms.Create("", { { .places = 3, .keepsAway = 60'000 }, {}, { "-99999" }, room::Lobby { "Matching", 2 } });
    ASSERT_TRUE(Await([&] { return rooms.IsInRoom(); }));
    Rooms& cheat = Other("cheat");
    cheat.Join(rooms.Current()->name);
    ASSERT_TRUE(Await([&] { return rooms.Members().size() == 2; }));
    const auto matches
        = [this](const char* account) { return client.game.Ask(account, "Matching.open", {}).reply.at("Match").at("matches"); };
    const json::value before = matches("cheat"), known = matches("known");
    EXPECT_EQ(CallBattleServer(), "");
    const auto isCalled = [&] {
        const room::Value* camp = cheat.Me()->keys.Find(Const::NETPLAYERCAMP);
        return camp && *camp == room::Value(1);
    };
    ASSERT_TRUE(Await(isCalled));
    Await([] { return false; }, 1.5); // by now, the player must have received the message about the match
    cheat.Leave(Leaving::ForGood);
    EXPECT_TRUE(Await([&] { return matches("cheat") != before; }, 10));
    rooms.Leave(Leaving::ForGood); // whoever is left alone fights against a robot, so this isn't a defeat
    Await([] { return false; }, 1);
    EXPECT_EQ(matches("known"), known);
}

/// A cheat could call the battle server in the moment when the other player stops the search, or after that player has closed the program.
TEST_F(ForgedMatch, IsLostByNobodyWhoDoesNotKnowOfIt)
{
    for (const bool isAway : { false, true }) {
        rooms.Create("", { { .places = 3, .keepsAway = 60'000 }, {}, { "-99999" }, room::Lobby { "Matching", 2 } });
        ASSERT_TRUE(Await([&] { return rooms.IsInRoom(); }));
        const std::string account = isAway ? "closes" : "stops";
        Rooms& honest = Other(account);
        honest.Join(rooms.Current()->name);
        ASSERT_TRUE(Await([&] { return rooms.Members().size() == 2; }));
        const auto matches = [&] { return client.game.Ask(account, "Matching.open", {}).reply.at("Match").at("matches"); };
        const json::value before = matches();
        if (isAway) {
            honest.Disconnect(Leaving::ToComeBack);
            ASSERT_TRUE(Await([&] { return rooms.Members().back()->isAway; }));
        }
        EXPECT_EQ(CallBattleServer(), "");
        const auto isCalled = [&] {
            const room::Value* camp = rooms.Members()[1]->keys.Find(Const::NETPLAYERCAMP);
            return IsLed() && camp && *camp == room::Value(1);
        };
        ASSERT_TRUE(Await(isCalled)) << account;
        if (isAway) {
            // the player who was away has been removed, as nobody waits for him any more
            EXPECT_TRUE(Await([&] { return rooms.Members().size() == 2; }));
        } else {
            honest.Leave(Leaving::ForGood);
        }
        EXPECT_FALSE(Await([&] { return matches() != before; }, 2)) << account;
        rooms.Leave(Leaving::ForGood);
        ASSERT_TRUE(Await([&] { return !rooms.IsInRoom(); }));
    }
}

/// Otherwise a cheat could go through all rooms and leave each as soon as a battle server is called: everybody there would fight a robot.
TEST_F(ForgedMatch, WaitsForTheNextOneWhenSomebodyHasGone)
{
    rooms.Create("", { { .places = 3, .keepsAway = 60'000 }, {}, { "-99999" }, room::Lobby { "Matching", 2 } });
    ASSERT_TRUE(Await([&] { return rooms.IsInRoom(); }));
    Rooms& cheat = Other("cheat");
    cheat.Join(rooms.Current()->name);
    ASSERT_TRUE(Await([&] { return rooms.Members().size() == 2; }));
    EXPECT_EQ(CallBattleServer(), "");
    cheat.Leave(Leaving::ForGood);
    EXPECT_FALSE(Await([&] { return IsLed(); }, 5));
    Other("friend").Join(rooms.Current()->name);
    EXPECT_TRUE(Await([&] { return IsLed() && rooms.Members().size() == 3; }));
}

/// For a hero that a player doesn't have, the game server returns another one. So the player's strongest hero could fight three times.
TEST_F(ForgedMatch, BringsNoHeroTwice)
{
    rooms.Create("", { { .places = 3, .keepsAway = 60'000 }, {}, { "-99999" }, room::Lobby { "LadderMatching", 2 } });
    ASSERT_TRUE(Await([&] { return rooms.IsInRoom(); }));
    Rooms& cheat = Other("cheat");
    cheat.SetPlayer({ { Const::NETPLAYERHEROID, std::vector { 1001, 77, 78 } } });
    cheat.Join(rooms.Current()->name);
    ASSERT_TRUE(Await([&] { return rooms.Members().size() == 2; }));
    EXPECT_EQ(CallBattleServer(), "");
    ASSERT_TRUE(Await([&] { return IsLed(); }));
    EXPECT_TRUE(Await([&] { return !cheat.IsInRoom(); }));
    EXPECT_TRUE(rooms.IsInRoom());
}

/// If a player brought a hero that doesn't exist, the others would wait for it, and the battle would be cancelled while it is loaded.
TEST_F(ForgedMatch, BringsNoMoreHeroesThanFight)
{
    rooms.Create("", { { .places = 3, .keepsAway = 60'000 }, {}, { "-99999" }, room::Lobby { "Matching", 2 } });
    ASSERT_TRUE(Await([&] { return rooms.IsInRoom(); }));
    Rooms& cheat = Other("cheat");
    cheat.SetPlayer({ { Const::NETPLAYERHEROID, std::vector { 1001, -5 } } });
    cheat.Join(rooms.Current()->name);
    ASSERT_TRUE(Await([&] { return rooms.Members().size() == 2; }));
    EXPECT_EQ(CallBattleServer(), "");
    const auto heroes = [&] { return rooms.Members()[1]->keys.At(Const::NETPLAYERHEROID); };
    EXPECT_TRUE(Await([&] { return IsLed() && heroes() == room::Value(std::vector { 1001 }); }));
}
