#pragma once

#include "features/activities/model/eventshop.h"
#include "features/activities/screens/panels.h"
#include "platform/ui/list.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <map>

class CellItemList;

/// A shop with discounts that is open for a limited time and gets new goods every few hours. It is a panel of the activity hall, and
/// of plans of the type P5_LimitShop.
class EventShopPanel : public ActivityPanel {
public:
    void OpenActivity(ActivityType type) override;
    void OpenPlan(const Ptr<Base_plan>& plan) override { Open(EventShop(plan)); }

    void OnClickBtn(const Ptr<EventGoods>& goods);

private:
    enum class Goods : uint8_t { Current, New };

    void OnCreate() override;
    void OnFrame() override;
    void Open(EventShop shop);
    void AskFor(Goods which);
    void ShowGoods();
    void ShowTimes(int32_t refresh);
    void OnBought(const Ptr<EventGoods>& goods, const json::object& reply);

    Ref<List> view;
    Ref<Label> txt_refreshTime, txt_endTime;
    EventShop shop_;
    // timeCur_: server time when the countdown was last updated; delivery_: the number of the goods that were on sale at that update
    int32_t timeCur_ = 0, delivery_ = 0;
    bool isOpen_ = false, hasNew_ = false;
};

/// An article of the shop, with its discount.
class EventShopCell : public UIDataController<EventGoods> {
private:
    void UpdateUI() override;
    void OnClickBuy();

    Ref<Label> txt_title, txt_old, txt_new, txt_slide, txtSale;
    Ref<CellItemList> viewAward;
    Ref<Button> btnEnter;
};
