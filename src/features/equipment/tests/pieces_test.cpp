#include "data/base/dbhandle.h"
#include "data/equipment/rows.h"
#include "data/gems-items/rows.h"
#include "data/heroes/rows.h"
#include "data/skills/rows.h"
#include "platform/values/lists.h"
#include "servers/tests/gametest.h"

namespace {

using server::Player;

class PiecesTest : public GameServerTest {
protected:
    /// Gives the player a spare sword with a gem in its first socket.
    static json::object& Sword(Player& player)
    {
        player.Give("e_30104:1");
        json::object& piece = player.Rows("user_equip").back().as_object();
        piece["gem"] = "40101,1,0";
        return piece;
    }
};

}

TEST_F(PiecesTest, GemsOfPiecesThatAreUsedUpComeBack)
{
    Player& anna = Enter("anna");
    const int64_t before = anna.Has("g_40101");
    const int64_t sword = Sword(anna).at("id").as_int64();
    EXPECT_FALSE(IsRefused("anna", "Composite.Decomposite", { { "sub", fmt::format("ue_{}:1", sword) } }));
    EXPECT_EQ(anna.Has("g_40101"), before + 1);
    Sword(anna);
    anna.Take("e_30104:1"); // an evolution uses up pieces in the same way
    EXPECT_EQ(anna.Has("g_40101"), before + 2);
}

/// After an evolution, players can still choose attributes from a recast that they have paid for.
TEST_F(PiecesTest, ARecastOutlivesAnEvolution)
{
    Player& anna = Enter("anna");
    json::object& piece = Sword(anna);
    const int64_t id = piece.at("id").as_int64();
    const auto row = DBH().GetBaseData<Base_equip>(30104);
    piece["lv"] = row->maxlv;
    anna.Give("gold:1000000,spar:1000," + row->cost);
    ASSERT_FALSE(IsRefused("anna", "Equip.Recast", { { "id", id }, { "lock", "" } }));
    const std::string pending(anna.Row("user_equip", id)["growthnew"].as_string());
    ASSERT_FALSE(IsRefused("anna", "Equip.RiseLv", { { "id", id } }));
    EXPECT_TRUE(anna.Row("user_equip", id)["growthnew"].as_string().starts_with(pending));
    EXPECT_FALSE(IsRefused("anna", "Equip.updateGrowth", { { "id", id }, { "type", 1 } }));
}

/// Weapons have a skill from the fourth quality on.
TEST_F(PiecesTest, AnEvolvedWeaponHasASkillThatCanRise)
{
    Player& anna = Enter("anna");
    const auto row = DBH().GetBaseData<Base_equip>(30103);
    anna.Give("e_30103:1");
    json::object& piece = anna.Rows("user_equip").back().as_object();
    const int64_t id = piece.at("id").as_int64();
    piece["lv"] = row->maxlv;
    anna.Give(row->cost);
    ASSERT_FALSE(IsRefused("anna", "Equip.RiseLv", { { "id", id } }));
    EXPECT_TRUE(anna.HasRow("user_equip_book", row->evo_id, "eid"));
    const auto first = DBH().SelectFirstDB<Base_wskill_lvup>("base_wskill_lvup", "id = 31001 and lv = 1");
    anna.Give(first->skillCost + "," + first->Resource(1001));
    EXPECT_TRUE(IsRefused("anna", "Skill.UpdateWeapenSkillLv", { { "id", id }, { "esid", 31002 } })); // the skill of another weapon
    EXPECT_FALSE(IsRefused("anna", "Skill.UpdateWeapenSkillLv", { { "id", id }, { "esid", 31001 } }));
    EXPECT_EQ(anna.Row("user_equip", id)["skillLv"], 2);
}

/// Older servers evolved weapons without giving them a skill.
TEST_F(PiecesTest, WeaponsThatEvolvedEarlierGetTheirSkillAtTheNextLogin)
{
    Player& anna = Enter("anna");
    anna.Give("e_30104:1");
    const int64_t id = anna.Rows("user_equip").back().at("id").as_int64();
    anna.Row("user_equip", id)["skillLv"] = 0;
    json::array& taken = anna.Notes("server")["shares"].as_array();
    taken.erase(std::ranges::find(taken, json::value("equipmentevolved")));
    Ask("anna", "Main.test"); // saves the changed records
    Restart();
    Player& again = Enter("anna");
    EXPECT_EQ(again.Row("user_equip", id)["skillLv"], 1);
}

TEST_F(PiecesTest, TheLeastStrengthenedPieceIsUsedUpFirst)
{
    Player& anna = Enter("anna");
    anna.Give("e_30105:2");
    json::array& pieces = anna.Rows("user_equip");
    pieces.at(pieces.size() - 2).as_object()["lv"] = 9;
    anna.Take("e_30105:1");
    EXPECT_FALSE(pieces.at(pieces.size() - 2).as_object().contains("remove"));
    EXPECT_TRUE(pieces.back().as_object().contains("remove"));
}

/// The number of pieces is limited: with a hundred thousand of them, each request would take seconds, and all other players would have to
/// wait.
TEST_F(PiecesTest, WhoeverHasThousandsGetsThePriceOfFurtherOnes)
{
    Player& anna = Enter("anna");
    anna.Give("e_30105:3000");
    const size_t pieces = anna.Rows("user_equip").size();
    const int64_t gold = anna.Has("gold");
    EXPECT_EQ(anna.Give("e_30105:2"), "gold:8000,i_1401:10");
    EXPECT_EQ(anna.Rows("user_equip").size(), pieces);
    EXPECT_EQ(anna.Has("gold"), gold + 8000);
    anna.Give("i_1218:1");
    EXPECT_TRUE(IsRefused("anna", "Box.pump", { { "type", 1 }, { "num", 1 } })) << "a draw would show a piece";
    EXPECT_EQ(anna.Has("i_1218"), 1);
    anna.Give("i_706001:10,ef_30101:10");
    EXPECT_TRUE(IsRefused("anna", "Composite.SynthesisEquip", { { "iid", 706001 } })) << "the fragments are worth more than the price";
    EXPECT_TRUE(IsRefused("anna", "Composite.SynthesisEquip", { { "eid", 30101 } }));
    EXPECT_EQ(anna.Has("i_706001"), 10);
    EXPECT_EQ(anna.Has("ef_30101"), 10);
    std::string melted;
    for (size_t i = anna.Rows("user_equip").size() - 2'999; i > 0; --i)
        melted += fmt::format("ue_{}:1,", anna.Rows("user_equip").at(anna.Rows("user_equip").size() - i).at("id").to_number<int64_t>());
    EXPECT_FALSE(IsRefused("anna", "Composite.Decomposite", { { "sub", melted } }));
    EXPECT_FALSE(IsRefused("anna", "Box.pump", { { "type", 1 }, { "num", 1 } })) << "as the refusal said";
}

TEST_F(PiecesTest, WhetstonesMeltIntoDustAndLuckAddsToIt)
{
    Player& anna = Enter("anna");
    anna.Give("i_1123:4,i_1401:4");
    const int64_t dust = anna.Has("i_1221"), chips = anna.Has("i_1401");
    EXPECT_FALSE(IsRefused("anna", "Composite.Decomposite", { { "sub", "i_1123:1,i_1123:1,i_1123:1,i_1123:1" } }));
    EXPECT_EQ(anna.Has("i_1221"), dust + 4 * 3 + 6) << "of quality 3, with 60 points of luck";
    EXPECT_EQ(anna.Has("i_1123"), 0);
    EXPECT_TRUE(IsRefused("anna", "Composite.Decomposite", { { "sub", "i_1401:1" } })) << "chips strengthen everything";
    EXPECT_EQ(anna.Has("i_1401"), chips);
}

TEST_F(PiecesTest, PointsSoulAndTheLevelOfWishesBringMore)
{
    Player& anna = Enter("anna");
    anna.Record("user_artifact_wish")["lv"] = 6; // 25% more
    // The six points give 20% more, and the soul's level another 50% of the result.
    anna.Add("user_artifact", { { "aid", 1 }, { "lv", 1 }, { "spec", "2,2,2,2,2,2,0,0" }, { "soul", 0 }, { "slv", 10 }, { "luck", 0 } });
    anna.Add("user_artifact_wish_log", { { "aid", 12 }, { "endTime", 0 }, { "isGet", 0 } });
    const int64_t dust = anna.Has("i_1221");
    ASSERT_FALSE(IsRefused("anna", "Artifact.artifact_wish_award", { { "aid", "12" } }));
    EXPECT_EQ(anna.Has("i_1221"), dust + 90) << "instead of 40";
}

/// Combining four hero cards always gives a hero card: there is a hero of each quality that can be the result.
TEST_F(PiecesTest, TheFurnaceKeepsItsPromises)
{
    const auto hasHeroes = [](int32_t quality) {
        return bool(DBH().SelectFirstDB<Base_pet>("base_pet", "lead = 0 and isShow = 1 and quality = ?", {}, { quality }));
    };
    for (const auto& row : DBH().SelectDB<Base_composite>("base_composite", "type = 0"))
        for (const int32_t quality : values::Numbers(row->generate_q))
            EXPECT_TRUE(!hasHeroes(row->need_q) || hasHeroes(quality)) << row->need_q << " becomes " << quality;
}
