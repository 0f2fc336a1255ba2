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

/// A button for one day at the top of the screen.
struct SevenDayVo {
    int32_t day = 0;
    bool isOpen = false, isNews = false;
};

class ActivityCrazyDayBtn : public UIDataController<SevenDayVo> {
private:
    void UpdateUI() override;

    Ref<Label> txtDay;
    Ref<Widget> btnGery; // covers a day that hasn't begun
};

/// A seven-day event. Each day has pages with tasks, recharges and an offer; reward boxes open as all players together make progress. The
/// argument is a plan of the type P16_SevenDay, or a smaller one of the type P18_SevenDaySmall, which is shown inside the screen of the
/// running plans. Without an argument, the running plan of the first type is shown.
class ActivityCrazyController : public UIViewController<> {
public:
    /// The open screen, or null.
    static Ref<ActivityCrazyController> instances;
    /// Adds a button for each day to the menu of the plans, once the plan's days are loaded.
    static void WaitForPages(const Ptr<Base_plan>& plan, std::function<void(std::vector<PlanPage>)> show);

    /// Shows an event. If another one was shown before, begins with the latest day.
    void OpenPlan(const Ptr<Base_plan>& plan);
    /// Loads the event from the server and updates the screen.
    void GetUpdateData();
    /// Shows a day that was chosen in the menu of the running plans.
    void OnClickChangePage(int32_t day, const Ptr<Base_plan>& plan);
    /// Shows the tabs with the pages of a day, and keeps the chosen tab if that day has it.
    void SelectDay(int32_t day);
    void SelectTab(int32_t index);

    SevenTime Time() const;
    /// Claims the task `index` of a page, or buys the page's offer with `index` 0. Does nothing if the player has no record of the page.
    void Claim(int32_t sid, int32_t index);
    /// Opens the shop for pearls, and loads the event again afterwards, because a purchase may complete a task.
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
