#pragma once

#include "data/shop/tipbuyvo.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;

/// The purchase dialog for one or several pieces of an article: `TipPort::ViewBuy(New<TipBuyVo>(...))`.
class TipBuy : public UIViewController<TipBuyVo> {
public:
    /// Returns the next multiple of ten above or below `count`, but at least 1 and at most `MostToBuy`.
    static int32_t getNumFormat(int32_t count, bool isAdd);

    void OnUpdataNum(bool isAdd) { Choose(num + (isAdd ? 1 : -1)); }
    /// Chooses the next multiple of ten.
    void OnClickMaxMin(bool isAdd) { Choose(getNumFormat(num, isAdd)); }
    /// Buys the chosen number.
    void OnEnter();
    void OnCancel();

private:
    void UpdateUI() override;
    void OnBackKey() override { OnCancel(); }
    void Choose(int32_t count);
    /// Returns the price of all pieces. Prices may have fractions.
    float Total() const { return data->price * static_cast<float>(num); }
    /// Returns whether the player can pay. If not, a message says so.
    bool CheckMoney() const;
    void BuySuccess(const json::object& reply);

    Ref<CommonCell> cell;
    Ref<Label> txtName, txtInfo, txtPrice, txtNum;
    Ref<Image> imgCurrency;
    Ref<Widget> boxNum;
    int32_t num = 1;
};
