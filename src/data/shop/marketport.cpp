#include "data/shop/marketport.h"

#include "core/above/notices.h"
#include "core/awards.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/dress/port.h"
#include "data/dress/rows.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/afford.h"
#include "data/shop/marketgoods.h"
#include "data/shop/rows.h"
#include "data/texts/language.h"
#include "game/singleton.h"
#include "net/socketcontroller.h"

using M::Language;

static const bool registered = DataPort::exchange.Register();

namespace {

/// The shops whose goods are requested from the server, with the keys of their parts in its reply.
struct ShopKeys {
    ExchangeCellType type;
    std::string_view name, refreshMoney, refreshCount;
};
constexpr ShopKeys shops[] = {
    { ExchangeCellType::Silver, "silver", "SilverRefreshMoney", "silverRefreshCount" },
    { ExchangeCellType::Ladder, "ladder", "LadderRefreshMoney", "ladderRefreshCount" },
    { ExchangeCellType::Guild, "guild", "GuildRefreshMoney", "guildRefreshCount" },
};

const ShopKeys& KeysOf(ExchangeCellType type) { return *std::ranges::find(shops, type, &ShopKeys::type); }

/// Returns whether the main role can use the goods. Costumes are for one sex, and some for one career; everything else is for everybody.
bool IsForRole(const Base_shop& row)
{
    const auto awards = ReadAwards(row.award, "a shop row");
    if (awards.empty() || awards[0].code != "d")
        return true;
    const auto role = DataPort::pet->GetRoleMain();
    const auto dress = DataPort::dress->ListBaseDress.Find(awards[0].id);
    const auto hero = role ? role->BasePet() : nullptr;
    return dress && hero && dress->sex == hero->sex && (dress->career == 0 || dress->career == hero->career);
}

/// Returns the goods of a page that the main role can use. Their indices are those in `rows`, so there can be gaps.
template <class Set>
Port_Exchange::Items Goods(const std::vector<Ptr<Base_shop>>& rows, Set set)
{
    Port_Exchange::Items items;
    for (size_t i = 0; i < rows.size(); ++i) {
        if (!IsForRole(*rows[i]))
            continue;
        const auto item = items.emplace_back(New<ExchangeItemData>(static_cast<int32_t>(i)));
        ((*item).*set)(*rows[i]);
    }
    return items;
}

}

/// Adds the goods of a shop that are visible. Known ones stay as they are.
void Port_Exchange::AddRows(std::vector<Ptr<Base_shop>>& rows, const json::value& value)
{
    ForEachRow(value, [&](const json::object& row) {
        const auto made = NewRecord<Base_shop>(row);
        if (made->isShow != 0 && !AnyOf(rows, [&](const Base_shop& old) { return old.id == made->id; }))
            rows.push_back(made);
    });
}

Ptr<Base_shop> Port_Exchange::GetBuyAwardID(std::string_view award) const
{
    return First(listBaseShop, [&](const Base_shop& row) { return row.award == award; });
}

Ptr<Base_shop> Port_Exchange::GetBuyShopID(int32_t sid) const
{
    return First(listBaseShop, [&](const Base_shop& row) { return row.id == sid; });
}

// Creates the list anew each time, because the player's possessions and the main role, for whom costumes must fit, may have changed.
const Port_Exchange::Items& Port_Exchange::GetPagingCommonItems(int32_t page)
{
    return CommonItems[page] = Goods(Where(listBaseShop, [&](const Base_shop& row) { return page == 0 ? row.hot == 1 : row.type == page; }),
               &ExchangeItemData::SetCommon);
}

const Port_Exchange::Items& Port_Exchange::GetPagingRankingItems(int32_t page)
{
    RankingItems.clear();
    return RankingItems[page]
        = Goods(Where(listRankingShop, [](const Base_shop& row) { return row.isShow == 1; }), &ExchangeItemData::SetRanking);
}

void Port_Exchange::GetPagingSilverItems(Answer answer, Renewal renewal)
{
    GetPagingItems(ExchangeCellType::Silver, std::move(answer), renewal);
}

void Port_Exchange::GetPagingLadderItems(Answer answer, Renewal renewal)
{
    GetPagingItems(ExchangeCellType::Ladder, std::move(answer), renewal);
}

void Port_Exchange::GetPagingGuildItems(Answer answer, Renewal renewal)
{
    GetPagingItems(ExchangeCellType::Guild, std::move(answer), renewal);
}

/// Passes the offers of a shop to `answer`. The server is only asked if none are cached or if the player renews them.
void Port_Exchange::GetPagingItems(ExchangeCellType type, Answer answer, Renewal renewal)
{
    Fetched& shop = fetched_[type];
    if (renewal == Renewal::Paid && DataPort::user->data->spar < shop.RefreshMoney)
        return above::notices->Say(Language::DebugGet(5010)); // "Not enough pearls."
    if (shop.items && renewal == Renewal::None)
        return answer(*shop.items);
    const json::object wish { { "type", KeysOf(type).name }, { "refresh", std::to_string(static_cast<int32_t>(renewal)) } };
    SocketController::api("Exchange.GetInitData", wish, [port = Ref<Port_Exchange>(*this), type, answer](const json::object& reply) {
        if (!port)
            return;
        if (reply.contains("noSpar"))
            return above::notices->Say(Language::DebugGet(5010)); // "Not enough pearls."
        port->LoadItems(type, reply);
        answer(*port->fetched_[type].items);
    });
}

/// Reads the goods and the terms of renewal from the server's reply.
void Port_Exchange::LoadItems(ExchangeCellType type, const json::object& reply)
{
    const ShopKeys& keys = KeysOf(type);
    Fetched loaded;
    loaded.items.emplace();
    for (const std::string& entry : values::Split(values::TextForm(reply.at("prices")), '|')) {
        const auto item = New<ExchangeItemData>(static_cast<int32_t>(loaded.items->size()));
        item->SetFetched(type, entry);
        loaded.items->push_back(item);
    }
    loaded.RefreshTime = Singleton::Instance()->curServerTime();
    loaded.TimeString = values::TextForm(reply.at("timeString"));
    loaded.Time = values::ParsedInt(reply.at("timeRefresh"));
    loaded.RefreshMoney = values::ParsedInt(reply.at(keys.refreshMoney));
    loaded.RefreshNum = values::ParsedInt(reply.at(keys.refreshCount));
    loaded.dayEnd = Singleton::Instance()->dayZero + 86'400;
    fetched_[type] = std::move(loaded);
}

const Port_Exchange::Fetched& Port_Exchange::Shop(ExchangeCellType type) const
{
    static const Fetched none;
    const auto found = fetched_.find(type);
    return found == fetched_.end() ? none : found->second;
}

int32_t Port_Exchange::PaidRefreshes(ExchangeCellType type) const
{
    const Fetched& shop = Shop(type);
    return Singleton::Instance()->curServerTime() < shop.dayEnd ? shop.RefreshNum : 0;
}

void Port_Exchange::AfterBuy(ExchangeCellType type, int32_t index, int32_t page)
{
    const Items* items = type == ExchangeCellType::Common ? &CommonItems[page]
        : type == ExchangeCellType::Ranking               ? &RankingItems[page]
        : Shop(type).items                                ? &*Shop(type).items
                                                          : nullptr;
    if (const auto bought = items ? First(*items, [&](const ExchangeItemData& item) { return item.index == index; }) : nullptr)
        bought->isBuy = 1;
}

bool Port_Exchange::isTimeToRefresh(ExchangeCellType type) const
{
    const Fetched& shop = Shop(type);
    return std::ranges::find(shops, type, &ShopKeys::type) != std::end(shops)
        && Singleton::Instance()->curServerTime() > shop.RefreshTime + shop.Time;
}

int64_t Port_Exchange::PriceOf(const ExchangeItemData& item, int32_t count) const
{
    const int64_t total = int64_t(item.price) * count;
    const auto& guild = DataPort::guild->userGuild;
    return item.shopType == ExchangeCellType::Guild && DataPort::user->data->gid != 0 && guild ? guild->ShopPrice(total) : total;
}

bool Port_Exchange::CheckMoney(const ExchangeItemData& item, int32_t count)
{
    return Afford(item.priceType, static_cast<double>(PriceOf(item, count)));
}
