#include "servers/tests/gametest.h"

/// Players get gems back whenever the equipment that contains them is used up.
TEST_F(GameServerTest, GemsOutliveTheEquipmentThatTheyAreSetInto)
{
    game->Ask("known", "Main.test", {});
    server::Player& player = game->Find("known");
    player.Record("user")["gold"] = 10'000'000;
    player.Give("e_30101:4");
    std::vector<int64_t> pieces;
    for (json::value& piece : player.Rows("user_equip"))
        if (piece.at("eid") == 30101 && piece.at("position") == 0) {
            piece.as_object()["gem"] = "1,40108,0";
            pieces.push_back(piece.at("id").as_int64());
        }
    ASSERT_GE(pieces.size(), 4u);
    const int64_t before = player.Has("g_40108");
    const struct {
        const char* request;
        json::object wish;
    } ways[] { { "Equip.sellEquip", { { "id", pieces[0] }, { "issell", 1 } } },
        { "Equip.UpdateLv", { { "id", pieces[3] }, { "stuffid", fmt::format("{}:1", pieces[1]) } } },
        { "Composite.Decomposite", { { "type", "0" }, { "sub", fmt::format("ue_{}:1", pieces[2]) } } } };
    int64_t freed = 0;
    for (const auto& [request, wish] : ways) {
        game->Ask("known", request, wish);
        EXPECT_EQ(player.Has("g_40108"), before + ++freed) << request;
    }
}
