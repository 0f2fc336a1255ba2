#include "data/base/search.h"
#include "data/dungeons/towerport.h"
#include "data/heroes/port.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "testing/ports.h"

namespace {

class Stable : public Component {
public:
    void Enter(Ptr<User_ride> ride) { rides.push_back(ride->rid); }
    std::vector<int32_t> rides;
};

class RidePortTest : public PortsTest {
protected:
    static void Own(const char* rows) { DataPort::ride->Load(json::parse(rows)); }
};

}
DESCRIBE(Stable)

TEST_F(RidePortTest, MountsAreFoundByTheModeThatRidesThem)
{
    const auto stable = world.Create("stable")->Add<Stable>();
    DataPort::ride->OnGetNewRide.Add(*stable, &Stable::Enter);
    Own(R"([{"id":1,"rid":11,"lv":0,"hatchTime":90,"equip":1},{"id":2,"rid":21,"lv":3,"equip":1,"equipGuild":2},
        {"id":3,"rid":12,"lv":5,"equipPig":true,"status":true},{"id":4,"rid":999,"lv":1}])");
    Own(R"({"id":2,"rid":21,"lv":4})");
    EXPECT_EQ(stable->rides, (std::vector { 11, 21, 12 }));
    const auto ridden = [](FormationType type, int32_t team = 0) {
        const auto ride = DataPort::ride->GetEquipedUserRide(type, team);
        return ride ? ride->rid : 0;
    };
    EXPECT_EQ(ridden(FormationType::NORMAL), 21) << "an egg can't be ridden";
    EXPECT_EQ(ridden(FormationType::GUILDFIGHT, 2), 21);
    EXPECT_EQ(ridden(FormationType::PIG), 12);
    EXPECT_EQ(ridden(FormationType::TOWER), 0);
    EXPECT_EQ(DataPort::ride->GetLastestUserRide(1, DataPort::ride->GetUserRides(true))->rid, 12);
    EXPECT_EQ(DataPort::ride->GetLastStatusUserRide(1, DataPort::ride->GetUserRides(true))->rid, 12);
    EXPECT_EQ(DataPort::ride->RideStep(12), 2);
}

TEST_F(RidePortTest, PiecesAreReportedWhenTheyMakeAMountThatThePlayerLacks)
{
    std::vector<int32_t> ready;
    DataPort::ride->newChips.ListenTo(*DataPort::ride, [&](const std::vector<Ptr<User_ride_chip>>& pieces, TipType) {
        for (const auto& each : pieces)
            ready.push_back(each->rfid);
    });
    Own(R"({"id":1,"rid":21,"lv":0,"hatchTime":90})");
    DataPort::ride->LoadChip(json::parse(R"([{"id":1,"uid":1,"rfid":31,"num":80}])"));
    EXPECT_TRUE(ready.empty()) << "nothing is new in the first load";
    DataPort::ride->LoadChip(json::parse(
        R"([{"id":1,"rfid":31,"num":81},{"id":2,"uid":1,"rfid":41,"num":79},{"id":3,"uid":1,"rfid":21,"num":60},{"id":9,"rfid":11,"remove":1}])"));
    DataPort::ride->LoadChip(json::parse(R"([{"id":1,"rfid":31,"num":81}])"));
    EXPECT_EQ(ready, std::vector { 31 }) << "what is told again is no news";
    EXPECT_EQ(DataPort::ride->GetChipNum(41), 79);
    EXPECT_EQ(DataPort::ride->GetAllUserChip().size(), 3u) << "what isn't there can't be removed";
}

TEST_F(RidePortTest, LevelsCostMoreAndSomeMountsAreNotForSale)
{
    Base_ride row;
    row.coin = 1;
    row.food = 2;
    row.vip = row.signId = row.firstRecharge = row.tower = -1;
    EXPECT_EQ(RidePort::GetRideNextCostCoin(row, 1), 1000);
    EXPECT_EQ(RidePort::GetRideNextCostCoin(row, 2), 2010);
    EXPECT_EQ(RidePort::GetRideNextCostFood(row, 10), 32599);
    EXPECT_TRUE(RidePort::IsCanBuyRide(row));
    row.tower = 5;
    EXPECT_FALSE(RidePort::IsCanBuyRide(row)) << "there is no tower yet";
    row.tower = -1;
    row.vip = 0;
    EXPECT_FALSE(RidePort::IsCanBuyRide(row));
}

TEST_F(RidePortTest, AMountBringsASoulThatSettlesByItself)
{
    Enter("anna");
    server::Player& anna = client.game.Find("anna");
    anna.Give("r_31:1");
    EXPECT_EQ(anna.Row("user_ride_beast", 31, "rid")["pos"], 1);
    anna.Give("rb_2:1");
    EXPECT_EQ(anna.Row("user_ride_beast", 0, "rid")["pos"], 0) << "its second place opens later";
}
