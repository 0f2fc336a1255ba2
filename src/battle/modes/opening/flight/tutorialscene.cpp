#include "battle/modes/opening/flight/tutorialscene.h"

#include "core/constutility.h"
#include "core/messagebus.h"
#include "core/timemanager.h"
#include "data/texts/language.h"
#include "platform/stage/body.h"
#include "platform/stage/set.h"
#include "platform/story/cutscene.h"
#include "platform/ui/keymap.h"
#include "platform/world.h"

DESCRIBE(Tutorial_AnimatorController, idleName, moveDir)
DESCRIBE(M::Tutorial::Tutorial_InGameManager, cutscene)
DESCRIBE(M::Tutorial::Tutorial_InGameCharacterControlManager)
DESCRIBE(M::Tutorial::Tutorial_InGameCameraManager)
DESCRIBE(M::Tutorial::FlightScreen, stick, thumb, btnStrike, btnRoll, btnSkill, btnChange, hintBox, hint, OnStickDrag, OnStickUp,
    OnClickStrike, OnClickRoll, OnClickSkill, OnClickChange, OnLook, OnLookEnd, OnClickSkip)

using glm::vec2;

// ---- Figures ----

void Tutorial_AnimatorController::OnCreate() { body_ = object->Find<stage::Body>(); }

void Tutorial_AnimatorController::OnEnable()
{
    moveDir = glm::vec3(0);
    before_ = body_->clip;
    body_->timing = Timing::Real;
}

void Tutorial_AnimatorController::OnDisable()
{
    moveDir = glm::vec3(0);
    body_->clip = before_;
    body_->timing = Timing::Game;
}

void Tutorial_AnimatorController::OnFrame() { body_->clip = moveDir.z > 0 ? "run" : idleName; }

namespace M::Tutorial {

// ---- The film ----

/// Starts the film and the sound of the burning gate.
void Tutorial_InGameManager::OnStart()
{
    fire_ = world.Get<audio::Mixer>().Play("GateBurns", { .bus = "Plot", .loop = true });
    film_ = object->Find<story::Cutscene>();
    film_->Play(cutscene, [self = Ref<Tutorial_InGameManager>(*this)](story::Cutscene::Ending) {
        if (self)
            self->End();
    });
}

void Tutorial_InGameManager::OnDestroy()
{
    world.Get<audio::Mixer>().Stop(fire_);
    SingletonComponent::OnDestroy();
}

void Tutorial_InGameManager::PauseTutorial()
{
    if (isCutscenePauseController && !film_->Paused())
        film_->Pause();
}

void Tutorial_InGameManager::Resume()
{
    if (!isCutscenePauseController)
        return;
    film_->Resume();
    pause = false;
}

void Tutorial_InGameManager::End()
{
    if (std::exchange(isOver_, true))
        return;
    Common::TimeManager::ResetGameSpeed();
    world.Get<audio::Mixer>().StopBus("Plot", 1);
    MessageBus::SendMessage(ConstUtility::MESSAGESCENEOPENING, std::string("end"), {}, "end");
}

// ---- The player ----

/// Returns the film, or null while there is no figure that the player may steer.
Tutorial_InGameManager* Tutorial_InGameCharacterControlManager::Film() const
{
    const Ref<Tutorial_InGameManager> film = Tutorial_InGameManager::IsValid() ? Tutorial_InGameManager::I() : nullptr;
    return controller && film && film->canController ? film.Get() : nullptr;
}

void Tutorial_InGameCharacterControlManager::OnMove(const vec2& way)
{
    Tutorial_InGameManager* film = Film();
    if (!film || !film->canRun || way == vec2(0) || !film->isCutscenePauseController)
        return;
    controller->Enabled(false); // so that the film animates the figure
    film->Resume();
}

void Tutorial_InGameCharacterControlManager::OnMoveEnd()
{
    Tutorial_InGameManager* film = Film();
    if (!film || !film->canRun || !film->isCutscenePauseController)
        return;
    controller->Enabled(true);
    film->PauseTutorial();
}

void Tutorial_InGameCharacterControlManager::SkillLauncher_OnControlTap()
{
    if (Tutorial_InGameManager* film = Film(); film && film->canAttack)
        film->Resume();
}

void Tutorial_InGameCharacterControlManager::SkillLauncher_OnControlSwiftMove()
{
    if (Tutorial_InGameManager* film = Film(); film && film->canRoll)
        film->Resume();
}

void Tutorial_InGameCharacterControlManager::InvokeAttack()
{
    if (Tutorial_InGameManager* film = Film(); film && film->canSkill)
        film->Resume();
}

void Tutorial_InGameCharacterControlManager::ChangPlayer()
{
    if (Tutorial_InGameManager::IsValid() && Tutorial_InGameManager::I()->canChangePlayer)
        Tutorial_InGameManager::I()->Resume();
}

// Drags of up to one point are ignored, as a resting finger causes them. Longer ones count as at least 5 points, so that the turn is
// visible.
void Tutorial_InGameCharacterControlManager::RotateCamera(const vec2& way)
{
    if (!Tutorial_InGameCameraManager::IsValid())
        return;
    constexpr float least = 5;
    Tutorial_InGameCameraManager::I()->ViewX = std::abs(way.x) <= 1 ? 0 : std::copysign(std::max(least, std::abs(way.x)), way.x);
}

void Tutorial_InGameCharacterControlManager::LockTargetMode(bool isLocked)
{
    if (Tutorial_InGameCameraManager::IsValid())
        Tutorial_InGameCameraManager::I()->lockPlayerTarget = isLocked;
}

// ---- The camera ----

/// Lets the player look to the sides. With `lockPlayerTarget`, the view returns to the front by itself.
void Tutorial_InGameCameraManager::OnAfterFrame()
{
    constexpr float degreesPerPoint = 0.2f, farthest = 70, back = 3; // `back` is the rate per second at which the angle returns to 0
    const Ref<stage::Eye> eye = object->Find<stage::Eye>();
    yaw_ = std::clamp(yaw_ + std::exchange(ViewX, 0) * degreesPerPoint, -farthest, farthest);
    if (lockPlayerTarget)
        yaw_ *= std::exp(-back * float(world.clock.RealDelta()));
    if (!eye || std::abs(yaw_) < 0.05f)
        return;
    const glm::vec3 way = eye->target - eye->transform->WorldPosition();
    const float distance = glm::length(way), rise = way.y / distance;
    const glm::quat turn
        = glm::angleAxis(glm::radians(yaw_), glm::vec3(0, std::sqrt(1 - rise * rise), rise)); // around the vertical axis of the world
    const glm::vec3 ahead { 0, 0, distance };
    eye->sway = ahead - turn * ahead;
    eye->tilt = turn;
}

// ---- The screen ----

/// Reads the keyboard, and shows the buttons that can be used now and a hint for what the film waits for.
void FlightScreen::OnFrame()
{
    if (!Tutorial_InGameManager::IsValid())
        return;
    const Tutorial_InGameManager& film = *Tutorial_InGameManager::I();
    const Ref<story::Cutscene> scene = film.object->Find<story::Cutscene>();
    const vec2 way { keyboard.GetAxisRaw("Horizontal"), keyboard.GetAxisRaw("Vertical") };
    if (way != vec2(0)) {
        isRunning_ = true;
        Tutorial_InGameCharacterControlManager::I()->OnMove(way);
    } else if (std::exchange(isRunning_, false)) {
        Tutorial_InGameCharacterControlManager::I()->OnMoveEnd();
    }
    if (keyboard.GetButton("roll"))
        OnClickRoll();
    if (keyboard.GetButton("attack1"))
        OnClickStrike();
    if (std::ranges::any_of(std::array { "skill1", "skill2", "skill3", "skill4" }, [](const char* key) { return keyboard.GetButton(key); }))
        OnClickSkill();
    if (std::ranges::any_of(std::array { "hero1", "hero2", "hero3" }, [](const char* key) { return keyboard.GetButton(key); }))
        OnClickChange();
    stick->Shown(film.canController && film.canRun);
    btnStrike->Shown(film.canController && film.canAttack);
    btnRoll->Shown(film.canController && film.canRoll);
    btnSkill->Shown(film.canController && film.canSkill);
    btnChange->Shown(film.canController && film.canChangePlayer);
    const char* text = !scene || !scene->Paused() ? ""
        : film.canRun                             ? "opening/run"
        : film.canRoll                            ? "opening/dodge"
        : film.canAttack                          ? "opening/hit"
        : film.canSkill                           ? "opening/skill"
                                                  : "opening/hero";
    hintBox->Shown(*text != 0);
    if (*text)
        hint->text = Language::Get(text);
}

void FlightScreen::OnClickSkip()
{
    if (Tutorial_InGameManager::IsValid())
        Tutorial_InGameManager::I()->End();
}

void FlightScreen::OnLook(const Touch& touch)
{
    Tutorial_InGameCharacterControlManager::I()->LockTargetMode(false);
    Tutorial_InGameCharacterControlManager::I()->RotateCamera(touch.moved);
}

/// Moves the figure while a finger is on the stick, even if it rests at the rim.
void FlightScreen::OnStickDrag(const Touch& touch)
{
    const float radius = stick->Place().w / 2;
    vec2 way = (touch.at - stick->OnScreen().Middle()) / radius;
    if (const float length = glm::length(way); length > 1)
        way /= length;
    thumb->shift = way * radius * 0.6f;
    Tutorial_InGameCharacterControlManager::I()->OnMove({ way.x, -way.y });
}

void FlightScreen::OnStickUp(const Touch&)
{
    thumb->shift = vec2(0);
    Tutorial_InGameCharacterControlManager::I()->OnMoveEnd();
}

}
