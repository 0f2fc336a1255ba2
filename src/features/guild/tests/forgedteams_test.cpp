#include "battle/net/roomteam.h"
#include "battle/net/tests/forgedmatch.h"
#include "features/guild/server/guilds.h"

namespace {

/// Founds the guilds of a test when their first members join. They must exist: the game server would remove the players from any other on
/// the next day.
int64_t EnterGuild(std::map<int32_t, int64_t>& founded, server::Player& player, int32_t number)
{
    const auto [guild, isNew] = founded.try_emplace(number);
    if (isNew)
        guild->second = guilds::Guild::Found(player, { { "name", fmt::format("guild {}", number) } }).Id();
    else
        guilds::Guild::ById(player, guild->second).Join(player);
    return guild->second;
}

/// A match of teams that come from guilds.
class ForgedTeamMatch : public ForgedMatch {
protected:
    ForgedTeamMatch()
        : ForgedMatch([founded = std::map<int32_t, int64_t>()](
                          server::Player& player, int32_t guild) mutable { return EnterGuild(founded, player, guild); })
    {
    }
};

}

/// The master of a room could call a battle server before the other side is complete, and let a friend join at the last moment.
TEST_F(ForgedTeamMatch, HasTwoSidesThatAreAlike)
{
    struct Match {
        const char* lobby;
        uint8_t places;
        std::vector<int32_t> guilds; // of the other players
        size_t left; // members who are left, including the battle server
    };
    const std::string friendly = "late";
    Other(friendly, 5);
    for (const Match& match : { Match { "Matching", 5, { 5, 6, 6 }, 5 }, Match { "GuildMatching", 6, { 5, 5, 6 }, 4 } }) {
        rooms.Create("", { { .places = match.places, .keepsAway = 60'000 }, {}, { "-99999" }, room::Lobby { match.lobby, 2 } });
        ASSERT_TRUE(Await([&] { return rooms.IsInRoom(); }));
        const std::string name = rooms.Current()->name;
        for (size_t i = 0; i < match.guilds.size(); ++i) {
            EXPECT_EQ(CallBattleServer(), "a battle against others needs others");
            Other(fmt::format("{}{}", match.lobby, i), match.guilds[i]).Join(name);
            ASSERT_TRUE(Await([&] { return rooms.Members().size() == i + 2; }));
        }
        std::vector<std::string> all;
        std::ranges::transform(rooms.Members(), std::back_inserter(all), &room::Player::user);
        rooms.SetPlayer({ { RoomTeam::Key, all } });
        for (const auto& [account, player] : others)
            player->rooms.SetPlayer({ { RoomTeam::Key, all } });
        EXPECT_EQ(CallBattleServer(), "");
        ASSERT_TRUE(Await([&] { return IsLed(); }));
        others[friendly]->rooms.Join(name);
        const auto onSide = [this](int32_t side) {
            return std::ranges::count_if(rooms.Members(), [side](const Ptr<room::Player>& player) {
                const room::Value* camp = player->keys.Find(ConstUtility::NETPLAYERCAMP);
                return player->user != room::BattleServerUser && camp && camp->As(-1) == side;
            });
        };
        EXPECT_TRUE(Await([&] { return rooms.Members().size() == match.left && onSide(1) > 0; }))
            << match.lobby << ", " << rooms.Members().size() << " members";
        EXPECT_EQ(onSide(0), 2) << match.lobby;
        EXPECT_FALSE(others[friendly]->rooms.IsInRoom()) << match.lobby;
        rooms.Leave(Leaving::ForGood);
        ASSERT_TRUE(Await([&] { return !rooms.IsInRoom(); }));
    }
}

/// A stranger from the same guild could take the place of a teammate who comes a moment later, and so end each search.
TEST_F(ForgedTeamMatch, LeavesTeamsTogether)
{
    rooms.Create("", { { .places = 6, .keepsAway = 60'000 }, {}, { "-99999" }, room::Lobby { "GuildMatching", 2 } });
    ASSERT_TRUE(Await([&] { return rooms.IsInRoom(); }));
    const std::string name = rooms.Current()->name;
    const auto join = [&](const std::string& account, int32_t guild, const std::vector<std::string>& accounts) {
        std::vector<std::string> team;
        for (const std::string& each : accounts)
            team.push_back(std::to_string(client.game.Find(each).Uid()));
        Rooms& of = account == "known" ? rooms : Other(account, guild);
        of.SetPlayer({ { RoomTeam::Key, team } });
        of.Join(name);
        ASSERT_TRUE(Await([&] { return of.IsInRoom(); })) << account;
    };
    join("known", 5, { "known", "anna" });
    join("cheat", 5, { "known", "cheat" });
    join("anna", 5, { "known", "anna" });
    join("rival", 6, { "rival", "other" });
    join("other", 6, { "rival", "other" });
    EXPECT_EQ(CallBattleServer(), "");
    EXPECT_TRUE(Await([&] { return IsLed() && !others["cheat"]->rooms.IsInRoom(); }));
    EXPECT_TRUE(Await([&] { return rooms.Members().size() == 5; }));
    for (const char* honest : { "anna", "rival", "other" })
        EXPECT_TRUE(others[honest]->rooms.IsInRoom()) << honest;
}

/// Otherwise the player who has created the room in which two teams meet could have one of them sent away, and fight the other one alone.
TEST_F(ForgedTeamMatch, KeepsNoTeamsFromEachOther)
{
    rooms.Create("", { { .places = 6, .keepsAway = 60'000 }, {}, { "-99999" }, room::Lobby { "GuildMatching", 2 } });
    ASSERT_TRUE(Await([&] { return rooms.IsInRoom(); }));
    const std::string name = rooms.Current()->name;
    for (const auto& [account, mate, guild] :
        { std::tuple("anna", "clara", 6), { "clara", "anna", 6 }, { "rival", "other", 7 }, { "other", "rival", 7 } }) {
        Rooms& of = Other(account, guild);
        std::vector<std::string> team;
        for (const char* each : { account, mate })
            team.push_back(std::to_string(client.game.Find(each).Uid()));
        of.SetPlayer({ { RoomTeam::Key, team } });
        of.Join(name);
        ASSERT_TRUE(Await([&] { return of.IsInRoom(); })) << account;
    }
    EXPECT_EQ(CallBattleServer(), "");
    EXPECT_TRUE(Await([&] { return !rooms.IsInRoom(); }));
    for (const auto& [account, player] : others)
        EXPECT_TRUE(player->rooms.IsInRoom()) << account;
}
