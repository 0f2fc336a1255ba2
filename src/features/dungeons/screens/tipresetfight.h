#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

struct TipResetFightVO {
    int32_t resetNum = 0, cost = 0; // left today, and the price in pearls
    std::function<void()> EnterCB;
};

/// Asks before new attempts at a stage are bought.
class TipResetFight : public UIViewController<TipResetFightVO> {
public:
    static void Show(TipResetFightVO vo);
    void OnClickEnter();
    void OnClickClose();

private:
    void UpdateUI() override;

    Ref<Label> txtCost, txtResetNum;
};
