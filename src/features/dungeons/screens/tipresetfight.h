#pragma once

#include "data/dungeons/sweepvo.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <numeric>

/// Asks the player whether to buy new attempts at a stage.
class TipResetFight : public UIViewController<TipResetFightVO> {
public:
    static void Show(TipResetFightVO vo);
    void OnClickEnter();
    void OnClickClose();

private:
    void UpdateUI() override;

    Ref<Label> txtCost, txtResetNum;
};

/// Up to three costs. Each has a line of text and a price in pearls.
struct RaidsTipVO {
    std::vector<std::string> info;
    std::vector<int32_t> money;
    std::function<void()> cb;
};

/// Asks the player whether to pay several costs at once, and then calls `cb`. If there are no costs, `cb` is called without a question.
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
