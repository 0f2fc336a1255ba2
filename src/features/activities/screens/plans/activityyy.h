#pragma once

#include "data/activities/planrows.h"
#include "features/activities/screens/panels.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

class Countdown;

/// A plan in the menu.
struct ActivityYYCellVO {
    Ptr<Base_plan> baseVo;
    bool isSelect = false; // whether its small buttons are shown below it
    bool isChosen = false; // whether the plan is shown on the right
};

/// A plan in the menu, with its remaining time.
class ActivityYYCell : public UIDataController<ActivityYYCellVO> {
private:
    void UpdateUI() override;
    void SetContent() { UpdateUI(); }
    bool IsRed() const;

    Ref<Image> img, imgStatus;
    Ref<Label> txtTitle, txtTimeNum;
    Ref<Countdown> timer;
};

/// A small button below the chosen plan, such as one of its days.
struct PageCellVo : PlanPage {
    bool isSelected = false;
};

class PageCell : public UIDataController<PageCellVo> {
private:
    void UpdateUI() override;

    Ref<Label> txt_title;
};

/// The screen of the running plans (events for some days): a menu, and the chosen plan beside it. The argument may be the id of a plan, or
/// "luckyGame", "TurnDisc", "snatch" or "limitShop" for the first plan of that kind.
class ActivityYYController : public UIViewController<> {
public:
    /// Returns the open screen, or null.
    static Ref<ActivityYYController> Instance();

    /// Requests the running plans, then calls `AfterCall`, even if the screen has been closed meanwhile. The menu isn't changed.
    void CallForBasePlan(std::function<void()> AfterCall);
    /// Requests the running plans, then updates the red dots of the menu.
    void RenewDots();

private:
    enum class By : uint8_t { Player, Itself };

    void OnCreate() override;
    void OnStart() override;
    void OnBeforeShow() override;
    void OnDestroy() override;
    void OnBeforeHide() override { CloseOthers(""); }
    Any LeftWith() const override { return shown_ ? Any(shown_->id) : Any(); }

    void GetData(bool isGameOver);
    void LoadSevenDays();
    void SetData(bool isGameOver);
    Ptr<ActivityYYCellVO> FirstChoice(bool isGameOver);
    Ptr<ActivityYYCellVO> FindByKeyword(const std::string& keyword) const;

    void OnPick(int32_t row);
    void OnClickPanel(const Ptr<ActivityYYCellVO>& vo, By by);
    void Route(const Ptr<Base_plan>& plan, By by);
    void ReturnToPlans();
    void CloseOthers(const std::string& view) const;
    void ShowPanel(const Ptr<Base_plan>& plan);
    void CloseAllPanel();
    void ShowPages(const Ptr<ActivityYYCellVO>& vo);
    void PageCellSelectHandle(const Ptr<PageCellVo>& page);
    void FillMenu();
    void SetListing();
    void CheckEnd();
    void RenewPanel();

    Ref<List> trans_container;
    Ref<Box> content;
    Ref<ActivityPanel> panel_;
    std::vector<Ptr<ActivityYYCellVO>> CellArray;
    std::vector<Ptr<PageCellVo>> PageCellArray;
    Ptr<Base_plan> shown_, panelPlan_; // the chosen plan, and that of the panel, which stays below a game
    int32_t OpenID = -1, endedId_ = -1;
    std::string keyword_;
    ClickGuard guard_ { 2 };
};
