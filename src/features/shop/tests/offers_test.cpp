#include "core/globaldata.h"
#include "data/tables/dbhandle.h"
#include "data/tables/heroes.h"
#include "platform/values/members.h"
#include "servers/tests/gametest.h"

using server::Player;
using OffersTest = GameServerTest;

TEST_F(OffersTest, EverybodyGetsGiftPacksAgainAndAgain)
{
    Player& anna = Enter("anna");
    const auto packs = [&] { return Ask("anna", "RechargeGift.GetData")["user_charge_gift"].as_array(); };
    const json::value first = packs().at(0).at("gid");
    ASSERT_EQ(packs().size(), 2u);
    Ask("anna", "RechargeGift.TestBuy", { { "gid", first } });
    EXPECT_EQ(packs().size(), 1u);
    now += 3 * 86'400;
    ASSERT_EQ(packs().size(), 2u);
    EXPECT_NE(packs().at(0).at("gid"), first) << "other ones come first";
}

TEST_F(OffersTest, TheCostumeOfferComesWithItsLevel)
{
    Player& anna = Enter("anna");
    EXPECT_FALSE(Ask("anna", "RechargeGift.GetData").contains("user_dress_discount"));
    anna.Record("user")["lv"] = 12;
    EXPECT_TRUE(Ask("anna", "RechargeGift.GetData").contains("user_dress_discount"));
    EXPECT_FALSE(Ask("anna", "RechargeGift.GetData").contains("user_dress_discount")) << "one hour each week";
}

TEST_F(OffersTest, PricesFollowTheLanguage)
{
    Enter("anna");
    const auto price = [&](GlobalData::LanguageType language) {
        const json::object reply = Ask("anna", "Main.test", { { "lang", int32_t(language) } });
        const json::value& offer = reply.at("base_charge").at(1);
        return fmt::format("{}{}", std::string_view(offer.at("symbol").as_string()), offer.at("price").to_number<double>());
    };
    EXPECT_EQ(price(GlobalData::LanguageType::zh_CN), "¥30");
    EXPECT_EQ(price(GlobalData::LanguageType::en), "$4.99");
}

TEST_F(OffersTest, AHeroWhoIsThereAlreadyComesAsCards)
{
    Player& anna = Enter("anna");
    anna.Give("p_1029:1");
    const int64_t before = anna.Has("pf_1029");
    anna.Give("p_1029:1");
    EXPECT_EQ(anna.Has("pf_1029"), before + DBH().GetBaseData<Base_pet>(1029)->need);
}
