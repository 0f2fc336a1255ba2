#pragma once

#include "platform/any.h"
#include "platform/gameobject.h"

#include <functional>

/// The argument of the purchase dialog: `TipPort::ViewBuy(New<TipBuyVo>(...))`.
struct TipBuyVo {
    std::string name, info;
    float price = 0; // for one piece
    std::string moneyType = "spar";
    std::function<void()> onCancel, onSuccess;
    std::function<void(int32_t num)> OnNumberChange;
    /// If set, it is called instead of sending the dialog's own request. It must close the dialog.
    std::function<void(Ref<GameObject> dialog)> onBuy;
    Any originData; // the article, in any form that CommonCellData accepts
    int32_t num = 0; // the number that the player has chosen
    int32_t baseId = 0; // the id that the request names: of the article, or of its row in a shop
    bool isChangeNum = true; // whether the player can choose the number
    int32_t tableType = 2; // a parameter of the request "Item.BuyItem"
    bool showAwardList = true;
};
