#pragma once

#include "platform/data.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;

/// The data of a window in which the player chooses how many of a thing to use. `CloseCB` is called for every change, and with the original
/// count when the player cancels.
struct TipSelectNumVO {
    Any itemObj;
    int32_t currNum = 0, maxNum = 0;
    std::function<void(int32_t)> CloseCB;
};

/// A window with a slider, in which the player chooses how many of a thing to use.
class TipSelectNum : public UIViewController<TipSelectNumVO> {
public:
    /// Handler of the slider, whose value is a share from 0 to 1.
    void OnChangValueSlide(float value);
    void OnClickAdd() { Choose(selectNum + 1); }
    void OnClickSub() { Choose(selectNum - 1); }
    void OnClickEnter();
    void OnClickClose();

private:
    void UpdateUI() override;
    void OnRecordsChanged() override;
    void OnBackKey() override { OnClickClose(); }
    void Choose(int32_t count);
    void Close(int32_t count);

    Ref<CommonCell> cell;
    Ref<Label> txtNameHas, txtCurrSelect;
    Ref<Slider> slide;
    Ref<Button> btnAdd, btnSub;
    int32_t selectNum = 0, OldInitNum = 0;
};

/// A window for selling things of one kind from the bag.
class TipSellItem : public UIViewController<> {
public:
    void onClickSub() { Choose(numCurr - 1); }
    void onClickAdd() { Choose(numCurr + 1); }
    void onClickMax() { Choose(numMax); }
    void onClickSell();
    void onClickClose();

private:
    void OnBeforeShow() override;
    void OnRecordsChanged() override;
    void Choose(int32_t count);
    void TellAll(const json::object& reply);

    Ref<CommonCell> cell;
    Ref<Label> txtName, txtHas, txtNum, txtMoney;
    Ref<Image> imgMoney;
    Any data;
    int32_t numCurr = 1, numMax = 1, money = 0;
};
