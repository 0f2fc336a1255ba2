#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class Countdown;
struct User_charge_gift;

/// A gift pack in the list.
class LimitGiftBtnCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<Label> txt_name;
};

/// The details of a gift pack: its content, its price and its remaining time.
class LimitGiftPanelController : public Column {
public:
    void SetData(const Ptr<User_charge_gift>& gift);

    Signal<> OnClickCharge, OnTimeEnd;

private:
    void OnClickBuy() { OnClickCharge(); }
    void OnOver() { OnTimeEnd(); }
    void UpdateUICost(const User_charge_gift& gift);
    void SetTextFormat(const Ptr<User_charge_gift>& gift);

    Ref<Image> img_log;
    Ref<Label> txt_name, txt_spar, txt_orgPrice, txt_cout, txt_time, shadow;
    std::vector<Ref<Label>> outline; // copies of the name, moved a little to each side, which are the outline
    Ref<Widget> timeShadow;
    Ref<Countdown> timer;
    Ref<CellItemList> trans_awards;
    Ref<Button> btnBuy;
};

/// Gift packs that are sold for a limited time, for real money or for currencies of the game.
class LimitGiftController : public UIViewController<> {
private:
    void OnCreate() override;
    void OnAfterShow() override;
    void UpdateUICallBack();
    void OnClickChangePage(int32_t index);
    void OnClickPanelCharge();
    void OnActTimeEnd();
    void OnBought(const json::object& reply);

    Ref<List> tab;
    Ref<LimitGiftPanelController> panel_limitGift;
    Ref<Widget> cont;
    Ptr<User_charge_gift> ucg; // the selected pack
    int32_t curGid = -1, endedGid_ = -1;
    ClickGuard guard_ { 2 };
    bool isLoaded_ = false;
};
