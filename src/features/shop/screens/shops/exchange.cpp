#include "features/shop/screens/shops/exchange.h"

#include "core/above/weaktip.h"
#include "data/base/baseidset.h"
#include "data/base/dataport.h"
#include "data/dots/redlooks.h"
#include "data/dots/redmessagev2.h"
#include "data/dress/rows.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/mounts/port.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/pvp/ladderport.h"
#include "data/pvp/records.h"
#include "data/shop/marketport.h"
#include "data/shop/tipbuyvo.h"
#include "data/shop/vipport.h"
#include "data/texts/language.h"
#include "data/things/funcport.h"
#include "features/shop/screens/shops/ebuycell.h"
#include "game/eachday.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/maintopbtn.h"
#include "ui/framework/views/tabcontroller.h"
#include "ui/mainscreen/maintop.h"

#include <fmt/format.h>

DESCRIBE(EItemCell, shopCell)
DESCRIBE(Exchange, tabCont, commonTabs, list, refreshCont, bar, RefreshTime, RefreshMoney, RefreshNumTxt, txt_guildSale, txtAsk, txtMoney,
    moneyType, btn_refresh, btnBuy, btnSeveral, tabPoint, buyCell, OnClickSeveral, OnBoughtSeveral, onClickBuy, Refresh, OnClickTab,
    SetCommonPaging, OnPick, RefreshHander)

using M::Language;

namespace {

/// The shops in the order of their tabs.
struct ShopKind {
    ExchangeCellType type;
    std::string_view word; // the word with which other screens open the shop
    int32_t currency; // the currency to show in the title bar, or 0
    RedMessage::TypeShopRefresh news;
    int32_t Base_vip::* refreshes; // the VIP limit of paid renewals of the goods for each day; null if the goods never change
};
constexpr std::array<ShopKind, 5> shops {
    ShopKind { ExchangeCellType::Silver, "silver", 0, RedMessage::TypeShopRefresh::ShopCommon, &Base_vip::generalstore_times },
    ShopKind { ExchangeCellType::Ladder, "ladder", 5, RedMessage::TypeShopRefresh::ShopLadder, &Base_vip::shopTimes },
    ShopKind { ExchangeCellType::Guild, "guild", 6, RedMessage::TypeShopRefresh::ShopGuild, &Base_vip::guildTimes },
    ShopKind { ExchangeCellType::Ranking, "ranking", 20, RedMessage::TypeShopRefresh::None, nullptr },
    ShopKind { ExchangeCellType::Common, "common", 0, RedMessage::TypeShopRefresh::None, nullptr },
};

const ShopKind& KindOf(ExchangeCellType type) { return *std::ranges::find(shops, type, &ShopKind::type); }

/// Returns whether the server changes the goods from time to time.
bool IsFetched(ExchangeCellType type) { return KindOf(type).refreshes != nullptr; }

constexpr char pointShop[] = "PointShop"; // a shop that takes points from events, and is a screen of its own

/// If another screen opens the exchange with the word "point", the shop for points opens instead.
const bool leads = MainController::OnOpening("Exchange", [](std::string& viewName, OpenOptions& options) {
    const auto wish = options.data.Record<ExchangeOpenVO>();
    if (wish && wish->typeOpen == "point" && templates.Has(pointShop))
        viewName = pointShop;
    return true;
});

/// Returns the price for the whole number of items in one purchase.
int64_t PriceOf(const ExchangeItemData& item, const CommonCellData& thing)
{
    return DataPort::exchange->PriceOf(item, std::max(1, thing.num));
}

Ptr<CommonCellData> ThingOf(const ExchangeItemData& item) { return New<CommonCellData>(item.award); }

/// Returns whether this is a costume or a mount of the common shop that the player has. It can be selected, but not bought again.
bool IsOwned(const ExchangeItemData& item) { return item.shopType == ExchangeCellType::Common && item.isBuy == 1; }

/// Returns the mark on an article: its discount in the silver shop, or that it is recommended.
std::string TagOf(const ExchangeItemData& item)
{
    if (item.shopType == ExchangeCellType::Silver)
        return item.discount == 0.8f ? Func::Discount("8") : item.discount == 0.9f ? Func::Discount("9") : "";
    const bool isHot = item.hot == 1 && (item.shopType == ExchangeCellType::Common || item.shopType == ExchangeCellType::Ranking);
    return isHot ? Language::DebugGet("shop/hot", {}) : "";
}

}

// ---- An article in the list ----

/// Shows an article. Those of the ranking's shop and of the common shop never have the mark for bought ones; in the common shop the price
/// is hidden instead.
void EItemCell::Show(const Any& given)
{
    const auto item = given.Record<ExchangeItemData>();
    const auto thing = ThingOf(*item);
    constexpr int32_t everybody = 6; // the group to which all players belong
    const bool hasCondition = item->shopType == ExchangeCellType::Ladder && item->needGroup > 0 && item->needGroup != everybody;
    const int64_t price = PriceOf(*item, *thing);
    const bool isBought = item->isBuy == 1, isCommon = item->shopType == ExchangeCellType::Common;
    if (thing->num < 2)
        thing->num = 0;
    shopCell->SetContent({ .thing = thing,
        .currency = item->priceType,
        .price = price,
        .tag = TagOf(*item),
        .condition = hasCondition ? Language::DebugGet("shop/top", { 10 * int64_t(item->needGroup) }) : "",
        .isBought = isBought && !isCommon && item->shopType != ExchangeCellType::Ranking,
        .isChosen = item->isSelect,
        .hidesPrice = isBought && isCommon });
}

EItemCellData::EItemCellData(Ptr<ExchangeItemData> item)
    : data(std::move(item))
    , thing(ThingOf(*data))
    , name(thing->name)
    , num(std::max(1, thing->num))
    , money(::PriceOf(*data, *thing))
{
}

// ---- The screen ----

void Exchange::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::user->onValueChanged.Add(*this, &Exchange::OnChangeUser);
    tabPoint->Shown(templates.Has(pointShop));
}

/// Updates the number of paid renewals on each new day. The goods stay, and so does what the player has selected.
void Exchange::OnStart()
{
    EachDay::Call(*this, [screen = Ref<Exchange>(*this)] {
        if (IsFetched(screen->curPaging))
            screen->ShowRefreshes();
    });
}

void Exchange::OnBeforeShow()
{
    const auto wish = GetPinelineData().Record<ExchangeOpenVO>();
    vipLv_ = DataPort::user->data->vip;
    loading_.clear();
    refreshCont->scale = glm::vec2(0); // until the first goods have come, there is neither a time nor a price
    Choose(nullptr);
    ListChoose(wish ? wish->typeOpen : "");
    CancelLater("RefreshHander");
    Repeat(0, 1, "RefreshHander");
}

Any Exchange::LeftWith() const { return New<ExchangeOpenVO>(std::string(KindOf(curPaging).word)); }

void Exchange::OnAfterShow() { DataPort::redV2->UpdateAllNode("root/shop"); }

void Exchange::OnAfterHide()
{
    ShowCurrency(0);
    CancelLater("RefreshHander");
}

/// Opens the shop with this word, or the first one if the word is unknown.
void Exchange::ListChoose(const std::string& typeOpen)
{
    const auto* shop = std::ranges::find(shops, typeOpen, &ShopKind::word);
    tabCont->OnSwitchTab(shop == shops.end() ? 0 : int32_t(shop - shops.begin()));
}

/// Opens the shop of a tab. The last tab opens another screen; when the player comes back, the previous shop is still chosen.
void Exchange::OnClickTab(int32_t index)
{
    if (size_t(index) == shops.size()) {
        tabCont->Chosen(int32_t(std::ranges::find(shops, curPaging, &ShopKind::type) - shops.begin()));
        MainController::OpenUI(pointShop);
        return;
    }
    Choose(nullptr);
    SetPaging(shops.at(size_t(index)).type);
}

/// Shows a currency in the title bar instead of the previous one. 0 shows none.
void Exchange::ShowCurrency(int32_t key)
{
    const int32_t before = std::exchange(currency_, key);
    if (before != 0)
        MainTop::SetMoneyTypeDic(before, /*isAdd=*/false);
    if (key != 0)
        MainTop::SetMoneyTypeDic(key, /*isAdd=*/true);
}

/// Shows one of the shops. Goods that change are requested from the server.
void Exchange::SetPaging(ExchangeCellType paging)
{
    curPaging = paging;
    loading_.erase(paging);
    const ShopKind& kind = KindOf(paging);
    ShowCurrency(kind.currency);
    refreshCont->Shown(IsFetched(paging));
    commonTabs->Shown(paging == ExchangeCellType::Common);
    txt_guildSale->Shown(false);
    if (paging == ExchangeCellType::Common)
        commonTabs->OnSwitchTab(int32_t(ExchangeCommonCellType::Hot));
    else if (paging == ExchangeCellType::Ranking)
        Show(DataPort::exchange->GetPagingRankingItems(/*page=*/0));
    else if (paging == ExchangeCellType::Guild && !DataPort::guild->userGuild && DataPort::user->data->gid != 0)
        Request("Guild.init").Send(*this, [](Exchange& screen) { screen.AskFor(ExchangeCellType::Guild, Renewal::None); });
    else
        AskFor(paging, Renewal::None);
    SeeNews();
}

/// Removes the red dot for new goods in the open shop.
void Exchange::SeeNews()
{
    const auto news = KindOf(curPaging).news;
    if (news != RedMessage::TypeShopRefresh::None && DataPort::redV2->GetShopRefreshData(news) > 0)
        DataPort::redV2->SetShopRefreshData(news, /*status=*/0);
}

void Exchange::SetCommonPaging(int32_t page)
{
    commonCurPaging = page;
    Choose(nullptr);
    Show(DataPort::exchange->GetPagingCommonItems(page));
}

/// Requests the goods of a shop. They aren't shown if the player has opened another shop before the reply.
void Exchange::AskFor(ExchangeCellType shop, Renewal renewal)
{
    loading_.insert(shop);
    const auto answer = [self = Ref<Exchange>(*this), shop, renewal](const Port_Exchange::Items& items) {
        if (!self)
            return;
        self->loading_.erase(shop);
        if (self->curPaging != shop)
            return;
        if (renewal == Renewal::Paid)
            TipPort::ViewSys(Language::DebugGet(5018)); // "New goods are on the shelves."
        self->ShowFetched(items);
    };
    Port_Exchange& port = *DataPort::exchange;
    if (shop == ExchangeCellType::Silver)
        port.GetPagingSilverItems(answer, renewal);
    else if (shop == ExchangeCellType::Ladder)
        port.GetPagingLadderItems(answer, renewal);
    else
        port.GetPagingGuildItems(answer, renewal);
}

/// Shows the goods that the server has sent, and when and at what price the shop gets new ones.
void Exchange::ShowFetched(const std::vector<Ptr<ExchangeItemData>>& items)
{
    Show(items);
    Choose(nullptr); // removes the selection from an earlier visit
    list->BeginAt(0);
    const auto& shop = DataPort::exchange->Shop(curPaging);
    refreshCont->scale = glm::vec2(1);
    RefreshTime->text = Language::DebugGet(5003, { shop.TimeString }); // "New goods at {0}"
    RefreshMoney->text = std::to_string(shop.RefreshMoney);
    ShowRefreshes();
    if (curPaging == ExchangeCellType::Guild)
        ShowGuildSale();
}

void Exchange::Show(std::vector<Ptr<ExchangeItemData>> items)
{
    items_ = std::move(items);
    list->Rows(items_);
}

/// Returns how many paid renewals of the goods the player's VIP level allows on a day.
int32_t Exchange::Allowed() const
{
    const auto row = DataPort::vip->SelectFirstBase(vipLv_);
    const auto column = KindOf(curPaging).refreshes;
    return row && column ? (*row).*column : 0;
}

void Exchange::ShowRefreshes()
{
    const int32_t allowed = Allowed(), left = allowed - DataPort::exchange->PaidRefreshes(curPaging);
    RefreshNumTxt->text = Language::DebugGet(5001, { fmt::format("{}/{}", left, allowed) }); // "Refreshes left: {0}"
}

/// Shows by how many percent the research of the player's guild reduces the prices.
void Exchange::ShowGuildSale()
{
    const auto& guild = DataPort::guild->userGuild;
    const auto research = DataPort::user->data->gid != 0 && guild ? guild->GetUserGuildScience(GuildScienceType::PRICE) : nullptr;
    const int32_t sale = research ? research->Count() : 0;
    txt_guildSale->text = sale != 0 ? Language::DebugGet(5005, { sale }) : Language::DebugGet(5004); // "Your guild…", "Guild…"
    txt_guildSale->Shown(true);
}

/// Called each second: requests new goods when they are due.
void Exchange::RefreshHander()
{
    if (object->ActiveInScene())
        SeeNews();
    if (!object->ActiveInScene() || !IsFetched(curPaging) || loading_.contains(curPaging) || !DataPort::exchange->isTimeToRefresh(curPaging)
        || !DataPort::exchange->Shop(curPaging).items)
        return;
    AskFor(curPaging, Renewal::Due);
    TipPort::ViewSys(Language::DebugGet(5002)); // "New goods have arrived."
}

void Exchange::Refresh()
{
    if (!IsFetched(curPaging))
        return;
    const auto& shop = DataPort::exchange->Shop(curPaging);
    if (DataPort::user->data->spar < shop.RefreshMoney)
        return TipPort::ViewSys(Language::DebugGet(14)); // "Not enough pearls."
    if (DataPort::exchange->PaidRefreshes(curPaging) >= Allowed())
        return TipPort::ViewSys(Language::DebugGet(5017)); // "No more refreshes today."
    AskFor(curPaging, Renewal::Paid);
}

/// Updates the number of paid renewals after a new VIP level, which may allow more.
void Exchange::OnChangeUser()
{
    const int32_t vip = DataPort::user->data->vip;
    if (std::exchange(vipLv_, vip) != vip && IsFetched(curPaging))
        ShowRefreshes();
}

// ---- Buying ----

/// Selects an article that was tapped, unless the player can't buy it.
void Exchange::OnPick(int32_t index)
{
    const auto item = items_.at(size_t(index));
    if (IsFetched(item->shopType) && item->isBuy == 1)
        return TipPort::ViewSys(Language::DebugGet(5015)); // "You have bought this already."
    const auto chosen = New<EItemCellData>(item);
    const auto mount = chosen->thing->originData.Record<Base_ride>();
    if (mount && !RidePort::IsCanBuyRide(*mount))
        return TipPort::ViewSys(Language::DebugGet(5027, { int64_t(mount->tower) })); // "Reach floor {0} of the tower first."
    Choose(chosen);
    WeakTip::onClickBtnNext(object, "ShopItemClick"); // continues the tutorial, which has waited until the goods were there
}

/// Selects an article, or none, and shows its price.
void Exchange::Choose(Ptr<EItemCellData> chosen)
{
    currBuyCell = std::move(chosen);
    for (const auto& item : items_)
        item->isSelect = currBuyCell && item == currBuyCell->data;
    list->Refresh();
    moneyType->Shown(bool(currBuyCell));
    btnBuy->grey = !currBuyCell || IsOwned(*currBuyCell->data);
    // Several pieces can only be bought of ordinary items (type 1), not of costumes and mounts.
    btnSeveral->Shown(currBuyCell && currBuyCell->data->shopType == ExchangeCellType::Common && currBuyCell->data->type == 1);
    txtMoney->text = currBuyCell ? std::to_string(currBuyCell->money) : "";
    txtAsk->text = Language::DebugGet("shop/pick", {});
    if (!currBuyCell)
        return;
    moneyType->src = DataPort::func->MoneyIcon(currBuyCell->data->priceType);
    const std::string name = Func::ColorQuality(currBuyCell->name, currBuyCell->thing->quality);
    txtAsk->text = Language::DebugGet(5006, { fmt::format(" {} {} ", name, currBuyCell->num) }); // "Buy {0}"
}

void Exchange::onClickBuy()
{
    if (!currBuyCell)
        return TipPort::ViewSys(Language::DebugGet(5007)); // "Choose something first."
    const ExchangeItemData& item = *currBuyCell->data;
    if (IsOwned(item))
        return TipPort::ViewSys(Language::DebugGet(5015)); // "You have bought this already."
    if (!DataPort::exchange->CheckMoney(item, currBuyCell->num))
        return;
    if (item.shopType != ExchangeCellType::Ranking)
        return AskToBuy();
    const auto offer = New<TipBuyVo>();
    offer->baseId = item.id;
    offer->moneyType = item.priceType;
    offer->price = static_cast<float>(item.price);
    offer->name = currBuyCell->thing->name;
    offer->info = currBuyCell->thing->info;
    offer->originData = currBuyCell->thing;
    offer->onBuy = [self = Ref<Exchange>(*this), vo = offer.Weak()](Ref<GameObject> dialog) {
        if (const auto bought = vo.lock(); bought && self)
            self->BuyRanking(bought->num, dialog);
    };
    TipPort::ViewBuy(offer);
}

void Exchange::AskToBuy()
{
    TipPort::ViewAnswerVO({ .title = Language::DebugGet(5008), // "Notice"
        .content = Language::DebugGet(5009, { currBuyCell->name }), // "Buy {0}?"
        .isAnswer = true,
        .enterBtnName = Language::DebugGet(1), // "OK"
        .cancelBtnName = Language::DebugGet(25), // "Not now"
        .onEnter = [self = Ref<Exchange>(*this)] {
            if (self)
                self->ConfirmPurchase();
        } });
    WeakTip::onClickBtnNext(object, "ShopBuyAnswer");
}

void Exchange::ConfirmPurchase()
{
    if (!currBuyCell) // the goods have changed since the player was asked
        return TipPort::ViewSys(Language::DebugGet(5011)); // "This is no longer for sale at that price."
    if (!DataPort::exchange->CheckMoney(*currBuyCell->data, currBuyCell->num))
        return;
    const ExchangeItemData& item = *currBuyCell->data;
    Request("Exchange.Buy", { { "type", int32_t(item.shopType) }, { "index", item.index }, { "id", item.id }, { "num", currBuyCell->num } })
        .Send(*this, &Exchange::OnBought);
}

/// Shows a notice about the result of a purchase. If the server has refused it, the reply contains a key that names the reason.
void Exchange::OnBought(const json::object& reply)
{
    const auto item = currBuyCell ? currBuyCell->data : nullptr;
    // "Not enough pearls.", "This is no longer for sale…", "Your arena rank is too low…", "Rank {0} is too low…", "Fight in the arena…"
    constexpr std::array<std::pair<const char*, int32_t>, 5> refusals { std::pair("noMoney", 5010), std::pair("noPrice", 5011),
        std::pair("noGroup", 5012), std::pair("noRank", 5013), std::pair("noLadder", 5014) };
    for (const auto& [key, text] : refusals) {
        if (!reply.contains(key))
            continue;
        const auto& ladder = DataPort::ladder->userLadder;
        return TipPort::ViewSys(text == 5013 ? Language::DebugGet(text, { int64_t(ladder ? ladder->rank : 0) }) : Language::DebugGet(text));
    }
    if (reply.contains("bought")) {
        TipPort::ViewSys(Language::DebugGet(5015)); // "You have bought this already."
    } else {
        WeakTip::onClickBtnNext(object, "BuyItem");
        TipPort::ViewSys(Language::DebugGet(5016)); // "Bought."
        world.Get<audio::Mixer>().Play("BuyItem");
    }
    if (item)
        ReFreshOnce(item);
    DataPort::ladder->UpdateBaseInfo();
}

/// Opens the dialog in which the player chooses how many pieces he buys.
void Exchange::OnClickSeveral()
{
    if (currBuyCell)
        buyCell->Show(currBuyCell->data);
}

void Exchange::OnBoughtSeveral() { DataPort::ladder->UpdateBaseInfo(); }

/// Marks an article as bought and deselects it. In the common shop this only concerns costumes and mounts, since other articles can be
/// bought again.
void Exchange::ReFreshOnce(const Ptr<ExchangeItemData>& item)
{
    constexpr int32_t costume = 2;
    if (item->shopType == ExchangeCellType::Common && item->type < costume)
        return;
    DataPort::exchange->AfterBuy(item->shopType, item->index, commonCurPaging);
    Choose(nullptr);
}

/// Buys an article in the shop for ranked matches, and then closes the dialog.
void Exchange::BuyRanking(int32_t count, const Ref<GameObject>& dialog)
{
    if (!currBuyCell || !DataPort::exchange->CheckMoney(*currBuyCell->data, count))
        return;
    const ExchangeItemData& item = *currBuyCell->data;
    Request("Matching.BuyFromShop", { { "Mtype", item.priceType }, { "id", item.id }, { "num", count } })
        .Send(*this, [dialog](Exchange&, const json::object& reply) {
            if (reply.contains("noMoney"))
                return TipPort::ViewSys(Language::DebugGet(5010)); // "Not enough pearls."
            const json::value* awards = reply.if_contains("addWards");
            if (!awards)
                return;
            if (dialog)
                MainController::CloseUI(dialog->name);
            TipPort::ViewSys(Language::DebugGet(5016)); // "Bought."
            TipPort::ViewAwardList(values::TextForm(*awards));
        });
}
