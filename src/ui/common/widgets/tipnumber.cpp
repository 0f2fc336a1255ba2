#include "ui/common/widgets/tipnumber.h"

#include "data/base/dataport.h"
#include "data/equipment/records.h"
#include "data/gems-items/goods.h"
#include "data/gems-items/port.h"
#include "data/texts/language.h"
#include "data/things/funcport.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(TipSelectNum, cell, txtNameHas, txtCurrSelect, slide, btnAdd, btnSub, OnChangValueSlide, OnClickAdd, OnClickSub, OnClickEnter,
    OnClickClose)
DESCRIBE(TipSellItem, cell, txtName, txtHas, txtNum, txtMoney, imgMoney, onClickSub, onClickAdd, onClickMax, onClickSell, onClickClose)

namespace {

enum Text : int32_t { Owned = 102, Chosen = 419 };

/// Returns the request to sell a thing. A piece of equipment is named by its own id, as two pieces of one kind may differ in level and
/// gems.
Request SaleOf(const Any& record, const ISell& goods, int32_t count)
{
    if (const auto piece = record.Record<User_equip>())
        return Request("Equip.sellEquip", { { "id", piece->id }, { "issell", 1 } });
    return Request("Item.sell", { { "ids", fmt::format("{}:{}", goods.sellValue(), count) } });
}

}

/// Opens the window with the present count, which also comes back if the player cancels.
void TipSelectNum::UpdateUI()
{
    OldInitNum = data->currNum;
    OnRecordsChanged();
    selectNum = -1; // unlike any count, so that Choose draws it
    Choose(data->currNum);
}

/// Updates how many the player has, which also limits how many can be chosen.
void TipSelectNum::OnRecordsChanged()
{
    if (!data)
        return;
    const auto shown = New<CommonCellData>(data->itemObj);
    const auto owned = static_cast<int32_t>(std::min<int64_t>(DataPort::item->GetUserHasNum(shown->award), INT32_MAX));
    shown->hideNum = true;
    cell->Data(shown);
    txtNameHas->text = shown->name + "    " + M::Language::DebugGet(Owned, { owned });
    data->maxNum = std::min(data->maxNum, owned);
    slide->touch = btnAdd->touch = btnSub->touch = owned > 0 ? Touchable::On : Touchable::Off;
}

/// Sets the count, and then the slider. The count isn't read from the slider again, so rounding can't change it.
void TipSelectNum::Choose(int32_t count)
{
    count = std::clamp(count, 0, std::max(data->maxNum, 0));
    if (std::exchange(selectNum, count) == count)
        return;
    slide->Value(data->maxNum > 0 ? static_cast<float>(count) / data->maxNum : 0);
    txtCurrSelect->text = M::Language::DebugGet(Chosen, { count });
    if (data->CloseCB)
        data->CloseCB(count);
}

void TipSelectNum::OnChangValueSlide(float value)
{
    if (data)
        Choose(static_cast<int32_t>(std::lround(value * data->maxNum)));
}

void TipSelectNum::OnClickEnter() { Close(selectNum); }
void TipSelectNum::OnClickClose() { Close(OldInitNum); }

void TipSelectNum::Close(int32_t count)
{
    if (data && data->CloseCB)
        data->CloseCB(count);
    MainController::CloseUI(object->name);
}

/// Shows the thing to sell and its price.
void TipSellItem::OnBeforeShow()
{
    data = GetPinelineData();
    OnRecordsChanged();
    const auto& shown = cell->Data();
    cell->onPointerClick = [](auto) { };
    txtName->text = shown->name;
    // The price is a text like "spar:20", or only a number for gold.
    const std::vector<std::string> price = values::Split(shown->sell, ':');
    money = price.empty() ? 0 : values::ParseInt(price.back());
    imgMoney->src = DataPort::func->MoneyIcon(price.size() > 1 ? price.front() : "gold");
    imgMoney->Shown(true);
    Choose(1);
    if (const auto piece = data.Record<User_equip>()) // asks what the sale brings, as chips and gems come back, too
        Request("Equip.sellEquip", { { "id", piece->id }, { "issell", 0 } }).Quietly().Send(*this, &TipSellItem::TellAll);
}

void TipSellItem::OnRecordsChanged()
{
    const auto shown = New<CommonCellData>(data);
    cell->Data(shown);
    numMax = std::max(shown->num, 1); // a piece of equipment has no count
    txtHas->text = M::Language::DebugGet(Owned, { numMax });
}

/// Lists everything that the sale would bring.
void TipSellItem::TellAll(const json::object& reply)
{
    const json::value* awards = reply.if_contains("addawards_string");
    if (!awards)
        return;
    std::string list;
    for (const std::string& entry : values::Split(values::TextForm(*awards))) {
        const CommonCellData thing(entry);
        list += fmt::format("{}{} × {}", list.empty() ? "" : ", ", thing.name, thing.num);
    }
    imgMoney->Shown(false);
    txtMoney->text = list;
}

/// Sets how many things to sell, and shows their price.
void TipSellItem::Choose(int32_t count)
{
    numCurr = std::clamp(count, 1, numMax);
    txtNum->text = std::to_string(numCurr);
    if (imgMoney->Shown()) // otherwise the label lists everything that the sale brings
        txtMoney->text = std::to_string(int64_t(numCurr) * money);
}

void TipSellItem::onClickSell()
{
    const auto goods = data.Record<ISell>();
    if (!goods)
        return onClickClose();
    SaleOf(data, *goods, numCurr).Finishes().Send(*this, [](TipSellItem& tip, const json::object& reply) {
        TipPort::ShowAwards(reply);
        if (Ref<TipSellItem>(tip))
            tip.onClickClose();
    });
}

void TipSellItem::onClickClose() { MainController::CloseUI(object->name); }
