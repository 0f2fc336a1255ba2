#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/drawport.h"
#include "data/shop/records.h"
#include "data/shop/rows.h"
#include "data/shop/tipbuyvo.h"
#include "data/things/commoncelldata.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/shopcell.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <fmt/format.h>

namespace {

/// An article in the shop that takes the score of draws. Its price rises with each purchase.
struct CardShopItemCellVo {
    Ptr<Base_box_score_shop> baseData;
    std::string time;

    Ptr<CommonCellData> Thing() const { return New<CommonCellData>(fmt::format("{}:{}", baseData->award, baseData->numOrScore()[0])); }
    int32_t Price() const { return baseData->numOrScore()[1]; }
};

}

class CardShopItemCell : public Cell {
public:
    void Show(const Any& given) override
    {
        const auto vo = given.Record<CardShopItemCellVo>();
        shopCell->SetContent({ .thing = vo->Thing(), .currency = "pumpScore", .price = vo->Price() });
        txtTime->text = vo->time;
    }

private:
    Ref<ShopCell> shopCell;
    Ref<Label> txtTime;
};
DESCRIBE(CardShopItemCell, shopCell, txtTime)

/// A shop in which players pay with their score. Each card draw raises the score.
class CardShopController : public UIViewController<> {
private:
    void OnCreate() override;
    void Redraw();
    void Add(const std::string& ids, const std::string& time);
    void OnPick(int32_t index);

    Ref<Label> txtScore;
    Ref<List> list;
    std::vector<Ptr<CardShopItemCellVo>> goods_;
};
DESCRIBE(CardShopController, txtScore, list, OnPick)

void CardShopController::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::box->onValueChangedPointTW.Add(*this, &CardShopController::Redraw);
    DataPort::box->onValueChangedPointShopTW.Add(*this, &CardShopController::Redraw);
    Redraw();
    Request("BoxPump.openShop").Send(*this, &CardShopController::Redraw);
}

/// Adds articles from a list of heroes' ids, which the server sends. Invalid entries are skipped.
void CardShopController::Add(const std::string& ids, const std::string& time)
{
    for (const std::string& id : values::Split(ids)) {
        const int32_t pid = values::ParseInt(id);
        const auto row = DBH().SelectFirstDB<Base_box_score_shop>("base_box_score_shop", "award = ?", {}, { fmt::format("pf_{}", pid) });
        if (row)
            goods_.push_back(New<CardShopItemCellVo>(row, time));
    }
}

void CardShopController::Redraw()
{
    txtScore->text = std::to_string(DataPort::user->data->pumpScore);
    const auto& shop = DataPort::box->boxPointsShopTW;
    if (!shop)
        return;
    goods_.clear();
    Add(shop->rpid, shop->rtime);
    Add(shop->opid, shop->otime);
    list->Rows(goods_);
}

/// Opens the window in which the player buys an article for points.
void CardShopController::OnPick(int32_t index)
{
    const auto& vo = goods_.at(size_t(index));
    const auto thing = vo->Thing();
    const auto offer = New<TipBuyVo>();
    offer->baseId = vo->baseData->id;
    offer->moneyType = "pumpScore";
    offer->price = static_cast<float>(vo->Price());
    offer->originData = thing;
    offer->name = thing->name;
    offer->info = thing->info;
    offer->isChangeNum = false;
    TipPort::ViewBuy(offer);
}
