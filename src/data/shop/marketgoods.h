#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct Base_shop;

/// The shops on the exchange screen.
enum class ExchangeCellType : int32_t { Common, Silver, Ladder, Guild, Ranking, Point };

/// The most pieces of an article that players can buy at once.
inline constexpr int32_t MostToBuy = 99;

/// An article in one of these shops.
class ExchangeItemData {
public:
    explicit ExchangeItemData(int32_t index)
        : index(index)
    {
    }

    /// Reads an article of the common shop. A costume or mount that the player has counts as bought.
    void SetCommon(const Base_shop& row);
    void SetRanking(const Base_shop& row);
    /// Reads an article in the format of the silver, arena and guild shops: "12,i_1001:5,gold,100,0,2". The last number is the discount in
    /// the silver shop. In the arena shop, 2 means that only the first 20 players of the arena can buy the article, 3 the first 30, and so
    /// on; 6 means everybody.
    void SetFetched(ExchangeCellType shop, std::string_view entry);

    const int32_t index; // position in the shop
    int32_t id = 0;
    std::string award, priceType;
    /// `type` is 1 for ordinary items, 2 for costumes and 3 for mounts; `hot` is 1 for recommended articles. `needGroup` is the condition
    /// in the arena shop, see SetFetched().
    int32_t price = 0, type = 0, hot = 0, needGroup = 0;
    int32_t isBuy = 0; // 1: the player has bought it already
    ExchangeCellType shopType = ExchangeCellType::Common;
    bool isSelect = false;
    float discount = 0;
};
