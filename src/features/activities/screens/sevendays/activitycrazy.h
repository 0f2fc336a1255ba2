#pragma once

#include "features/activities/model/seventask.h"
#include "features/activities/screens/panels.h"
#include "platform/ui/list.h"
#include "ui/framework/views/uiviewcontroller.h"

class ActivityCrazyPanelT;
class Dialog;
class HeroModel;
class SliderBoxsController;
class TabController;
struct Base_seven;

/// A day at the top of the screen.
struct SevenDayVo {
    int32_t day = 0;
    bool isOpen = false, isNews = false;
};

class ActivityCrazyDayBtn : public UIDataController<SevenDayVo> {
private:
    void UpdateUI() override;

    Ref<Label> txtDay;
    Ref<Widget> btnGery; // the cover of a day that hasn't begun
};

/// An event of seven days. Each day has pages with tasks, recharges and an offer, and what all players achieve fills reward boxes. It
/// runs as a plan of the type P16_SevenDay, or as a smaller one of the type P18_SevenDaySmall inside the screen of the plans.
/// Without a plan it shows the running one of the first type.
class ActivityCrazyController : public UIViewController<> {
public:
    /// The open screen, or null.
    static Ref<ActivityCrazyController> instances;
    /// Adds a button for each day to the menu of the plans, once the plan's days are loaded.
    static void WaitForPages(const Ptr<Base_plan>& plan, std::function<void(std::vector<PlanPage>)> show);

    void OpenPlan(const Ptr<Base_plan>& plan);
    /// Loads the event again, then draws it anew.
    void GetUpdateData();
    void OnClickChangePage(int32_t day, const Ptr<Base_plan>& plan);
    void SelectDay(int32_t day);
    void SelectTab(int32_t index);

    SevenTime Time() const;
    /// Claims a task, or buys the offer of a page, whose index is 0. Does nothing without the player's record of the page.
    void Claim(int32_t sid, int32_t index);
    /// Opens the shop for pearls. What was bought may have reached a goal.
    void GoToCharge();

    void OnBackKey() override;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnBeforeShow() override;
    void OnDestroy() override;
    void FindPlan();
    void LoadPlan();
    void LoadBoxes();
    void ShowBoxes(const json::object& reply);
    void ShowEvent();
    void ShowPages();
    void ActivityTime();
    void UpdateRedMessage();
    void ShowPage(const Ptr<Base_seven>& page);
    void ShowFigure();
    void OnPickDay(int32_t index);
    void OnClickCallback(int32_t box);
    int32_t CountDays() const;

    Ref<Dialog> window;
    Ref<List> days, panelTasks;
    Ref<TabController> tabController;
    Ref<SliderBoxsController> sliderBoxsController;
    Ref<Widget> boxBar, dayBar, figure;
    Ref<ActivityCrazyPanelT> activityCrazyPanelT;
    Ref<Label> txtFlock, txtTime, txtInfo;
    Ref<Backdrop> img_RoleBg;
    Ref<HeroModel> hero;

    Ptr<Base_plan> plan_;
    int32_t openDay_ = 0, pageInt_ = -1, selectTabIndex_ = 0, daysLeft_ = 0; // pageInt_: the day that is shown, or -1
    bool hasBoxes_ = false, isInside_ = false, wasOver_ = false;
};
