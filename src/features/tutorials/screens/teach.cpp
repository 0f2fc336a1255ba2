#include "features/tutorials/screens/teach.h"

#include "core/above/teach.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "data/tutorials/teachstepmanage.h"
#include "features/tutorials/screens/spotlight.h"
#include "game/attention.h"
#include "net/request.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/world.h"
#include "ui/common/awards/tippowerup.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/townontop.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewmanager.h"

#include <spdlog/spdlog.h>

DESCRIBE(TeachOverlay, light, btnSkip, ShowSkipBtn, ShowStep, getNewData, OnClickSkip)

using M::Language;

namespace {

enum Text : int32_t { AskSkip = 19094, NotThere = 20001 }; // the second one is "Tap the highlighted button."

/// The guide for each stage of the tutorial. Its name is "Teach" and the text in this table. If there is one with "Again" at the end of its
/// name, that one is used when the stage before has just ended.
constexpr std::array<std::string_view, 17> stages { "Mission2", "Road", "Road", "Road", "Road", "Mission2", "Road", "Road", "Road",
    "CallCard", "CallCardEnd", "ToFormation", "ToFormationAfterFight", "Road", "RunePut", "RuneLvUp", "GetMisCity" };

bool StandsInLineUp(int32_t pid)
{
    const auto heroes = DataPort::pet->GetUserPetsInPosition(FormationType::NORMAL);
    return std::ranges::any_of(heroes, [pid](const auto& hero) { return hero->pid == pid; });
}

Ref<TeachOverlay> running;
const bool registered = MainController::OnArrival("ShowTeach", TeachOverlay::ShowTeach);

}

void TeachOverlay::ShowTeach()
{
    if (!TeachStepManage::IsTeach()) {
        if (running)
            running->object->Destroy();
        return;
    }
    const Ref<GameObject> canvas = UIController::CanvasFront();
    if (!running && canvas && !TheWorld().Get<Popups>().areOff)
        templates.Make("Teach", TheWorld(), canvas)->transform->Index(0); // The overlay is below questions and notices.
}

void TeachOverlay::OnCreate()
{
    running = *this;
    auto& news = world.Get<Teach::News>();
    news.step.Add(*this, &TeachOverlay::StepNext);
    news.shown.Add(*this, &TeachOverlay::ShowHide);
    news.finger.Add(*this, &TeachOverlay::ShowHideFinger);
    light->missed.Add(*this, &TeachOverlay::OnMissed);
    light->pressed.Add(*this, &TeachOverlay::OnPressed);
    getNewData();
}

/// Destroys the overlay when the main screen has been closed. Hides its button while a notice needs the player, or while the tip about the
/// grown power is in the button's place.
void TeachOverlay::OnFrame()
{
    if (!MainController::instance())
        return object->Destroy();
    const bool isHidden = world.Get<Attention>().IsTaken() || TipPowerUpV2::IsShown();
    btnSkip->alpha = isHidden ? 0.f : 1.f;
    btnSkip->touch = isHidden ? Touchable::Through : Touchable::On;
    LeadBack();
}

/// Starts the stage again, as after a login, if the player's character stands in town and the spotlight has no target. That happens if the
/// player has closed a window of the tutorial or walked away.
void TeachOverlay::LeadBack()
{
    if (light->Target()) {
        isAstray_ = false;
        standstill_ = {};
        return;
    }
    const bool isBehind = DataPort::user->data->teachID != stage_; // The server has already begun the next stage.
    const double still = standstill_.Seconds(world), patience = isBehind ? 0.5 : 2;
    if (awaitsStage_ || still < patience)
        return;
    standstill_ = {};
    isAstray_ = true;
    stage_ = -10; // none, so that the stage begins as after a login
    currentStep = 0;
    getNewData();
}

void TeachOverlay::OnEnable()
{
    Later(5, "ShowSkipBtn");
    if (awaitsStage_) // a window has hidden the overlay while it was waiting
        Later(0.7, "getNewData");
}

void TeachOverlay::OnDisable()
{
    CancelLater();
    if (btnSkip)
        btnSkip->Shown(false);
}

void TeachOverlay::ShowSkipBtn() { btnSkip->Shown(TeachStepManage::IsTeach()); }

/// Starts the stage that the server has sent, or ends the tutorial.
void TeachOverlay::getNewData()
{
    constexpr double patience = 6; // seconds to wait for the next stage; then the current one begins again
    const int32_t stage = DataPort::user->data->teachID;
    CancelLater("getNewData");
    if (awaitsStage_ && stage == stage_ && world.clock.RealNow() - awaitsSince_ < patience)
        return Later(0.7, "getNewData");
    awaitsStage_ = isGiven_ = false;
    listSteps.clear();
    if (stage < 0 || stage >= std::ssize(stages)) {
        Show(false);
        if (!TeachStepManage::IsTeach())
            object->Destroy();
        return;
    }
    const std::string name = "Teach" + std::string(stages[size_t(stage)]);
    const GuidePlan* again = std::exchange(stage_, stage) == stage - 1 ? guides.Find(name + "Again") : nullptr;
    listSteps = again ? again->steps : guides.Get(name).steps;
    currentStep = 0;
    Step("-1", -1);
    // The player may have opened the screen already, before the spotlight pointed at its button.
    if (step && step->target.starts_with("view ") && UIViewManager::HasPanelActiv(std::string_view(step->target).substr(5)))
        Step("-1", -1);
}

void TeachOverlay::Run(const std::string& guide)
{
    listSteps = guides.Get(guide).steps;
    currentStep = 0;
    willEnd = awaitsStage_ = isAstray_ = false;
    isGiven_ = true;
    Show(true);
    Step("-1", -1);
}

/// Goes on after an event. `at` is the index of a step to continue with, or -1.
void TeachOverlay::StepNext(std::string news, int32_t at)
{
    if (at != -1)
        willEnd = false;
    if (std::exchange(willEnd, false))
        return Show(false);
    Show(true);
    if (currentStep < listSteps.size())
        return Step(news, at);
    if (isGiven_ || DataPort::user->data->teachID != stage_)
        return getNewData();
    // The server's message with the next stage may not have arrived yet.
    light->Rest(/*blocks=*/false);
    if (!std::exchange(awaitsStage_, true))
        awaitsSince_ = world.clock.RealNow();
    CancelLater("getNewData");
    Later(0.7, "getNewData");
}

/// Shows the next step if it appears with the event `news`; "-1" stands for any event. If `at` isn't -1, the tutorial continues with the
/// step at that index.
void TeachOverlay::Step(const std::string& news, int32_t at)
{
    if (currentStep >= listSteps.size())
        return;
    if (at != -1)
        currentStep = std::min(size_t(at), listSteps.size() - 1);
    // If a later step waits for this event, the tutorial jumps to that step. Not for "Press", as every step may wait for it.
    const bool canSkip = news != "Press";
    const auto isAwaited = [&news](const GuideStep& each) { return news == "-1" || each.Awaits(news); };
    const auto next = std::find_if(listSteps.begin() + ptrdiff_t(currentStep), listSteps.end(),
        [&](const GuideStep& each) { return isAwaited(each) && (&each == &listSteps[currentStep] || (canSkip && !each.on.empty())); });
    if (next == listSteps.end()) {
        spdlog::debug("the tutorial waits for {}, not for {}", listSteps[currentStep].on, news);
        return;
    }
    currentStep = size_t(next - listSteps.begin());
    // The hero is in the line-up already, and another tap would remove the hero.
    if (currentStep + 1 < listSteps.size() && StandsInLineUp(next->joins))
        ++currentStep;
    step = listSteps[currentStep];
    ++currentStep;
    CancelLater("ShowStep");
    if (step->delay <= 0)
        return ShowStep();
    light->Rest(!step->free);
    Later(step->delay, "ShowStep");
}

/// Points at the target of the current step, and plays its sound.
void TeachOverlay::ShowStep()
{
    light->Show(*step, !isAstray_);
    willEnd = step->last;
    if (!step->sound.empty()) {
        MainController::StopSound();
        MainController::PlaySound("audio/teach", step->sound);
    }
}

void TeachOverlay::Show(bool isShown)
{
    if (object->Active() != isShown)
        object->Active(isShown);
}

/// Called when another window needs the player's attention, and when it has been closed.
void TeachOverlay::ShowHide(bool isShown)
{
    if (MainController::instance() && TeachStepManage::IsTeach() && step)
        Show(isShown);
}

/// Shows the current step again, or hides it for a while. Screens call this through Teach.
void TeachOverlay::ShowHideFinger(bool isShown)
{
    if (!MainController::instance() || !TeachStepManage::IsTeach() || !step)
        return;
    if (isShown)
        light->Show(*step, /*blocks=*/true);
    else if (!step->target.empty())
        light->Pause(true);
}

void TeachOverlay::OnPressed() { StepNext("Press", -1); }
void TeachOverlay::OnMissed() { TipPort::ViewSys(Language::DebugGet(NotThere)); }

/// Asks whether to skip the whole tutorial.
void TeachOverlay::OnClickSkip()
{
    TipPort::ViewAnswer(Language::DebugGet(AskSkip), [self = Ref<TeachOverlay>(*this)] {
        if (!self)
            return;
        Request("Teach.skip").Send(*self, [](TeachOverlay& overlay, const json::object& reply) {
            TipPort::ShowAwards(reply);
            TeachStepManage::SetBgmVolume();
            overlay.object->Destroy();
        });
    });
}
