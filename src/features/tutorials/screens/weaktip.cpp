#include "features/tutorials/screens/weaktip.h"

#include "core/above/weaktip.h"
#include "core/log.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/missions/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "data/tutorials/teachstepmanage.h"
#include "data/unlocks/openfunc.h"
#include "features/tutorials/screens/spotlight.h"
#include "features/tutorials/screens/weaktipmanage.h"
#include "game/uiviewname.h"
#include "net/replykeys.h"
#include "net/socketcontroller.h"
#include "platform/ui/templates.h"
#include "platform/world.h"
#include "ui/common/missions/missionjumps.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/townontop.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewmanager.h"
#include "ui/mainscreen/mainbuttons.h"

DESCRIBE(WeakTipOverlay, light, ShowStep)

namespace {

Ref<WeakTipOverlay> running;
const bool registered = MainController::OnArrival("WeakTip", WeakTipOverlay::Show) && (WeakTip::shows = WeakTipOverlay::Make)
    && MainController::OnSwitching([](const std::string& view, bool isClosing) {
           if (running && !isClosing)
               running->OnOpens(view);
       });

/// A guide that continues after a change of the scene.
struct Carried {
    std::vector<GuideStep> steps;
    size_t shown = 0;
    int32_t function = -1;
};
std::optional<Carried> carried;

/// The features whose guides the player hasn't followed yet, as sent by the server, the oldest first.
std::vector<int32_t> waiting;
/// The feature in `waiting` whose guide is offered now, or -1.
int32_t offered = -1;

const bool loads = OnReplyKey("guides", [](const json::value& record, const json::object&) {
    waiting = json::value_to<std::vector<int32_t>>(record.at("waiting"));
}) && DataPort::OfAccount([] {
    waiting.clear();
    offered = -1;
    carried.reset();
});

/// Chooses the next of the waiting guides. Called whenever the player arrives in town, so that a guide that the player ignores doesn't
/// block the others.
void OfferNext()
{
    std::vector<int32_t> order = waiting;
    if (const auto last = std::ranges::find(order, offered); last != order.end())
        std::ranges::rotate(order, last + 1);
    const auto next = std::ranges::find_if(
        order, [](int32_t function) { return WeakTipManage::GuideOf(function) && WeakTipManage::CanStart(function); });
    offered = next == order.end() ? -1 : *next;
}

}

void WeakTipOverlay::Make()
{
    const Ref<GameObject> canvas = UIController::CanvasFront();
    if (!running && canvas && !TheWorld().Get<Popups>().areOff)
        templates.Make("WeakTip", TheWorld(), canvas)->transform->Index(0);
}

void WeakTipOverlay::Show()
{
    Make();
    if (!TeachStepManage::IsTeach())
        OfferNext();
    if (running && !running->Resume() && !running->BeginForMission(WeakTipManage::CurrentStory()))
        running->BeginForFeature(-1);
}

void WeakTipOverlay::OnCreate()
{
    running = *this;
    isInBattle_ = !MainController::instance();
    auto& news = world.Get<WeakTip::News>();
    news.jumpOpenFunc = -1; // The last overlay may have ended in the middle of a guide, also one of another player.
    news.next.Add(*this, &WeakTipOverlay::StepClick);
    news.visible.Add(*this, &WeakTipOverlay::setVisible);
    news.begins.Add(*this, &WeakTipOverlay::BeginForFeature);
    news.runs.Add(*this, &WeakTipOverlay::BeginNamed);
    news.ofLevels = WeakTipManage::getWeakID;
    news.ofMission = WeakTipManage::getWeakIDbuyMid;
    news.leads = [self = Ref<WeakTipOverlay>(*this)](const Ptr<User_mission>& mission) { return self && self->BeginForMission(mission); };
    light->next.Add(*this, &WeakTipOverlay::OnClickNext);
    light->chosen.Add(*this, &WeakTipOverlay::OnClickMsgBtn);
    light->pressed.Add(*this, &WeakTipOverlay::OnPressed);
    light->missed.Add(*this, &WeakTipOverlay::OnMissed);
    light->Rest(/*blocks=*/false);
}

/// Destroys the overlay after a change between town and battle, and ends a guide that the player has left.
void WeakTipOverlay::OnFrame()
{
    if (isInBattle_ == bool(MainController::instance()))
        return object->Destroy();
    constexpr double patience = 2, longest = 8, refusal = 1.5; // seconds
    // The target was pressed without effect: its feature is locked, or the player can't pay for it.
    if (pressedAt_ >= 0 && world.clock.RealNow() - pressedAt_ > refusal) {
        pressedAt_ = -1;
        light->LetGo();
    }
    // The first step may wait for ever: if it has a target, that is in town, and the player may be looking at another screen.
    if (isInBattle_ || currentStep <= 1 || light->Target())
        standstill_ = {};
    else if (standstill_.Seconds(world) > patience || light->Missing() > longest) // the player does something else than the guide explains
        EndGuide();
    if (HasLeftScreen())
        EndGuide();
}

/// Returns whether the speech bubble explains a screen that has been closed. The other check in OnFrame doesn't notice that if the player's
/// character keeps moving.
bool WeakTipOverlay::HasLeftScreen()
{
    if (!step || step->taps == 0 || step->strict)
        return false;
    const bool isInTown = IsTownOnTop(world, InFront::Notices);
    isOverScreen_ = isOverScreen_ || !isInTown;
    return isOverScreen_ && isInTown;
}

/// Called when the scene changes. Stores the guide if its current step continues in the next scene.
void WeakTipOverlay::OnDestroy()
{
    if (step && step->stays)
        carried = Carried { listSteps, currentStep, world.Get<WeakTip::News>().jumpOpenFunc };
}

/// Starts the guide to the feature `function`. If that is -1, starts the guide that waits for the player, if there is one.
void WeakTipOverlay::BeginForFeature(int32_t function)
{
    if (TeachStepManage::IsTeach() || !MainController::instance())
        return;
    const int32_t wanted = function != -1 ? function : offered != -1 ? offered : DataPort::user->data->weakID;
    if (wanted == -1)
        return EndGuide();
    const auto row = OpenFunc::OpenDB(wanted);
    if (row && (row->openType != Base_openFunc::OnAccept || WeakTipManage::StoryAllowsGuides()))
        Prepare(wanted);
}

/// Shows a step again that continues after a change of the scene. It isn't stored a second time.
bool WeakTipOverlay::Resume()
{
    if (!carried)
        return false;
    const Carried before = *std::exchange(carried, std::nullopt);
    Load(before.steps, before.function);
    currentStep = before.shown;
    step = listSteps[currentStep - 1];
    step->stays = false;
    ShowStep();
    return true;
}

/// Starts the guide with this name. Screens call this once for each player, such as when a place in the line-up is free.
void WeakTipOverlay::BeginNamed(std::string guide)
{
    if (guide == "Lieutenant" && !WeakTipManage::HasFreeHero())
        guide += "Alone";
    const GuidePlan* plan = guides.Find("Weak" + guide);
    if (!plan || TeachStepManage::IsTeach())
        return;
    Load(plan->steps, /*function=*/-1);
    StepClick(nullptr, "Main");
}

/// Prepares the guide to a feature, which begins with the next event. Returns false if there is none, or if it can't start now.
bool WeakTipOverlay::Prepare(int32_t function)
{
    const auto row = OpenFunc::OpenDB(function);
    if (!row || !WeakTipManage::GuideOf(function) || !WeakTipManage::CanStart(function))
        return false;
    Load(WeakTipManage::StepsOf(function), function);
    return true;
}

/// Replaces the guide that is running by this one, which begins with the next event. `function` is the feature that it explains, or -1.
void WeakTipOverlay::Load(std::vector<GuideStep> steps, int32_t function)
{
    EndGuide();
    listSteps = std::move(steps);
    world.Get<WeakTip::News>().jumpOpenFunc = function;
}

/// If the mission unlocks a feature with a guide, starts that guide and returns true. The guide begins in town, so the list of missions is
/// closed.
bool WeakTipOverlay::BeginForMission(const Ptr<User_mission>& mission)
{
    if (!mission || !mission->isReceive || mission->status != 0 || TeachStepManage::IsTeach())
        return false;
    const int32_t function = WeakTipManage::getWeakIDbuyMid(mission->mid, Base_openFunc::OnAccept);
    if (function == -1 || !Prepare(function))
        return false;
    DataPort::user->data->weakID = function;
    StepClick(nullptr, "Main");
    std::vector<std::string> views = WeakTipManage::GuideOf(function)->views;
    views.emplace_back(UIViewName::MISSION);
    for (const std::string& view : views) {
        if (UIViewManager::HasPanelActiv(view))
            MainController::CloseUI(view);
    }
    return true;
}

/// Shows the next step if `news` is the event for which the current one waits. Any other action of the player ends the guide.
void WeakTipOverlay::StepClick(Ref<GameObject> sender, std::string news)
{
    spdlog::debug("WeakTip:Next: {}", news);
    if (listSteps.empty())
        return;
    if (step) {
        const Ref<Widget> target = light->Target();
        const bool isOther = step->own && sender && sender != object && !(target && target->object == sender);
        const bool isAwaited = step->Awaits(news) && !isOther;
        if ((step->strict && !isAwaited) || GuideStep::IsIn(step->ignores, news))
            return;
        if (!isAwaited)
            return EndGuide(); // The player is doing something else.
    }
    if (const int32_t function = world.Get<WeakTip::News>().jumpOpenFunc; currentStep == 1 && function != -1) {
        if (offered == function)
            offered = -1; // otherwise the guide would start again at the next level
        DataPort::user->data->weakID = -1; // -1: no guide. The server may have had this value before, and then doesn't send it.
        SocketController::api("Main.UpOldLv", { { "weakID", -1 }, { "followed", function } }, {}, {}, Curtain::Hide);
    }
    if (currentStep >= listSteps.size() || WeakTipManage::MustEndBefore(world, listSteps[currentStep]))
        return EndGuide();
    step = listSteps[currentStep++];
    isOverScreen_ = false;
    if (step->unfold && MainBtnAnimCtrl::instance())
        MainBtnAnimCtrl::instance()->ShowDirect();
    CancelLater("ShowStep");
    light->Rest(/*blocks=*/false);
    if (std::exchange(end, false))
        return;
    if (step->delay > 0)
        Later(step->delay, "ShowStep");
    else
        ShowStep();
}

/// Points at the target of the current step, plays its sound, and opens the screen that it names.
void WeakTipOverlay::ShowStep()
{
    if (!step)
        return;
    light->Show(*step, step->force);
    if (currentStep == 1)
        light->Pulse();
    taps_ = step->taps;
    pressedAt_ = -1;
    end = step->last;
    if (!step->sound.empty()) {
        MainController::StopSound();
        MainController::PlaySound("audio/weaktip", step->sound);
    }
    if (!step->opens.empty())
        MainController::OpenUI(step->opens);
}

/// Ends the guide.
void WeakTipOverlay::EndGuide()
{
    CancelLater("ShowStep");
    listSteps.clear();
    currentStep = 0;
    step.reset();
    end = false;
    pressedAt_ = -1;
    world.Get<WeakTip::News>().jumpOpenFunc = -1;
    light->Rest(/*blocks=*/false);
}

void WeakTipOverlay::setVisible(bool isShown) { light->Shown(isShown); }

/// Called when the speech bubble's first button was pressed. Some steps need several taps.
void WeakTipOverlay::OnClickNext()
{
    if (taps_ > 0 && --taps_ == 0)
        StepClick(object, "WeakNextBtn");
}

void WeakTipOverlay::OnOpens(const std::string& view)
{
    if (step && GuideStep::IsIn(step->on, "Open" + view))
        StepClick(object, "Open" + view);
}

/// Called when the speech bubble's second button was pressed. Ends the guide, and opens the screen that belongs to the button.
void WeakTipOverlay::OnClickMsgBtn()
{
    const std::string view = step ? step->leads : "";
    StepClick(object, "WeakTipMsgBtn");
    if (view.empty())
        return;
    MissionJumps::closeOtherPanel();
    MainController::OpenUI(view);
}

/// Called when the target was pressed. If the step waits for another event that the press will cause, it continues only then.
void WeakTipOverlay::OnPressed()
{
    if (step && step->Awaits("Press"))
        StepClick(object, "Press");
    else if (step && step->force)
        pressedAt_ = world.clock.RealNow();
}

void WeakTipOverlay::OnMissed() { TipPort::ViewSys(M::Language::DebugGet(20001)); } // "Tap the highlighted button."
