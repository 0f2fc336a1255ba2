#include "servers/groups.h"

#include "features/social/server/people.h"
#include "servers/tests/gametest.h"

namespace {

/// A world whose first players are friends. Then somebody has made accounts for weeks, before another friend comes.
class Groups : public GameServerTest {
protected:
    static constexpr int early = 31, many = 40;

    Groups()
    {
        std::vector<server::Archive::Entry> rows;
        for (int i = 1; i <= early + many + 1; ++i) {
            const std::string name = i > early + many ? "clara" : fmt::format("player{}", i), number = std::to_string(10'000 + i);
            const json::object row { { "player", name }, { "name", name }, { "openid", number }, { "salt", "" }, { "password", "" },
                { "sessionkey", "" }, { "mobile", "" }, { "email", "" }, { "visitor", false } };
            rows.push_back({ 0, server::Archive::Account, number, json::serialize(row) });
        }
        game->Keeper()->Write(rows);
        accounts.emplace(game->Keeper());
    }

    std::string Of(const std::string& player) { return server::Groups(*accounts, *game).Of(player); }
    static std::string Late(int i) { return fmt::format("player{}", early + i); }
    void Befriend(const std::string& one, const std::string& other) { social::MakeFriends(Enter(one), Enter(other)); }
    void Part(const std::string& one, const std::string& other) { social::EndFriendship(game->Find(one), game->Find(other)); }

    std::optional<server::Accounts> accounts;
};

}

TEST_F(Groups, KeepFriendsOfEarlyPlayersApartFromAccountsThatAreAsNew)
{
    const std::string crowd = Of("clara");
    EXPECT_EQ(Of(Late(many)), crowd);
    EXPECT_NE(Of("player9"), crowd);
    const std::string before = Of("player9");
    Befriend(Late(many), "clara");
    EXPECT_EQ(Of("clara"), crowd) << "anybody can have late friends";
    Befriend("player9", "clara");
    const std::string apart = Of("clara");
    EXPECT_NE(apart, crowd);
    EXPECT_EQ(Of(Late(many)), crowd) << "a friend's friend";
    EXPECT_EQ(Of("player9"), before);
    EXPECT_NE(apart, before) << "an early player shares with nobody who comes later";

    Restart();
    EXPECT_EQ(Of("clara"), apart);
    Part("player9", "clara");
    EXPECT_EQ(Of("clara"), crowd);
    Befriend("player9@2", "clara@2");
    EXPECT_EQ(Of("clara"), apart) << "on another server";
}

TEST_F(Groups, KeepWhomTheHostInvitesApart)
{
    const std::string crowd = Of("clara");
    accounts->Renew("clara", "from the host");
    accounts.emplace(game->Keeper());
    EXPECT_NE(Of("clara"), crowd);
    EXPECT_EQ(Of(Late(many)), crowd);
}

/// One of the early players has made all the others, and honest ones accept whoever asks.
TEST_F(Groups, LetNobodyBringHundreds)
{
    for (int i = 1; i <= 20; ++i) {
        Befriend("player9", Late(i));
        Befriend("player10", Late(i));
    }
    for (const char* each : { "player9", "player10", "player11" })
        Befriend(each, "clara");
    const auto apart = [&] {
        int count = 0;
        for (int i = 1; i <= many; ++i)
            count += Of(Late(i)).ends_with("friends");
        return count;
    };
    const std::string crowd = Of(Late(many));
    EXPECT_EQ(apart(), 10);
    EXPECT_NE(Of("clara"), crowd);
    Part("player11", "clara");
    EXPECT_EQ(Of("clara"), crowd);
    for (const char* each : { "player10", "clara" })
        game->Find(each).Record("user")["gid"] = 7;
    EXPECT_NE(Of("clara"), crowd) << "they are in one guild";
    game->Find("clara").Record("user")["gid"] = 0;
    EXPECT_EQ(Of("clara"), crowd);
    for (int i = 1; i <= 16; ++i)
        Part("player10", Late(i));
    EXPECT_NE(Of("clara"), crowd) << "whom an early player drops leaves the place to others";
}
