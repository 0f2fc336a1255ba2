#pragma once

#include "data/base/port.h"

#include <array>
#include <map>

class ExchangeItemData;
struct Base_shop;
enum class ExchangeCellType : int32_t;

/// Whether a shop gets new goods: no, yes because the player pays for it, or yes because it is time. The numbers are those that the server
/// expects.
enum class Renewal : int32_t { None, Paid, Due };

/// The exchange shops. The goods of the normal and the ranking shop are in rows that the server sends at the start. Those of the silver,
/// ladder and guild shops are requested when a shop opens, and renewed from time to time or for money.
class Port_Exchange : public Port {
public:
    using Items = std::vector<Ptr<ExchangeItemData>>;
    using Answer = std::function<void(const Items&)>;

    /// The goods of a requested shop, and when and at what price they are renewed.
    struct Fetched {
        std::optional<Items> items;
        int32_t RefreshTime = 0; // when the goods were requested, by the server's clock, which goes on while the device sleeps
        int32_t RefreshNum = 0, RefreshMoney = 0, Time = 0;
        int64_t dayEnd = 0; // when the server begins to count RefreshNum anew
        std::string TimeString;
    };

    void LoadBaseShop(const json::value& value) { AddRows(listBaseShop, value); }
    void LoadRankingShop(const json::value& value) { AddRows(listRankingShop, value); }

    /// Return the row of the normal shop with this award, or with this id.
    Ptr<Base_shop> GetBuyAwardID(std::string_view award) const;
    Ptr<Base_shop> GetBuyShopID(int32_t sid) const;
    /// Return the goods on a page of the normal shop, where page 0 has the popular ones, or those of the ranking shop.
    const Items& GetPagingCommonItems(int32_t page);
    const Items& GetPagingRankingItems(int32_t page);

    /// Pass the goods of a requested shop to `answer`.
    void GetPagingSilverItems(Answer answer, Renewal renewal);
    void GetPagingLadderItems(Answer answer, Renewal renewal);
    void GetPagingGuildItems(Answer answer, Renewal renewal);

    /// Marks the goods with that index as bought.
    void AfterBuy(ExchangeCellType type, int32_t index, int32_t page);
    /// Returns whether it is time for the shop to get new goods.
    bool isTimeToRefresh(ExchangeCellType type) const;
    /// Returns whether the player can pay. If not, a message names what is missing.
    bool CheckMoney(const ExchangeItemData& item, int32_t count);
    /// Returns the price of several pieces. In the guild's shop, the guild's research gives a discount.
    int64_t PriceOf(const ExchangeItemData& item, int32_t count) const;

    /// Returns what the server has sent about a shop, or an empty object if its goods weren't requested yet.
    const Fetched& Shop(ExchangeCellType type) const;
    /// Returns how many renewals the player has paid for today.
    int32_t PaidRefreshes(ExchangeCellType type) const;

    std::vector<Ptr<Base_shop>> listBaseShop, listRankingShop;

private:
    static void AddRows(std::vector<Ptr<Base_shop>>& rows, const json::value& value);
    void GetPagingItems(ExchangeCellType type, Answer answer, Renewal renewal);
    void LoadItems(ExchangeCellType type, const json::object& reply);

    std::map<int32_t, Items> CommonItems, RankingItems;
    std::map<ExchangeCellType, Fetched> fetched_;
};
