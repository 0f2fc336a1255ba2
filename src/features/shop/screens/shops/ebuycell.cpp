#include "features/shop/screens/shops/ebuycell.h"

#include "data/base/dataport.h"
#include "data/shop/marketgoods.h"
#include "data/shop/marketport.h"
#include "data/texts/language.h"
#include "data/things/funcport.h"
#include "features/shop/screens/tipbuy.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/shopcell.h"
#include "ui/framework/cells/commoncell.h"

DESCRIBE(EBuyCell, bought, cell, itemName, info, num, price, priceType, OnClickAddOrSub, OnClickMaxMin, OnBuy, OnCancel)

using M::Language;

void EBuyCell::Show(const Ptr<ExchangeItemData>& item)
{
    data = item;
    const auto thing = New<CommonCellData>(data->award);
    const int32_t count = std::max(1, thing->num);
    thing->num = count < 2 ? 0 : count;
    cell->Data(thing);
    itemName->text = thing->name;
    info->text = thing->info;
    priceType->src = DataPort::func->MoneyIcon(data->priceType);
    Choose(count);
    Shown(true);
}

/// Chooses the next multiple of ten.
void EBuyCell::OnClickMaxMin(bool isAdd) { Choose(TipBuy::getNumFormat(curNum, isAdd)); }

void EBuyCell::Choose(int32_t count)
{
    curNum = std::clamp(count, 1, MostToBuy);
    num->text = std::to_string(curNum);
    price->text = ShopCell::PriceText(DataPort::exchange->PriceOf(*data, curNum));
}

void EBuyCell::OnBuy()
{
    if (!DataPort::exchange->CheckMoney(*data, curNum))
        return;
    Request("Exchange.Buy", { { "type", int32_t(data->shopType) }, { "index", data->index }, { "id", data->id }, { "num", curNum } })
        .Send(*this, &EBuyCell::OnBought);
}

/// Shows how the purchase has ended. After some refusals the dialog stays open, so that the player can choose another number.
void EBuyCell::OnBought(const json::object& reply)
{
    // "Not enough pearls.", "This is no longer for sale at that price.", "Your arena rank is too low…" (twice), "Fight in the arena…"
    for (const auto& [key, text, closes] : { std::tuple("noMoney", 5010, false), std::tuple("noPrice", 5011, false),
             std::tuple("noGroup", 5012, false), std::tuple("noRank", 5012, false), std::tuple("noLadder", 5014, true) }) {
        if (!reply.contains(key))
            continue;
        Shown(!closes);
        return TipPort::ViewSys(Language::DebugGet(text));
    }
    const bool hadIt = reply.contains("bought");
    TipPort::ViewSys(Language::DebugGet(hadIt ? 5015 : 5016)); // "You have bought this already.", "Bought."
    if (!hadIt)
        world.Get<audio::Mixer>().Play("BuyItem");
    Shown(false);
    bought();
}
