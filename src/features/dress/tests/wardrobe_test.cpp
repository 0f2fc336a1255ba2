#include "data/base/dataport.h"
#include "data/dress/dresstable.h"
#include "data/dress/port.h"
#include "data/dress/records.h"
#include "data/dress/rows.h"
#include "data/dress/wardrobe.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "testing/ports.h"

class Wardrobe : public PortsTest {
protected:
    Wardrobe()
    {
        AnswerRequestsOf("known");
        Enter("known");
    }
    void Ask(const char* request, const json::value& did) { SocketController::api(request, { { "did", did } }); }
    static const Base_dress& Row(int32_t did) { return *DataPort::dress->ListBaseDress.Find(did); }
    static bool Has(int32_t did)
    {
        const auto dress = DataPort::dress->GetUserDressId(did);
        return dress && dress->isgain;
    }
};

TEST_F(Wardrobe, OthersSeeWhatThePlayerWears)
{
    const DressTable own = DressTable::Of(*DataPort::user->Role());
    ASSERT_FALSE(own.held.empty() || own[DressTable::Weapon].empty()) << "the weapon has a costume, too";
    EXPECT_EQ(DressTable::Read(DataPort::user->data->dress), own);
}

TEST_F(Wardrobe, PiecesComeBeforeChips)
{
    using wardrobe::HowToUnlock;
    using wardrobe::Unlock;
    struct Case {
        int32_t did, pieces, chips;
        Unlock expected;
    };
    for (const auto& [did, pieces, chips, expected] : { Case { 231, 20, 0, Unlock::Merge }, { 231, 19, 30, Unlock::Exchange },
             { 231, 19, 29, Unlock::TooFewChips }, { 211, 0, 90, Unlock::Merge }, { 101, 99, 90, Unlock::Owned } }) {
        Load(json::object { { "user", { { "chip", chips } } },
            { "user_dress_pieces", { { "id", 900 }, { "uid", 7 }, { "did", did }, { "num", pieces } } } });
        EXPECT_EQ(HowToUnlock(Row(did)), expected) << did << " with " << pieces << " pieces and " << chips << " chips";
    }
}

TEST_F(Wardrobe, ACostumeIsMadeWornAndTakenOff)
{
    constexpr int32_t hatOfOtherRole = 102;
    client.game.Find("known").Add(
        "user_dress", { { "did", hatOfOtherRole }, { "validtime", -1 }, { "isgain", true }, { "isequip", true } });
    Ask("Dress.merge", 201);
    ASSERT_TRUE(Has(201));
    Ask("Dress.equip", 201);
    EXPECT_TRUE(DataPort::dress->GetUserDressId(201)->isequip);
    EXPECT_FALSE(DataPort::dress->GetUserDressId(101)->isequip) << "there is one hat at a time";
    EXPECT_TRUE(DataPort::dress->GetUserDressId(111)->isequip);
    EXPECT_TRUE(client.game.Find("known").Row("user_dress", hatOfOtherRole, "did").at("isequip").as_bool());
    Ask("Dress.drop", 201);
    EXPECT_FALSE(DataPort::dress->GetUserDressId(201)->isequip);

    const int64_t chips = DataPort::user->Has("chip");
    Ask("Dress.resolve_pieces", 211);
    EXPECT_EQ(DataPort::dress->GetDressPieces("211"), 0);
    EXPECT_EQ(DataPort::user->Has("chip"), chips + 8);
}

TEST_F(Wardrobe, EverythingThatIsWornCounts)
{
    const auto life = [] {
        User_dress::UpdatePerminentProperty();
        return User_dress::PerminentProperty().hp;
    };
    const float all = life();
    Ask("Dress.drop", 101);
    EXPECT_EQ(life(), all - 480);
    Ask("Dress.drop", 111);
    EXPECT_EQ(life(), all - 480 - 720);
    Ask("Dress.buy", 131); // a weapon, which the player "known" has already
    const auto entries = wardrobe::Costumes();
    const auto blade = std::ranges::find(entries, 131, &HeroUpDressUpCellVo::Did);
    ASSERT_NE(blade, entries.end());
    EXPECT_TRUE((*blade)->ud) << "it can be put on";
}

/// After a change of the role, players can have pieces for both sexes with the same name.
TEST_F(Wardrobe, OnlyTheSelectedPiecesAreTakenApart)
{
    constexpr int32_t his = 201, hers = 202;
    server::Player& player = client.game.Find("known");
    player.Add("user_dress_pieces", { { "did", hers }, { "num", 8 } });
    player.Record("user")["roleId"] = 3000;
    const int64_t chips = player.Has("chip");
    Ask("Dress.resolve_pieces", his);
    EXPECT_EQ(player.Row("user_dress_pieces", his, "did").at("num"), 0);
    EXPECT_EQ(player.Row("user_dress_pieces", hers, "did").at("num"), 8);
    EXPECT_EQ(player.Has("chip"), chips + 26);
}

/// Awards name either one costume for each sex, or a single costume.
TEST_F(Wardrobe, ACostumeThatIsWonFitsTheRoleAndComesOnce)
{
    server::Player& player = client.game.Find("known");
    const int64_t chips = player.Has("chip");
    EXPECT_EQ(player.Give("d_302_301:1"), "d_302_301:1");
    EXPECT_TRUE(player.HasRow("user_dress", 301, "did"));
    EXPECT_FALSE(player.HasRow("user_dress", 302, "did"));
    EXPECT_EQ(player.Give("d_301:1"), "chip:40");
    EXPECT_EQ(player.Has("chip"), chips + 40);
}

TEST_F(Wardrobe, WhatHasEndedGoes)
{
    Ask("Dress.buy", 113);
    ASSERT_TRUE(Has(113));
    EXPECT_TRUE(wardrobe::Ended().empty());
    const auto bought = DataPort::dress->GetUserDressId(113);
    Now(bought->validtime);
    ASSERT_EQ(wardrobe::Ended().size(), 1u);
    const auto entries = wardrobe::Costumes();
    EXPECT_EQ(std::ranges::count(entries, 113, &HeroUpDressUpCellVo::Did), 1);
    DataPort::dress->DelectDress(113);
    EXPECT_FALSE(DataPort::dress->IsContainDressId(113));
}
