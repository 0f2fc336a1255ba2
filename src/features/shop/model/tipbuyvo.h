#pragma once

#include "platform/any.h"
#include "platform/gameobject.h"

#include <functional>

/// What the buy dialog offers: `TipPort::ViewBuy(New<TipBuyVo>(...))`.
struct TipBuyVo {
    std::string name, info;
    float price = 0; // of one
    std::string moneyType = "spar";
    std::function<void()> onCancel, onSuccess;
    std::function<void(int32_t num)> OnNumberChange;
    /// Buys in place of the dialog's own request, and closes the dialog.
    std::function<void(Ref<GameObject> dialog)> onBuy;
    Any originData; // the thing, as item cells take it
    int32_t num = 0; // how many the player has chosen
    int32_t baseId = 0;
    bool isChangeNum = true;
    int32_t tableType = 2;
    bool showAwardList = true;
};
