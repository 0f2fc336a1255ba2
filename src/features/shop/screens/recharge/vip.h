#pragma once

#include "data/shop/openshop.h"
#include "platform/ui/widgets.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class RedNodeController;
class TabController;
struct Base_vip;
struct Base_vip_power;

/// The player's VIP level, and the progress to the next one.
class VipLvView : public Row {
public:
    void UpdateVipLv();
    /// Opens a window with the advantages of the level.
    void OnClickLevel();

private:
    Ref<Label> txtLv, txtNext, txtProgress;
    Ref<Bar> bar;
};

/// The page that shows the VIP levels one at a time: the advantages, the prize, and the gift that can be bought.
class VipView : public Row {
public:
    /// Shows a level. If `lv` is 0, it is the lowest one whose prize the player hasn't claimed.
    void ShowVipUI(int32_t lv);
    /// Updates the level that is shown, since the player may have reached it now.
    void Redraw() { ShowLevel(nowVipLv); }
    void OnClickPage(int32_t step) { ShowLevel(nowVipLv + step); }
    void OnClickGet();
    void OnClickBuy();

private:
    void ShowLevel(int32_t lv);
    void ShowPrize();
    void SetBuyUI();
    int32_t FirstOpen() const;

    Ref<Label> txtTitle, txtPowers, txtPrize, txtGift, txtOrigPrice, txtPrice;
    Ref<CellItemList> listPrize, listGift;
    Ref<Button> btnLeft, btnRight, btnGet, btnBuy;
    Ref<Widget> taken, gift;
    Ref<RedNodeController> red;
    int32_t nowVipLv = 1;
    Ptr<Base_vip_power> nowVipPower;
    ClickGuard guard_ { 2 };
};

/// The prize that players with a VIP level get each day.
class VipDailyCellView : public Column {
public:
    void ShowCell(const Base_vip_power& row);
    void OnClickGet();

private:
    Ref<Label> txtLv;
    Ref<CellItemList> list;
    Ref<Button> btnGet;
    Ref<Widget> taken;
};

/// The page with the daily prizes for the player's level and for the next one.
class VipDailyView : public Row {
public:
    void ShowDailyView();

private:
    std::vector<Ref<VipDailyCellView>> cells;
};

/// The screen of the VIP levels. The argument may be a VipSelectType.
class VipController : public UIViewController<> {
public:
    void OnClickCharge();

private:
    void OnBeforeShow() override;
    void OnRecordsChanged() override;
    void OnTab(int32_t index);

    Ref<VipLvView> vipLvView;
    Ref<VipView> vipView;
    Ref<VipDailyView> dailyView;
    Ref<TabController> tabs;
};

/// The window that opens when the player has reached a new VIP level. The argument is the row of the old level.
class VipLvUpSucceed : public UIViewController<Base_vip> {
private:
    void OnStart() override;
    void UpdateUI() override;
    void OnClickClose() { OnBackKey(); }

    Ref<Label> txtLv, txtInfo;
};
