#include "data/dress/port.h"
#include "data/dress/records.h"
#include "game/singleton.h"
#include "testing/ports.h"

namespace {

class DressPortTest : public PortsTest {
protected:
    static void Own(const char* rows) { DataPort::dress->Load(json::parse(rows)); }
    static Base_dress Row(int32_t id) { return *DataPort::dress->ListBaseDress.Find(id); }
};

}

TEST_F(DressPortTest, CostumesFormSuitsAndLeaveThemWhenTheyAreDeleted)
{
    Own(R"([{"id":7,"uid":1,"did":101,"isgain":true},{"id":101,"uid":1,"did":201,"isgain":true},{"id":9,"uid":1,"did":999}])");
    EXPECT_EQ(DataPort::dress->GetUserDresses().size(), 2u) << "there is no costume 999";
    EXPECT_TRUE(DataPort::dress->GetIsCollectedUserDressSuits().empty());
    Own(R"({"id":8,"uid":1,"did":111,"isequip":true})");
    ASSERT_EQ(DataPort::dress->GetIsCollectedUserDressSuits().size(), 1u);
    const auto held = DataPort::dress->GetUserDressId(111);
    Own(R"({"id":8,"did":111,"validtime":50})");
    EXPECT_EQ(DataPort::dress->GetUserDressId(111), held);
    EXPECT_TRUE(held->isequip && held->validtime == 50);

    DataPort::dress->DelectDress(101); // ids of costumes are tried before ids of records
    EXPECT_FALSE(DataPort::dress->IsContainDressId(101));
    EXPECT_TRUE(DataPort::dress->IsContainDressId(201));
    EXPECT_TRUE(DataPort::dress->GetIsCollectedUserDressSuits().empty());
}

TEST_F(DressPortTest, AFamilyCountsItsPiecesAndItsLiveCostumes)
{
    const int32_t now = Singleton::Instance()->curServerTime();
    DataPort::dress->LoadPieces(json::parse(R"({"id":1,"did":211,"num":20})"));
    EXPECT_EQ(DataPort::dress->GetDressPieces("211"), 20);
    EXPECT_TRUE(DataPort::dress->IsReadyToMerge(Row(211)));
    EXPECT_FALSE(DataPort::dress->IsReadyToMerge(Row(213))) << "for some days only, it can't be made";

    Own(fmt::format(R"({{"id":1,"did":213,"isgain":true,"validtime":{}}})", now + 100).c_str());
    EXPECT_TRUE(DataPort::dress->IsUserHaveSameDresses(Row(211)));
    EXPECT_FALSE(DataPort::dress->IsOwnedForGood(Row(211)));
    Own(fmt::format(R"({{"id":1,"did":213,"validtime":{}}})", now - 1).c_str());
    EXPECT_FALSE(DataPort::dress->IsUserHaveSameDresses(Row(211)));
    Own(R"({"id":2,"did":211,"isgain":true,"validtime":-1})");
    EXPECT_TRUE(DataPort::dress->IsUserHaveSameDresses(Row(213)));
    EXPECT_TRUE(DataPort::dress->IsOwnedForGood(Row(213)));
}
