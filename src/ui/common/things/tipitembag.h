#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class CommonCell;
class CostRow;

/// The data of a window that shows things, such as a cost or what an action will give, and asks whether to go on.
struct TipItemBagVO {
    std::string award, info;
    std::string strBtnEnter, strBtnBack; // the texts of the buttons; if empty, the first has its usual text, and the second is hidden
    std::string strBtnEnterTip; // a hint for the player, such as the chance of success
    std::function<void()> actionEnter, actionClose;
    std::function<void(int32_t index, Ref<CommonCell> cell)> actionUpdataCell;
    // 0: the usual window; 1: one for work on gems, which shows the things as its cost, and the hint beside the button
    int32_t panelType = 0;
    bool isShowNum = true;
};

/// A window that shows things, such as a cost, and asks whether to go on.
class TipItemBag : public UIViewController<TipItemBagVO> {
public:
    /// Opens the window, unless it is open already.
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

/// The contents of a bag. Those in `awardLock` are still locked, and shown in grey.
struct TipInBagVO {
    std::string award, awardLock, info;
};

/// Shows the contents of a bag, or a plain award text. In the second case, closing the window shows each award in a rising line.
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
