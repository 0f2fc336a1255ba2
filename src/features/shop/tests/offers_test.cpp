#include "core/awards.h"
#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/gems-items/rows.h"
#include "data/heroes/rows.h"
#include "data/player/rows.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/tests/gametest.h"

using server::Player;
using OffersTest = GameServerTest;

TEST_F(OffersTest, EverybodyGetsGiftPacksAgainAndAgain)
{
    Enter("anna");
    const auto packs = [&] { return Ask("anna", "RechargeGift.GetData")["user_charge_gift"].as_array(); };
    const json::value first = packs().at(0).at("gid");
    ASSERT_EQ(packs().size(), 2u);
    Ask("anna", "RechargeGift.TestBuy", { { "gid", first } });
    EXPECT_EQ(packs().size(), 1u);
    now += 3 * 86'400;
    ASSERT_EQ(packs().size(), 2u);
    EXPECT_NE(packs().at(0).at("gid"), first) << "other ones come first";
}

TEST_F(OffersTest, APackThatWasPaidInMoneyCountsAsAPurchase)
{
    Player& anna = Enter("anna");
    EXPECT_TRUE(IsRefused("anna", "Recharge.GetFirstChargeAwards"));
    const int64_t before = anna.Has("spar");
    Ask("anna", "RechargeGift.TestBuy", { { "gid", 1 } });
    EXPECT_EQ(anna.Has("spar"), before + 200);
    EXPECT_EQ(anna.Has("vip"), 1);
    EXPECT_FALSE(IsRefused("anna", "Recharge.GetFirstChargeAwards"));
}

TEST_F(OffersTest, APurseThatFillsDayByDayPaysForPurchases)
{
    constexpr int64_t handful = 1, pouch = 2, starter = 9;
    Player& anna = Enter("anna");
    const auto isSold = [&](int64_t offer) {
        const int64_t before = anna.Has("spar");
        const bool isRefused = Ask("anna", "Recharge.RechargeRMB", { { "id", offer } }).contains("err");
        EXPECT_EQ(anna.Has("spar") == before, isRefused);
        return !isRefused;
    };
    EXPECT_TRUE(isSold(pouch));
    EXPECT_FALSE(isSold(handful));
    now += 86'400;
    EXPECT_TRUE(isSold(handful));
    EXPECT_FALSE(isSold(handful));
    now += 3'000 * 86'400;
    Ask("anna", "Main.socket_hold_link");
    EXPECT_LT(values::LongIn(anna.Record("user_purse"), "cents"), 11'000) << "the machine's clock was wrong before";
    anna.Record("user_purse").clear(); // as after the host could rescue only a part of a damaged file
    EXPECT_TRUE(IsRefused("anna", "Recharge.RechargeRMB", { { "id", starter } })) << "this has more pearls, but only for a first purchase";
    EXPECT_TRUE(isSold(pouch));
}

TEST_F(OffersTest, TheCostumeOfferComesWithItsLevel)
{
    Player& anna = Enter("anna");
    EXPECT_FALSE(Ask("anna", "RechargeGift.GetData").contains("user_dress_discount"));
    anna.Record("user")["lv"] = 12;
    EXPECT_TRUE(Ask("anna", "RechargeGift.GetData").contains("user_dress_discount"));
    EXPECT_FALSE(Ask("anna", "RechargeGift.GetData").contains("user_dress_discount")) << "one hour each week";
    anna.Record("user")["spar"] = 1000;
    EXPECT_TRUE(IsRefused("anna", "Dress.buydress", { { "id", 1 } })) << "that is another offer";
    Ask("anna", "Dress.buydress", { { "id", 2 } });
    EXPECT_EQ(anna.Rows("user_dress").size(), 2u) << "both fit the role";
    EXPECT_TRUE(IsRefused("anna", "Dress.buydress", { { "id", 2 } })) << "once";
}

TEST_F(OffersTest, NobodyIsOfferedACostumeTwice)
{
    Player& anna = Enter("anna");
    anna.Record("user")["lv"] = 12;
    anna.Give("d_211_212:1");
    EXPECT_FALSE(Ask("anna", "RechargeGift.GetData").contains("user_dress_discount"));
}

TEST_F(OffersTest, FreeDrawsComeBackHourByHour)
{
    Enter("anna");
    const auto draws = [&] { return Ask("anna", "BoxFree.init")["user_box_free"].at("num").to_number<int64_t>(); };
    EXPECT_EQ(draws(), 0);
    now += 5400;
    EXPECT_EQ(draws(), 1);
    now += 1800;
    EXPECT_EQ(draws(), 2) << "the half hour before counts";
    now += 7200;
    Ask("anna", "BoxFree.open");
    EXPECT_EQ(draws(), 1) << "nothing comes back while there are two";
}

TEST_F(OffersTest, AHeroWhoIsThereAlreadyComesAsCards)
{
    Player& anna = Enter("anna");
    anna.Give("p_1029:1");
    const int64_t before = anna.Has("pf_1029");
    anna.Give("p_1029:1");
    EXPECT_EQ(anna.Has("pf_1029"), before + DBH().GetBaseData<Base_pet>(1029)->need);
}

TEST_F(OffersTest, SomeGoodsOfTheArenaAreForItsBest)
{
    Player& anna = Enter("anna");
    anna.Record("user")["badge"] = 1000;
    anna.Notes("exchange.ladder")["goods"] = json::array { json::object {
        { "award", "i_1001:2" }, { "currency", "badge" }, { "price", 10 }, { "last", "2" }, { "bought", 0 } } };
    const auto buy = [&] { return Ask("anna", "Exchange.Buy", { { "type", 2 }, { "index", 0 }, { "id", 1 }, { "num", 1 } }); };
    EXPECT_TRUE(buy().contains("noLadder")) << "she has never fought there";
    anna.Notes("arena")["record"] = json::array();
    anna.Record("user_ladder")["rank"] = 21;
    EXPECT_TRUE(buy().contains("noGroup"));
    EXPECT_EQ(anna.Has("badge"), 1000);
    anna.Record("user_ladder")["rank"] = 20;
    buy();
    EXPECT_EQ(anna.Has("badge"), 980);
}

TEST_F(OffersTest, AMountIsSoldOnce)
{
    Player& anna = Enter("anna");
    anna.Record("user")["spar"] = 1000;
    constexpr int64_t lion = 14;
    const json::object wish { { "type", 0 }, { "index", 0 }, { "id", lion }, { "num", 5 } };
    EXPECT_TRUE(IsRefused("anna", "Exchange.Buy", wish)) << "at level 15 she is given one";
    anna.Record("user")["lv"] = 15;
    Ask("anna", "Exchange.Buy", wish);
    EXPECT_EQ(anna.Has("r_31"), 1);
    EXPECT_TRUE(Ask("anna", "Exchange.Buy", wish).contains("bought"));
    EXPECT_EQ(anna.Has("spar"), 800);
}

TEST_F(OffersTest, ACardAddsAMissionOfTheDay)
{
    Player& anna = Enter("anna");
    constexpr int64_t ofCards = 14;
    const auto card = [&] {
        for (const json::value& offer : anna.Rows("base_charge"))
            if (offer.at("type") == 0)
                return offer.at("id");
        return json::value();
    };
    EXPECT_FALSE(anna.HasRow("user_mission_daily", ofCards, "mid"));
    Ask("anna", "Recharge.RechargeMonthCard", { { "id", card() } });
    ASSERT_TRUE(anna.HasRow("user_mission_daily", ofCards, "mid"));
    Ask("anna", "Recharge.GetCardAwards", { { "type", 0 } });
    EXPECT_EQ(anna.Row("user_mission_daily", ofCards, "mid").at("status"), 1);
}

namespace {

/// The lowest price of each thing in the market, in pearls.
class Prices {
public:
    void Note(std::string_view award, double price)
    {
        const auto [known, isNew] = prices_.try_emplace(ReadAwards(award).at(0).Head(), price);
        known->second = std::min(known->second, price);
    }
    /// Returns the total price of these awards, or 0 if some of them aren't in the market.
    double Of(std::string_view awards) const
    {
        double sum = 0;
        for (const Award& award : ReadAwards(awards)) {
            const auto known = prices_.find(award.Head());
            if (known == prices_.end())
                return 0;
            sum += known->second * double(award.count);
        }
        return sum;
    }

private:
    std::map<std::string, double> prices_ { { "gold", 0.001 } }; // a pearl always buys at least 1000 gold
};

}

/// Sales, packs and gifts for pearls cost less than their contents in the market, and nothing can be sold for more than it costs there.
TEST_F(OffersTest, OffersAreCheaperThanTheMarket)
{
    Player& anna = Enter("anna");
    anna.Record("user")["spar"] = 1'000'000;
    Prices market;
    const auto rows = [&](std::string_view request, const char* key, json::object params = {}) -> json::array {
        return Ask("anna", request, std::move(params)).at(key).as_array();
    };
    for (const json::value& goods : rows("Main.test", "way_shop"))
        market.Note(goods.at("award").as_string(), goods.at("price").to_number<double>());
    for (int visit = 0; visit < 60; ++visit) {
        const json::object shelf = Ask("anna", "Exchange.GetInitData", { { "type", "silver" }, { "refresh", "1" } });
        for (const std::string& goods : values::Split(shelf.at("prices").as_string(), '|')) {
            const std::vector<std::string> fields = values::SplitAll(goods);
            market.Note(fields.at(1), std::stod(fields.at(3)) / (fields.at(2) == "gold" ? 1000 : 1));
        }
    }

    const auto expectCheaper = [&](std::string_view awards, double price) {
        if (const double apart = market.Of(awards); apart > 0)
            EXPECT_LT(price, apart) << awards;
    };
    for (const auto& gift : Rows<Base_vip_power>().All())
        expectCheaper(gift->gift, double(ReadAwards(gift->price).at(0).count));
    for (int visit = 0; visit < 14; ++visit, now += 8 * 3600) {
        for (const json::value& sale : rows("Activity_shop.getData", "base_activity_shop"))
            expectCheaper(sale.at("awards").as_string(), sale.at("curPrice").to_number<double>());
        for (const json::value& pack : rows("RechargeGift.GetData", "user_charge_gift"))
            if (!pack.at("cost").as_string().empty())
                expectCheaper(pack.at("awards").as_string(), double(ReadAwards(pack.at("cost").as_string()).at(0).count));
    }
    for (const json::value& plan : rows("Plan.getData", "list")) {
        if (constexpr int32_t sevenDays = 16; plan.at("type") != sevenDays)
            continue;
        for (const json::value& page : rows("PlanSevenAct.open", "base_plan_seven", { { "pid", plan.at("id") } }))
            if (constexpr int32_t offer = 29; page.at("type") == offer) {
                const std::vector<std::string> fields = values::Split(page.at("property").as_string(), '#');
                expectCheaper(fields.at(2), std::stod(fields.at(0)));
            }
    }
    for (const auto& item : Rows<Base_item>().All())
        if (const double price = market.Of(fmt::format("i_{}:1", item->id)); price > 0 && !item->price.empty())
            EXPECT_LT(market.Of(item->price), price) << item->name;
}

TEST_F(OffersTest, LargerPacksOfPearlsAreCheaper)
{
    Enter("anna");
    double before = 0;
    const json::object reply = Ask("anna", "Main.test");
    for (const json::value& offer : reply.at("base_charge").as_array()) {
        if (constexpr int32_t pearls = 1; offer.at("type") != pearls)
            continue;
        const double each
            = (offer.at("spar").to_number<double>() + offer.at("prize").to_number<double>()) / offer.at("price").to_number<double>();
        EXPECT_GT(each, before) << offer.at("name");
        before = each;
    }
}

TEST_F(OffersTest, PurchasesBringWhatTheirButtonsPromise)
{
    now += 14 * 3600; // the evening, when the meals of the day were missed
    Enter("anna", 42).Give("rankingIcon:120,love:10,pumpScore:100,chip:40,ef_30105:50,i_1303:2");
    for (const char* page : { "BoxFree.init", "BoxPump.openShop" })
        Ask("anna", page);
    AnnaBuys({
        { "Item.BuyExpItem", { { "iid", 43 }, { "num", 3 } }, "spar:60", "i_1043:3" },
        { "Matching.BuyFromShop", { { "id", 1 }, { "num", 2 } }, "rankingIcon:120", "i_1219:2" },
        { "Vip.giftBuy", { { "vipgift", 1 } }, "spar", "i_1219" },
        { "Recharge.RechargeMonthCard", { { "id", 7 } }, "user_purse.cents:499", "spar:300" },
        { "Recharge.RechargeExtremeCard", { { "id", 8 } }, "user_purse.cents:1499", "i_1219:10" },
        { "Box.pokedexCard", { { "type", 0 } }, "love:10", "user_item.num" },
        { "BoxFree.open", {}, "user_box_free.num:1", "user_item.num" },
        { "BoxPump.exchange", { { "id", 1 } }, "pumpScore", "pf_1008" },
        { "Main.addAction", {}, "spar", "action" },
        { "ActionGet.repick", { { "id", 0 } }, "spar", "action" },
        { "Activity.repick", { { "id", 0 } }, "spar", "action" },
        { "Dress.exchange", { { "did", 221 } }, "chip", "d_221:1" },
        { "Pet.buyPet", { { "pid", 1013 } }, "spar", "p_1013:1" },
        { "FurnaceNew.fastFuse", { { "cardlist", "1003,1005" }, { "assignation", 1009 } }, "pf_1003", "pf_1009" },
        { "Composite.SynthesisEquip", { { "eid", 30105 } }, "ef_30105", "e_30105:1" },
        { "Gem.Fusion", { { "gid", "40101,40201" } }, "i_1220", "user_gem.num:-1" },
        { "Item.oneClick", { { "iid", 1303 }, { "num", 2 } }, "i_1303:2", "gold" },
        { "Artifact.artifact_star_lvup", { { "aid", 1 } }, "i_1221", "user_artifact.spec" },
        { "Artifact.buyback_soul", {}, "spar", "soul:48" },
        { "Ladder.BuyCount", {}, "spar", "user_ladder.count:1" },
        { "Guild.updatePlv", { { "index", 0 } }, "strength", "user.plv" },
        { "GuildBoss.refresh", {}, "spar", "uboss.challenge" },
        { "Guild_craps.betCrops", { { "bet", 1 } }, "user_craps.num:-1", "gold" },
    });
}

/// The server has its own hours for free meals, since it asks for them with each request.
TEST_F(OffersTest, MealsAreServedAsClientsShowThem)
{
    Player& anna = Enter("anna");
    const json::object shown = json::parse(values::TextIn(anna.Record("baseInit"), "actionPro")).as_object();
    now += 86'400 - anna.TimeOfDay();
    for (int64_t id = 0; id < std::ssize(shown) - 1; ++id) { // one member isn't a meal but the price of a missed one
        const json::object& meal = shown.at(std::to_string(id)).as_object();
        const auto isServedAt = [&](int64_t time) {
            now += time - anna.TimeOfDay();
            return !IsRefused("anna", "ActionGet.getActionAwards", { { "id", id } });
        };
        EXPECT_FALSE(isServedAt(values::LongIn(meal, "timeS") - 1));
        const int64_t before = anna.Has("action");
        EXPECT_TRUE(isServedAt(values::LongIn(meal, "timeS")));
        EXPECT_EQ(fmt::format("action:{}", anna.Has("action") - before), values::TextIn(meal, "awards"));
        now += 86'400;
        EXPECT_FALSE(isServedAt(values::LongIn(meal, "timeE")));
        EXPECT_TRUE(isServedAt(values::LongIn(meal, "timeE") - 1));
    }
}
