#include "servers/tests/gametest.h"

using server::Player;

/// Tests of the local server's requests for mounts.
class Stable : public GameServerTest {
protected:
    Stable()
        : player(Enter())
    {
    }
    Player& Enter()
    {
        game->Ask("known", "Main.test", {});
        return game->Find("known");
    }
    json::object Ask(const char* request, int64_t rid) { return game->Ask("known", request, { { "rid", rid } }).reply; }
    void Has(const char* currency, int64_t amount) { player.Record("user")[currency] = amount; }

    Player& player;
};

TEST_F(Stable, AMealThatCantBePaidForIsNotTaken)
{
    constexpr int64_t pony = 11, plenty = 100'000;
    Has("food", plenty);
    Has("gold", plenty);
    Ask("Ride.LvUp", pony);
    const int64_t food = plenty - player.Has("food"), gold = plenty - player.Has("gold");
    ASSERT_GT(food, 0);
    Has("food", plenty);
    Has("gold", 2 * gold + 1);
    Ask("Ride.cLvUp", pony); // three more meals would reach the next level, but the gold is enough for two
    EXPECT_EQ(player.Has("gold"), 1);
    EXPECT_EQ(player.Has("food"), plenty - 2 * food);
}

TEST_F(Stable, ANewFormTakesOverWhileTheEarlierOneStaysInTheCollection)
{
    constexpr int64_t pony = 11, grown = 12;
    player.Row("user_ride", pony, "rid")["lv"] = 40;
    player.Give("i_1011:99");
    const auto souls = [&](int64_t rid) {
        return std::ranges::count_if(player.Rows("user_ride_beast"), [rid](const json::value& soul) { return soul.at("rid") == rid; });
    };
    const auto carried = souls(pony);
    ASSERT_GT(carried, 0);
    Ask("Ride.RankUp", pony);
    ASSERT_TRUE(player.HasRow("user_ride", grown, "rid"));
    EXPECT_EQ(player.Row("user_ride", grown, "rid")["equip"], 1);
    EXPECT_EQ(player.Row("user_ride", pony, "rid")["equip"], 0);
    EXPECT_EQ(souls(grown), carried);

    player.Row("user_ride_chip", pony, "rfid")["num"] = 200;
    const int64_t pieces = player.Has("rf_11");
    EXPECT_TRUE(Ask("Ride.rideSynthetic", pony).contains("err1"));
    EXPECT_EQ(player.Has("rf_11"), pieces);
    for (const char* useless : { "r_11:1", "rf_11:5" })
        EXPECT_TRUE(player.Give(useless).starts_with("food:")) << useless;
}

TEST_F(Stable, PiecesOfAMountThatIsBoughtBecomeFood)
{
    constexpr int64_t boar = 41;
    player.Give("rf_41:7");
    Has("spar", 10'000);
    const int64_t food = player.Has("food");
    EXPECT_EQ(Ask("Ride.Buy", boar).at("addWards"), "food:350");
    ASSERT_TRUE(player.HasRow("user_ride", boar, "rid"));
    EXPECT_EQ(player.Has("rf_41"), 0);
    EXPECT_EQ(player.Has("food"), food + 7 * 50);
}
