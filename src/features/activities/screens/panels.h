#pragma once

#include "features/activities/model/activitytypes.h"
#include "platform/component.h"

#include <functional>
#include <string>
#include <vector>

struct Base_plan;

// Panels are registered in the .cpp file that defines them, for an activity in the hall ("Activity") or for a kind of plan in the
// screen of the running plans ("ActivityYY"), so that these two screens needn't be changed for a new one:
//
//     static const bool registered = HallPanel(ActivityType::Bank, "ActivityPanelBank");
//     static const bool registered = PlanPanel(PlanType::P8_LuckySpin, "LuckyGame");

/// The base class of these panels. It is a component at the root of the panel's template.
class ActivityPanel : public Component {
public:
    /// Shows an activity of the hall. A panel that serves several tabs is called again when the player changes between them.
    virtual void OpenActivity(ActivityType) { }
    /// Shows a plan. Every plan gets a new panel.
    virtual void OpenPlan(const Ptr<Base_plan>&) { }
    /// Called just before the panel is destroyed and the next one created, such as to tell the server that the player leaves.
    virtual void Close() { }
};

/// Registers the template of an activity's panel.
bool HallPanel(ActivityType type, std::string templateName);
/// Returns the template's name, or an empty text.
const std::string& FindHallPanel(ActivityType type);
/// Returns the activities that have a panel.
std::vector<ActivityType> HallPanels();

/// Registers the template of a panel for a kind of plan.
bool PlanPanel(PlanType type, std::string templateName);
const std::string& FindPlanPanel(PlanType type);

/// The arguments with which a plan's own screen is opened.
struct PlanCall {
    Ptr<Base_plan> plan;
    Ref<GameObject> parent; // the screen of the running plans, as the parent of screens that are shown inside it
    // to be called when the plan's screen closes: it shows the first plan, or closes the screen of the running plans if that was covered
    std::function<void()> onClosed;
};

/// A small button below a plan's entry in the menu, such as one for each day of the event.
struct PlanPage {
    std::string title;
    std::function<void()> choose;
    std::function<bool()> isNews; // returns whether the button has a red dot; may be empty
};

/// A kind of plan that has a screen of its own:
///
///     static const bool registered = PlanView(PlanType::P13_SpinGame, { .view = "ActivTurnDisc", .open = [](const PlanCall& call) {
///         return MainController::OpenUI("ActivTurnDisc", { .data = New<ActivTurnDiscVo>(call.plan, call.onClosed) });
///     } });
struct PlanScreen {
    std::string view;
    /// Whether the view is shown inside the screen of the running plans, over its panels. It is closed when another plan is chosen.
    bool isInside = false;
    /// Opens the view, or shows the plan in it if the view is open already. Returns false if it can't be opened now.
    std::function<bool(const PlanCall&)> open;
    /// Calls `show` with the small buttons of a chosen plan, at once or after a reply. The first button is then chosen automatically.
    std::function<void(const Ptr<Base_plan>& plan, std::function<void(std::vector<PlanPage>)> show)> pages;
};
bool PlanView(PlanType type, PlanScreen screen);
const PlanScreen* FindPlanView(PlanType type);
/// Returns the plans' screens that have `isInside`.
std::vector<const PlanScreen*> InsidePlanViews();

/// To be called after something changed in a plan, such as a claimed prize: if the screen of the running plans is open, it
/// requests the plans again and updates its red dots.
void PlansChanged();
