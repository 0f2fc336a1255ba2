#pragma once

#include "platform/ui/widgets.h"

class CommonCell;
class ExchangeItemData;

/// The dialog to buy several pieces of an article in the common shop.
class EBuyCell : public Box {
public:
    void Show(const Ptr<ExchangeItemData>& item);

    Signal<> bought;

private:
    void OnClickAddOrSub(bool isAdd) { Choose(curNum + (isAdd ? 1 : -1)); }
    void OnClickMaxMin(bool isAdd);
    void OnBuy();
    void OnCancel() { Shown(false); }
    void OnBought(const json::object& reply);
    void Choose(int32_t count);

    Ref<CommonCell> cell;
    Ref<Label> itemName, info, num, price;
    Ref<Image> priceType;
    Ptr<ExchangeItemData> data;
    int32_t curNum = 1;
};
