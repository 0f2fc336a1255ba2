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

TEST_F(GameServerTest, WorkOnThingsBringsWhatItCosts)
{
    server::Player& anna = Enter("anna", 42);
    anna.Give("e_30106:1,e_30102:1,i_1401:1");
    anna.Row("user_equip", 30106, "eid")["lv"] = 30; // The next level needs more experience than these bring.
    anna.Row("user_equip", 30101, "eid")["gem"] = "0,0,0";
    anna.Row("user_equip", 31201, "eid")["gem"] = "40101,0,0";
    const auto id = [&anna](const char* records, const char* column, int64_t value) {
        return values::TextForm(anna.Row(records, value, column).at("id"));
    };
    const std::string purses = id("user_item", "iid", 1303), part = id("user_pet_star_item", "sid", 10044),
                      hero = id("user_pet", "pid", 1002);
    AnnaBuys({
        { "Equip.UpdateLv",
            { { "id", id("user_equip", "eid", 30106) }, { "stuffid", id("user_equip", "eid", 30102) + ":1" }, { "useid", "i_1401:1" } },
            "e_30102:1", "user_equip.exp:500" },
        { "Equip.Punch", { { "id", id("user_equip", "eid", 30101) }, { "pos", 0 } }, "gold", "user_equip.gem" },
        { "Gem.Lvup", { { "equipid", id("user_equip", "eid", 31201) }, { "index", 0 }, { "num", 4 } }, "g_40101:4", "user_equip.gem" },
        { "Equip.sellEquip", { { "id", id("user_equip", "eid", 31301) }, { "issell", 1 } }, "e_31301:1", "gold" },
        { "Item.UseOne", { { "id", purses } }, "i_1303:1", "gold" },
        { "Item.UseMax", { { "id", purses } }, "i_1303", "gold" },
        { "PetSatrRefine.refine", { { "tid", part }, { "lucky_stone", 0 } }, "soul", "user_pet_star_item.refine_lv:1" },
        { "PetSatrRefine.resolve", { { "tid", part } }, "si_10044:1", "soul" },
        { "Composite.Composite", { { "type", "0" }, { "sub", fmt::format("{0},{0},{0},{0}", hero) } }, "gold", "user_pet.card:-3" },
    });
}
