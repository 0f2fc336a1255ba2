#pragma once

#include "data/heroes/port.h"

/// The argument of the line-up screen, "FormationV2".
struct FormationV2VO {
    FormationType type = FormationType::NORMAL;
    /// Called by the button at the bottom of the screen. If `btnType` is 1, this button saves the line-up and closes the screen; otherwise
    /// every change is saved at once.
    std::function<void()> fightBtnCallBack;
    int32_t btnType = 0;
    bool fujiangShow = true; // whether the line-up has a place for a lieutenant
    std::function<void()> API_CB; // called each time the line-up was saved
    std::function<void()> DestroyCB; // called when the screen closes
    // the currency or item that the fight costs, such as "action" or "ticket"; `fightNeed` is the amount
    std::string fightNeedStr = "action";
    int32_t fightNeed = 0;
};
