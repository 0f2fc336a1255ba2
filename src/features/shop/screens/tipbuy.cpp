#include "features/shop/screens/tipbuy.h"

#include "data/base/baseidset.h"
#include "data/base/dataport.h"
#include "data/gems-items/rows.h"
#include "data/shop/afford.h"
#include "data/shop/marketgoods.h"
#include "data/things/funcport.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/mainscreen/maintop.h"

#include <fmt/format.h>

DESCRIBE(TipBuy, cell, txtName, txtInfo, txtPrice, txtNum, imgCurrency, boxNum, OnUpdataNum, OnClickMaxMin, OnEnter, OnCancel)

namespace {

/// Returns whether the article is an experience potion, given as a row of the table. There is a separate request to buy these.
bool IsExpItem(const Any& thing)
{
    const auto item = thing.Record<Base_item>();
    return item && std::ranges::find(BaseIDSet::ITEM_EXP_BOTTLE, item->id) != BaseIDSet::ITEM_EXP_BOTTLE.end();
}

/// Returns the request that buys the offer. Which one it is depends on the currency and on the kind of item.
Request PurchaseOf(const TipBuyVo& offer)
{
    if (offer.moneyType == "point")
        return Request("Point.BuyGoods", { { "gid", offer.baseId }, { "num", offer.num } });
    if (offer.moneyType == "pumpScore")
        return Request("BoxPump.exchange", { { "id", offer.baseId } });
    if (IsExpItem(offer.originData))
        return Request("Item.BuyExpItem", { { "iid", offer.baseId }, { "num", offer.num } });
    return Request("Item.BuyItem", { { "iid", offer.baseId }, { "num", offer.num }, { "tableType", offer.tableType } });
}

}

void TipBuy::UpdateUI()
{
    num = 1; // resets the number from the last purchase
    txtName->text = data->name;
    txtInfo->text = data->info;
    imgCurrency->src = DataPort::func->MoneyIcon(data->moneyType);
    boxNum->Shown(data->isChangeNum);
    const auto shown = data->originData.Record<CommonCellData>();
    cell->Data(shown ? shown : New<CommonCellData>(data->originData));
    Choose(num);
}

int32_t TipBuy::getNumFormat(int32_t count, bool isAdd)
{
    const int32_t over = count % 10;
    return std::clamp(isAdd ? count + 10 - over : over == 0 ? count - 10 : count - over, 1, MostToBuy);
}

void TipBuy::Choose(int32_t count)
{
    num = std::clamp(count, 1, MostToBuy);
    txtNum->text = std::to_string(num);
    txtPrice->text = fmt::format("{:.7g}", Total());
    if (data->OnNumberChange)
        data->OnNumberChange(num);
}

bool TipBuy::CheckMoney() const
{
    // The client only knows the amounts of these currencies. For others the server checks whether the player can pay.
    constexpr std::array<std::string_view, 4> known { "gold", "spar", "point", "pumpScore" };
    return std::ranges::find(known, data->moneyType) == known.end() || Afford(data->moneyType, Total());
}

void TipBuy::OnEnter()
{
    data->num = num;
    if (!CheckMoney())
        return;
    if (data->onBuy)
        return data->onBuy(object);
    PurchaseOf(*data).Send(*this, &TipBuy::BuySuccess);
}

void TipBuy::BuySuccess(const json::object& reply)
{
    object->Destroy();
    if (data->onSuccess)
        data->onSuccess();
    if (const json::value* awards = reply.if_contains("addWards"); awards && data->showAwardList)
        TipPort::ViewAwardList(values::TextForm(*awards));
    if (const auto bar = MainTop::instances())
        bar->upDataUI(); // the title bar may show the number of what was bought
}

void TipBuy::OnCancel()
{
    MainController::CloseUI(object->name);
    if (data && data->onCancel)
        data->onCancel();
}
