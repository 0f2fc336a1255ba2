#pragma once

#include "features/heroes/model/petport.h"

/// The data with which the line-up screen, "FormationV2", is opened.
struct FormationV2VO {
    FormationType type = FormationType::NORMAL;
    /// What the screen's own button does, if there is one. With `btnType` 1 the button saves and leads back; otherwise every change is
    /// saved at once.
    std::function<void()> fightBtnCallBack;
    int32_t btnType = 0;
    bool fujiangShow = true; // the lieutenant has a place, too
    std::function<void()> API_CB; // after each save
    std::function<void()> DestroyCB;
    std::string fightNeedStr = "action"; // what the fight costs
    int32_t fightNeed = 0;
};
