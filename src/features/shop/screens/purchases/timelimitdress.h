#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class Countdown;
struct Base_dress_discount;

/// A button on the main screen that opens an offer of costumes. It is visible until the offer ends.
class TimelimitDressBtn : public Box {
private:
    void OnStart() override;
    void Refresh();
    void Open();
    void OnOver() { Shown(false); }

    Ref<Countdown> timer;
};

/// A window that offers two costumes together at a reduced price.
class TimelimitDressTip : public UIViewController<> {
private:
    void OnBeforeShow() override;
    void OnAfterHide() override;
    void OnDestroy() override;
    void OnOver();
    void OnClickBuy();
    void Buy();
    void ShowOwned();
    bool IsOver() const;
    /// Returns the reduced price in pearls.
    int32_t Price() const;

    Ref<Image> picture; // a figure in both costumes
    Ref<Label> txtPrice, txtOrgPrice, txtDiscount, txtTime;
    Ref<Countdown> timer;
    std::vector<Ref<CommonCell>> icon;
    std::vector<Ref<Label>> txt_sex, txtName, txtGives;
    Ref<Button> btnBuy;
    Ptr<Base_dress_discount> base_Dress_Discount;
    bool bHave = false; // whether the player has one of the costumes already
};
