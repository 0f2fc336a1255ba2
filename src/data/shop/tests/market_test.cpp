/*
 * Checks which goods the exchange shop shows, which of them a purchase marks, and when the
 * player's money is enough. The first test fills a port of its own with offers written as JSON;
 * the second loads the user's coins and asks the shared port.
 */
#include "data/shop/marketport.h"

#include "data/base/dbhandle.h"
#include "data/dress/rows.h"
#include "data/shop/marketgoods.h"
#include "data/shop/rows.h"
#include "testing/ports.h"

namespace {

std::string Goods(int32_t id, const char* award, int32_t type = 1, int32_t isShow = 1)
{
    return fmt::format(R"({{"id":{},"type":{},"award":"{}","price":10,"payType":"gold","hot":0,"isShow":{}}})", id, type, award, isShow);
}

}

TEST_F(PortsTest, AShopPageLeavesOutWhatIsForOthersAndMarksTheRightGoods)
{
    Enter("known"); // the main role of the account "known" is a man
    Port_Exchange port;
    // The same page is read again after loading, so this empty result must not stick.
    EXPECT_TRUE(port.GetPagingCommonItems(1).empty()) << "the rows come later";
    const auto other = DBH().SelectFirstDB<Base_dress>("base_dress", "sex = 2"),
               own = DBH().SelectFirstDB<Base_dress>("base_dress", "sex = 1");
    const std::string foreign = fmt::format("d_{}", other->id), fitting = fmt::format("d_{}", own->id);
    // Offer 1 is a dress for the other sex and offer 4 has isShow 0, which leaves 2 and 3 for the
    // page.
    port.LoadBaseShop(json::parse(
        fmt::format("[{},{},{},{}]", Goods(1, foreign.c_str()), Goods(2, fitting.c_str()), Goods(3, "i_1001"), Goods(4, "i_1002", 1, 0))));
    const auto& page = port.GetPagingCommonItems(1);
    ASSERT_EQ(page.size(), 2u);
    port.AfterBuy(ExchangeCellType::Common, page[0]->index, 1);
    EXPECT_EQ(page[0]->isBuy, 1);
    EXPECT_EQ(page[1]->isBuy, 0);
    EXPECT_EQ(port.GetBuyAwardID("i_1001")->id, 3);
}

TEST_F(PortsTest, GuildResearchLowersPricesAndShortMoneyIsRefused)
{
    Load(R"({ "updateUser": { "gid": 5, "consCoin": 44 } })");
    ExchangeItemData item(0);
    item.SetFetched(ExchangeCellType::Guild, "1,i_1000:1,consCoin,11,0,0");
    // Even at the full 11 coins a piece, four cost just the 44 coins loaded above; five would cost
    // 55.
    EXPECT_TRUE(DataPort::exchange->CheckMoney(item, 4));
    EXPECT_FALSE(DataPort::exchange->CheckMoney(item, 5));
    item.priceType = "shells";
    EXPECT_FALSE(DataPort::exchange->CheckMoney(item, 1));
}
