#pragma once

#include "data/activities/offers.h"
#include "platform/ui/widgets.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A row with a time of the day at which stamina is given away.
class UserBuyActionCell : public Row {
public:
    void SetData(const Ptr<UserActionGet>& window);

    Signal<> OnClickCell;

private:
    void OnClickGetAction();
    void OnClickReSign();

    Ref<Label> txt_time, txt_act, txt_cost;
    Ref<Widget> GetAct, ActResign, Getted, txtNoGet, getEff;
    Ptr<UserActionGet> uaa;
    ClickGuard guard_ { 2 };
};

/// The window in which the player gets stamina: free of charge at certain times of the day, and for pearls.
class TipBuyActionController : public UIViewController<> {
public:
    void OnClickBuyAction();
    void OnClickHelp();
    void OnClickOpenVIPUI();

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void SetGetActionUI();
    void UpdateBuyActionUI();
    void OnClickBuyTimeAction(int32_t index);
    void Collect(int32_t index, const char* request);

    std::vector<Ref<UserBuyActionCell>> cells;
    std::vector<Ptr<UserActionGet>> userAction;
    Ref<Label> txt_cost, txt_action, txt_vipleast;
    Ref<Widget> objCan, objNon;
    /// The price of the next purchase in pearls, and how often the player can still buy stamina today.
    int32_t sparCostGet = 0, leastTime = 0;
};
