#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <numeric>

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

/// One line of text and one price in pearls for each cost, at most three.
struct RaidsTipVO {
    std::vector<std::string> info;
    std::vector<int32_t> money;
    std::function<void()> cb;
};

/// Asks whether the player pays several things at once, and calls `cb` then. Without any cost it is called without a question.
class RaidsTip : public UIViewController<RaidsTipVO> {
public:
    static void Show(RaidsTipVO vo);
    void onClickBuy();
    void onClickBClose();

private:
    void UpdateUI() override;
    int32_t Sum() const { return std::accumulate(data->money.begin(), data->money.end(), 0); }

    std::vector<Ref<Widget>> cells;
    std::vector<Ref<Label>> txt_info, txt_money;
    Ref<Label> txt_spar;
};
