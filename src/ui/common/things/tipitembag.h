#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class CommonCell;
class CostRow;

/// Shows things, such as a cost or what an action will give, and asks whether to go on.
struct TipItemBagVO {
    std::string award, info;
    std::string strBtnEnter, strBtnBack; // empty: the usual word, no such button
    std::string strBtnEnterTip; // a hint above the buttons, such as the chance of success
    std::function<void()> actionEnter, actionClose;
    std::function<void(int32_t index, Ref<CommonCell> cell)> actionUpdataCell;
    int32_t panelType = 0; // 1: for work on gems; the things are its cost, and the hint is beside the button
    bool isShowNum = true;
};

class TipItemBag : public UIViewController<TipItemBagVO> {
public:
    /// While one asks, another is not shown.
    static void Show(TipItemBagVO vo);
    void OnEnter();
    void OnClose();

private:
    void UpdateUI() override;
    void OnBackKey() override { OnClose(); }

    Ref<Widget> panelNormal, panelGem, things;
    Ref<CostRow> costs;
    Ref<Label> txtInfo, txtEnterTip, txtEnterTip2;
    Ref<Button> btnClose, btnEnter, btnEnter2;
    Ref<CellItemList> cellAwardList;
};

/// What is in a bag: `awardLock` is there, but still locked.
struct TipInBagVO {
    std::string award, awardLock, info;
};

/// Shows such a bag, or a plain award text; closing that one counts its things up.
class TipInBag : public UIViewController<> {
public:
    static void Show(Any data, std::function<void()> closeCB = {});
    void OnClose();

private:
    void OnBeforeShow() override;
    void OnDestroy() override;
    void OnBackKey() override { OnClose(); }

    Ref<Label> txtInfo;
    Ref<CellItemList> cellAwardList;
    std::string award_;
    std::function<void()> closeCB_;
};
