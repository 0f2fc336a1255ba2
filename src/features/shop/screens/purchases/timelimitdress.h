#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class Countdown;
struct Base_dress_discount;

/// The main screen's button for an offer of costumes, which is there until the offer ends.
class TimelimitDressBtn : public Box {
private:
    void OnStart() override;
    void Refresh();
    void Open();
    void OnOver() { Shown(false); }

    Ref<Countdown> timer;
};

/// Two costumes together, for less than they cost alone.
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
    /// Returns the reduced price as the player sees it.
    int32_t Price() const;

    Ref<Image> picture; // both costumes, worn
    Ref<Label> txtPrice, txtOrgPrice, txtDiscount, txtTime;
    Ref<Countdown> timer;
    std::vector<Ref<CommonCell>> icon;
    std::vector<Ref<Label>> txt_sex, txtName, txtGives;
    Ref<Button> btnBuy;
    Ptr<Base_dress_discount> base_Dress_Discount;
    bool bHave = false;
};
