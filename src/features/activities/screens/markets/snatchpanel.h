#pragma once

#include "features/activities/model/snatch.h"
#include "features/activities/screens/panels.h"
#include "platform/ui/list.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class PointShopController;

/// A raffle: players buy shares of prizes for pearls, and one of them wins each prize. The panel shows the current draws and the latest
/// winners. It belongs to the activity hall, and to plans of the type P4_GetPrize, which also give points for the shares.
class SnatchPanel : public ActivityPanel {
public:
    void OpenActivity(ActivityType) override { Open(Snatch()); }
    void OpenPlan(const Ptr<Base_plan>& plan) override { Open(Snatch(plan)); }

    /// Buys one share. The server checks whether any are left.
    void Buy(const SnatchGoods& goods);

private:
    void OnCreate() override;
    void Open(Snatch snatch);
    void ShowGoods();
    void ShowLog();
    void ShowPoints();
    std::string PointText(int32_t type, int32_t times, int32_t text, int32_t textOver) const;
    void OnClickLog(bool isMine);
    void OnClickGoToPointShop();
    void OnClickReturn();
    void OnClickQuestion();

    Ref<List> view;
    Ref<Label> txt_top, txt_info, txt_title, txt_today_point, txt_total_point, txt_myPoint;
    Ref<Widget> btnAll, btnMy, points, Treasure, pointShop;
    Ref<PointShopController> _PointShopController;
    Snatch snatch_;
    bool isMyLog_ = false;
    bool hasLog_ = false; // whether the server has sent the draws
    ClickGuard guard_ { 2 };
};

/// A prize with its current draw.
class SnatchCell : public UIDataController<SnatchGoods> {
private:
    void UpdateUI() override;
    void OnClickBuy();

    Ref<CommonCell> cell;
    Ref<Label> txt_title, txt_info, txtVip;
    Ref<Bar> slide;
    Ref<Button> btnBuy;
};

/// The panel as a screen of its own. The argument is the plan.
class ActivitySingleSnatchController : public UIViewController<Base_plan> {
private:
    void UpdateUI() override;

    Ref<SnatchPanel> snatch;
};
