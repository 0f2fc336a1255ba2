#include "data/activities/records.h"
#include "data/base/rows.h"
#include "data/dots/redmessage.h"
#include "data/gems-items/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/afford.h"
#include "data/shop/drawport.h"
#include "data/shop/prompts.h"
#include "data/shop/records.h"
#include "data/shop/vipport.h"
#include "features/shop/model/actionget.h"
#include "features/shop/model/renewaction.h"
#include "features/shop/screens/tipbuy.h"
#include "testing/ports.h"
#include "ui/common/notices/tipport.h"

TEST_F(PortsTest, ADrawIsFreeWhenItsTimeHasRunOut)
{
    const auto load = [](int32_t hero, int32_t equip) {
        const int32_t now = Singleton::Instance()->curServerTime();
        Load(json::object { { "user_box",
            { { "id", 1 }, { "uid", 7 }, { "oneET", now + hero }, { "equipOneET", now + equip }, { "pokedexET", now + 900 },
                { "num", 0 } } } });
    };
    DataPort::redMessage->init();
    load(5, -20);
    EXPECT_FALSE(DataPort::box->IsHeroFree());
    EXPECT_TRUE(DataPort::box->IsEquipFree());
    client.Pass(2);
    load(60, 60); // the free draw was used, and the new wait is longer than the first one
    EXPECT_FALSE(DataPort::box->IsEquipFree());
    client.Pass(10);
    EXPECT_FALSE(DataPort::box->IsHeroFree());
    EXPECT_NEAR(DataPort::box->GetUser()->oneET, 50, 1);
    client.Pass(55);
    EXPECT_TRUE(DataPort::box->IsHeroFree());
    EXPECT_TRUE(DataPort::redMessage->IsRed("card/equip"));
}

TEST_F(PortsTest, FreeStaminaComesWithThePlayersRecord)
{
    Load(R"({ "user": { "uid": 8, "lv": 3, "actGet": "1,,0", "actGetTime": 5 } })");
    EXPECT_EQ(DataPort::actionGet->userActivityAction->status, (std::vector<std::string> { "1", "0" }));
    Load(R"({ "updateUser": { "lv": 4 } })");
    EXPECT_EQ(DataPort::actionGet->userActivityAction->lastTime, 5);
}

TEST(FreeStamina, IsAskedForAgainAtEachBoundary)
{
    const std::vector<int32_t> moments { 5, 43'205, 50'405, 86'400 };
    EXPECT_EQ(ReNewBuyAction::IntervalAt(moments, 5), -1);
    EXPECT_EQ(ReNewBuyAction::IntervalAt(moments, 43'205), 0);
    EXPECT_EQ(ReNewBuyAction::IntervalAt(moments, 43'206), 1);
    EXPECT_EQ(ReNewBuyAction::IntervalAt(moments, 60'000), 2);
}

TEST_F(PortsTest, StaminaIsOfferedAtTodaysPriceUntilTheVipLevelAllowsNoMore)
{
    Enter("known");
    AnswerRequestsOf("known");
    const int32_t most = AddAction::GetTotalAddAction(DataPort::user->data->vip);
    for (const int32_t bought : { 0, most }) {
        DataPort::user->data->numAddAction = bought;
        asked.clear();
        AddAction::Ask();
        client.Pass(0.5);
        client.ui->Click("btnEnter");
        client.Pass(0.5);
        EXPECT_EQ(asked.starts_with("Main.addAction"), bought < most) << bought;
    }
}

TEST_F(PortsTest, TheVipLevelFollowsWhatWasCharged)
{
    // The VIP levels begin at 0, 60, 300, 680 pearls and so on.
    for (const auto& [charged, lv] :
        { std::pair(0, 0), std::pair(59, 0), std::pair(60, 1), std::pair(679, 2), std::pair(680, 3), std::pair(2'000'000'000, 15) }) {
        DataPort::user->data->spartotal = charged;
        EXPECT_EQ(DataPort::vip->VipLv(), lv) << charged;
    }
    DataPort::user->data->spartotal = 300;
    for (const auto& [taken, isWaiting] : { std::pair("1,0,0", true), std::pair("1,1,0", false), std::pair("0", false) }) {
        Load(json::object { { "user_vip", { { "id", 1 }, { "uid", 7 }, { "isGet", taken }, { "dailyGet", false } } } });
        EXPECT_EQ(DataPort::vip->CanReceiveAwards(), isWaiting) << taken;
    }
}

TEST_F(PortsTest, NobodyPaysPearlsForWhatIsInTheBag)
{
    // Otherwise players could buy and sell the same item again and again, and win all prizes for spending pearls.
    for (const auto& item : Rows<Base_item>().All())
        EXPECT_FALSE(item->price.starts_with("spar:")) << item->id;
}

namespace {

/// Tests of the buy dialog, which opens in town.
class BuyTest : public PortsTest {
protected:
    BuyTest()
    {
        AnswerRequestsOf("known");
        Enter("known");
    }

    void Click(std::string_view id)
    {
        client.ui->Click(id);
        client.Pass(0.3);
    }
};

}

TEST_F(BuyTest, EachPriceIsPaidInItsOwnCurrency)
{
    DataPort::user->data->gold = 100;
    DataPort::user->data->spar = 5;
    EXPECT_TRUE(Afford("gold", 100));
    EXPECT_FALSE(Afford("gold", 101));
    EXPECT_TRUE(Afford("spar", 5));
    EXPECT_FALSE(Afford("spar", 6));
}

TEST_F(BuyTest, ThePriceFollowsTheCountAndOnlyWhoCanPayBuys)
{
    bool isBought = false;
    const auto offer = New<TipBuyVo>();
    offer->price = 7.5;
    offer->baseId = 7;
    offer->onSuccess = [&] { isBought = true; };
    offer->originData = std::string("i_1218:1");
    TipPort::ViewBuy(offer);
    client.Pass(0.5);
    for (const bool isMore : { false, true })
        client.ui->Find("TipBuy")->object->Find<TipBuy>()->OnUpdataNum(isMore);
    EXPECT_EQ(client.ui->TextOf("TipBuy/txtPrice"), "15") << "nobody buys less than one";
    for (const auto& [count, up, down] :
        { std::tuple(1, 10, 1), std::tuple(10, 20, 1), std::tuple(15, 20, 10), std::tuple(95, 99, 90), std::tuple(99, 99, 90) }) {
        EXPECT_EQ(TipBuy::getNumFormat(count, true), up) << count;
        EXPECT_EQ(TipBuy::getNumFormat(count, false), down) << count;
    }
    DataPort::user->data->spar = 14;
    asked.clear();
    Click("TipBuy/btnEnter");
    EXPECT_TRUE(client.ui->Find("TipDialog")) << "an offer to get more pearls";
    EXPECT_EQ(asked, "");
    Click("TipDialog/btnCancel");
    DataPort::user->data->spar = 500;
    Click("TipBuy/btnEnter");
    EXPECT_EQ(asked, R"(Item.BuyItem {"iid":7,"num":2,"tableType":2})");
    EXPECT_TRUE(isBought);
    EXPECT_FALSE(client.ui->Find("TipBuy"));
}
