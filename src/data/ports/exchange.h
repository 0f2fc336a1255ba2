#pragma once

#include "data/ports/port.h"

#include <array>
#include <map>

class ExchangeItemData;
struct Base_shop;
enum class ExchangeCellType : int32_t;

/// Whether a shop is to have new goods, in the server's numbers: no, for pearls, or because their time has come.
enum class Renewal : int32_t { None, Paid, Due };

/// The exchange shops. The normal and the ranking shop come with the server's rows; the silver, ladder and guild shops are
/// fetched when they open, and refreshed from time to time or for money.
class Port_Exchange : public Port {
public:
    using Items = std::vector<Ptr<ExchangeItemData>>;
    using Answer = std::function<void(const Items&)>;

    /// What a fetched shop says about its refreshing.
    struct Fetched {
        std::optional<Items> items;
        double RefreshTime = 0; // real seconds since the start, when it was fetched
        int32_t RefreshNum = 0, RefreshMoney = 0, Time = 0;
        int64_t dayEnd = 0; // when the server's day of RefreshNum ends
        std::string TimeString;
    };

    void LoadBaseShop(const json::value& value) { AddRows(listBaseShop, value); }
    void LoadRankingShop(const json::value& value) { AddRows(listRankingShop, value); }

    Ptr<Base_shop> GetBuyAwardID(std::string_view award) const;
    Ptr<Base_shop> GetBuyShopID(int32_t sid) const;
    const Items& GetPagingCommonItems(int32_t page);
    const Items& GetPagingRankingItems(int32_t page);

    void GetPagingSilverItems(Answer answer, Renewal renewal);
    void GetPagingLadderItems(Answer answer, Renewal renewal);
    void GetPagingGuildItems(Answer answer, Renewal renewal);

    /// Marks what was bought by its index.
    void AfterBuy(ExchangeCellType type, int32_t index, int32_t page);
    bool isTimeToRefresh(ExchangeCellType type) const;
    /// Whether the player can pay; if not, they are told what is short.
    bool CheckMoney(const ExchangeItemData& item, int32_t count);
    /// Returns the price. In the guild's shop, research of the player's guild lowers it.
    int64_t PriceOf(const ExchangeItemData& item, int32_t count) const;

    const Fetched& Shop(ExchangeCellType type) const;
    /// Returns how many refreshes were paid for on this day.
    int32_t PaidRefreshes(ExchangeCellType type) const;

    std::vector<Ptr<Base_shop>> listBaseShop, listRankingShop;

private:
    static void AddRows(std::vector<Ptr<Base_shop>>& rows, const json::value& value);
    void GetPagingItems(ExchangeCellType type, Answer answer, Renewal renewal);
    void LoadItems(ExchangeCellType type, const json::object& reply);

    std::map<int32_t, Items> CommonItems, RankingItems;
    std::map<ExchangeCellType, Fetched> fetched_;
};
