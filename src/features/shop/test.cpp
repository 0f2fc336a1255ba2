#include "boxbag.h"
#include "data/ports/user.h"
#include "data/records/shop.h"
#include "data/records/user.h"
#include "features/red-dots/redmessage.h"
#include "testing/ports.h"
#include "vipport.h"

namespace {

class MarkListener : public Component {
public:
    void OnUpdate(const std::string& mark) { heard += mark + " "; }

    std::string heard;
};

}
DESCRIBE(MarkListener)

TEST_F(PortsTest, ADrawIsFreeWhenItsTimeHasRunOut)
{
    const auto listener = world.Create("Marks")->Add<MarkListener>();
    const auto load = [](int32_t hero, int32_t equip) {
        const int32_t now = Singleton::Instance()->curServerTime();
        Load(json::object { { "user_box", { { "id", 1 }, { "uid", 7 }, { "oneET", now + hero }, { "equipOneET", now + equip }, { "pokedexET", now + 900 }, { "num", 0 } } } });
    };
    DataPort::redMessage->onUpdate.Add(*listener, &MarkListener::OnUpdate);
    load(5, -20);
    EXPECT_FALSE(DataPort::box->IsHeroFree());
    EXPECT_TRUE(DataPort::box->IsEquipFree());
    client.Pass(2);
    load(60, 60); // it was used, and takes longer than the first count
    EXPECT_FALSE(DataPort::box->IsEquipFree());
    client.Pass(10);
    EXPECT_FALSE(DataPort::box->IsHeroFree());
    EXPECT_NEAR(DataPort::box->GetUser()->oneET, 50, 1);
    listener->heard.clear();
    client.Pass(55);
    EXPECT_TRUE(DataPort::box->IsHeroFree());
    EXPECT_EQ(listener->heard, "card/hero card card/equip card ");
}

TEST_F(PortsTest, TheVipLevelFollowsWhatWasCharged)
{
    // The levels begin at 0, 60, 300, 680 and so on.
    for (const auto& [charged, lv] : { std::pair(0, 0), std::pair(59, 0), std::pair(60, 1), std::pair(679, 2), std::pair(680, 3), std::pair(2'000'000'000, 15) }) {
        DataPort::user->data->spartotal = charged;
        EXPECT_EQ(DataPort::vip->VipLv(), lv) << charged;
    }
    DataPort::user->data->spartotal = 300;
    for (const auto& [taken, isWaiting] : { std::pair("1,0,0", true), std::pair("1,1,0", false), std::pair("0", false) }) {
        Load(json::object { { "user_vip", { { "id", 1 }, { "uid", 7 }, { "isGet", taken }, { "dailyGet", false } } } });
        EXPECT_EQ(DataPort::vip->CanReceiveAwards(), isWaiting) << taken;
    }
}
