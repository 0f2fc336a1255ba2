/*
 * Feeds server replies into the equipment port and checks what it then holds, announces and
 * calculates. Piece() writes the JSON of one piece, and each test loads such rows before it
 * queries the port. The expected ids and levels rely on the sample tables, for instance on 30104
 * being stronger at level 1 than 30101 at level 5.
 */
#include "data/equipment/port.h"

#include "data/equipment/records.h"
#include "data/gems-items/rows.h"
#include "testing/ports.h"

namespace {

// The gem text stands for a gem, an empty slot and a closed one. `more` is inserted directly after
// the value of exp, so it must begin with a comma.
std::string Piece(int32_t id, int32_t eid, int32_t lv, int32_t position = 0, const char* more = "")
{
    return fmt::format(R"({{"id":{},"uid":7,"eid":{},"lv":{},"energy":0,"rank":0,"position":{},"gem":"40101,1,0","exp":0{}}})", id, eid, lv,
        position, more);
}

class EquipTest : public PortsTest {
protected:
    EquipPort& port = *DataPort::equip;
};

}

TEST_F(EquipTest, ARemovedPieceGoesAndAnUnknownOneNeverComes)
{
    // Only the first piece stays: the second has level 0, and the third has an eid without a
    // definition.
    Load(fmt::format(R"({{ "user_equip": [{},{},{}] }})", Piece(1, 30101, 5), Piece(2, 30102, 0), Piece(3, 99'999, 5)));
    ASSERT_EQ(port.GetAllUserEquip().size(), 1u);
    // A reply can contain the same removal under both keys.
    const std::string removal = Piece(1, 30101, 5, 0, R"(,"remove":1)");
    // {0} puts the same removal in twice; the second one meets a piece that is already gone.
    Load(fmt::format(R"({{ "updateEquips": {0}, "user_equip": [{0}] }})", removal));
    EXPECT_TRUE(port.GetAllUserEquip().empty());
}

TEST_F(EquipTest, NewThingsAreShownOnceTheMainScreenIsThere)
{
    std::vector<int32_t> shown;
    port.newEquips.ListenTo(port, [&](const std::vector<Ptr<User_equip>>& pieces, TipType) {
        for (const auto& piece : pieces)
            shown.push_back(piece->id);
    });
    Load(fmt::format(R"({{ "user_equip": {} }})", Piece(1, 30101, 5)));
    port._FightEndCheck();
    EXPECT_TRUE(shown.empty()) << "the first load of a login brings no news";
    // From here on, new pieces are announced.
    DataPort::isFirstLogin = true;
    // Piece 1 is already known, so its higher level is no news; only piece 2 is.
    Load(fmt::format(R"({{ "user_equip": [{},{}] }})", Piece(1, 30101, 6), Piece(2, 30101, 1)));
    EXPECT_EQ(shown, std::vector<int32_t> { 2 });
}

/// After a reconnection, the server sends again whatever may have been lost.
TEST_F(EquipTest, ChipsThatAreToldAgainAreNoNews)
{
    int shown = 0;
    port.newChips.ListenTo(port, [&](const std::vector<Ptr<User_equip_chip>>& chips, TipType) { shown += int(chips.size()); });
    DataPort::isFirstLogin = true;
    for (int i = 0; i < 3; ++i)
        Load(R"({ "user_equip_chip": { "id": 1, "uid": 7, "eid": 30101, "num": 500 } })");
    // Three equal replies count as one piece of news.
    EXPECT_EQ(shown, 1);
}

TEST_F(EquipTest, PiecesAreFoundByWearerAndStrength)
{
    // Piece 1 is worn by hero 1001, the other two are in the bag. Piece 3 has the highest level
    // but doesn't match the query for type and career below.
    Load(fmt::format(R"({{ "user_equip": [{},{},{}] }})", Piece(1, 30101, 5, 1001), Piece(2, 30104, 1), Piece(3, 30102, 9)));
    EXPECT_EQ(port.GetMostPowerfulEquip(1, 1, true)->id, 2);
    EXPECT_EQ(port.GetUserEquipList(1, 1, false).size(), 2u);
    EXPECT_TRUE(port.IsHasMostPowerEquipCanDress(*port.GeUserEquipByID(1)));
    EXPECT_FALSE(port.IsHasMostPowerEquipCanDress(*port.GeUserEquipByID(2)));
    EXPECT_EQ(EquipPort::GetLowLevelEquip(port.GetAllUserEquip(), 0)->id, 2);
    // The gem is in the first slot, index 0. The next line asks for a piece that doesn't exist and
    // gets -1.
    EXPECT_EQ(port.FindIndex(1, 40101), 0);
    EXPECT_EQ(port.FindIndex(9, 40101), -1);
}

TEST_F(EquipTest, ExperienceLeadsToLevelsUpToTheHighest)
{
    // With this coefficient, each point of experience costs two gold, which the check of one.gold
    // relies on.
    Load(R"({ "baseInit": { "gold_equip_coe": 2.0 } })");
    Load(fmt::format(R"({{ "user_equip": {} }})", Piece(1, 30101, 3)));
    const User_equip& piece = *port.GeUserEquipByID(1);
    const auto level = [&](int32_t lv) {
        return port.ListBaseEquipExp.First(
            [&](const Base_equip_exp& row) { return row.lv == lv && row.star == "1/6" && row.strength == "1/6"; });
    };
    // exp2 is a running total, so the difference is exactly what leads from level 3 to 4. The
    // piece starts with exp 0, so nothing is left over.
    const int32_t toNext = level(4)->exp2 - level(3)->exp2;
    const auto one = port.GetInfoAddExp(piece, toNext);
    EXPECT_EQ(one.lv, 4);
    EXPECT_EQ(one.gold, 2 * toNext);
    EXPECT_FALSE(one.isMax);
    // Far more experience than needed stops at the definition's maxlv.
    const auto all = port.GetInfoAddExp(piece, 10'000'000);
    EXPECT_TRUE(all.isMax);
    EXPECT_EQ(all.lv, piece.BaseEquip()->maxlv);
    EXPECT_EQ(port.GetInfoAddExp(piece, 0).gold, 0);
}

TEST_F(EquipTest, TheNeededMaterialGrowsWithThePlayer)
{
    const auto ball = port.ListBaseEquip.All().empty() ? nullptr : DBH().SelectFirstDB<Base_item>("base_item", "type = 6");
    ASSERT_TRUE(ball);
    // Each call sets the player's level and replaces the held number, because the item row keeps
    // the same id.
    const auto isEnough = [&](int32_t lv, int32_t held) {
        Load(fmt::format(
            R"({{ "updateUser": {{ "lv": {} }}, "user_item": {{ "id": 1, "uid": 7, "iid": {}, "num": {} }} }})", lv, ball->id, held));
        return port.IsEquipStrengthenMatEnough();
    };
    // The pairs test both sides of each boundary: 6 are enough at level 20 but not at 21, and
    // level 40 needs exactly 18, which no longer suffice at 41.
    EXPECT_TRUE(isEnough(20, 6));
    EXPECT_FALSE(isEnough(21, 6));
    EXPECT_FALSE(isEnough(40, 17));
    EXPECT_TRUE(isEnough(40, 18));
    EXPECT_FALSE(isEnough(41, 18));
}
