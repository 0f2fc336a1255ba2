#include "battle/modes/opening/flight/tutorialscene.h"
#include "core/timemanager.h"
#include "platform/ease.h"
#include "platform/gameobject.h"
#include "platform/story/cutscene.h"
#include "platform/world.h"
#include "presentation/camera/shakes.h"

// The acts of the film "Flight" that don't move figures: they let the player control a figure, slow down time, and wait for the player.

namespace act {

using M::Common::TimeManager;
using M::Tutorial::Tutorial_InGameCharacterControlManager;
using M::Tutorial::Tutorial_InGameManager;

namespace {

Tutorial_InGameManager* Film() { return Tutorial_InGameManager::IsValid() ? Tutorial_InGameManager::I().Get() : nullptr; }

/// Sets how fast time passes during the film.
void Speed(float scale)
{
    TimeManager::DialogueGameSpeed = scale;
    TimeManager::UpdateRealTimeScale();
}

}

/// Sets what the player can do during this act.
class Tutorial_SetControlState : public Act {
public:
    void OnEnter() override
    {
        if (const auto* film = Film())
            before_ = Flags(*film);
    }
    void OnUpdate(float, float) override
    {
        Set({ isCutscenePauseController, canController, canAttack, canRun, canRoll, canSkill, canChangePlayer });
    }
    void OnExit() override
    {
        if (exitAutoResetOriginalValue)
            Set(before_);
    }
    void OnReverse() override { Set(before_); }

    bool isCutscenePauseController = false, canController = false, canAttack = false, canRun = false, canRoll = false, canSkill = false;
    bool canChangePlayer = false, exitAutoResetOriginalValue = false;

private:
    using All = std::array<bool, 7>;

    static All Flags(const Tutorial_InGameManager& film)
    {
        return { film.isCutscenePauseController, film.canController, film.canAttack, film.canRun, film.canRoll, film.canSkill,
            film.canChangePlayer };
    }
    static void Set(const All& flags)
    {
        if (auto* film = Film())
            std::tie(film->isCutscenePauseController, film->canController, film->canAttack, film->canRun, film->canRoll, film->canSkill,
                film->canChangePlayer)
                = std::tuple_cat(flags);
    }

    All before_ {};
};

/// Sets the figure that the player controls.
class Tutorial_SetPlayer : public Act {
public:
    void OnEnter() override { last_ = Film() && Film()->current_controller ? Film()->current_controller->object : nullptr; }
    void OnUpdate(float, float) override { Select(player.empty() ? nullptr : In().world.Find(player)); }
    void OnReverse() override { Select(last_); }

    std::string player;

private:
    static void Select(const Ref<GameObject>& figure)
    {
        const Ref<Tutorial_AnimatorController> chosen = figure ? figure->Find<Tutorial_AnimatorController>() : nullptr;
        if (auto* film = Film())
            film->current_controller = chosen;
        if (Tutorial_InGameCharacterControlManager::IsValid())
            Tutorial_InGameCharacterControlManager::I()->controller = chosen;
    }

    Ref<GameObject> last_;
};

/// Slows down time. At the end of the act, the film pauses until the player acts.
class Tutorial_AnimateTimeScale : public Act {
public:
    void OnEnter() override
    {
        was_ = TimeManager::DialogueGameSpeed;
        if (auto* film = Film()) {
            lastPause_ = film->pause;
            film->pause = true;
        }
    }
    void OnUpdate(float time, float) override
    {
        constexpr float slowest = 0.001f;
        auto* film = Film();
        if (!film || !film->pause)
            return Speed(nomalTimeScale);
        Speed(std::max(slowest, glm::mix(was_, timeScale, Eased(interpolation, Weight(time)))));
        if (time < Length())
            return;
        film->PauseTutorial();
        Speed(nomalTimeScale);
    }
    void OnReverse() override
    {
        Speed(was_);
        if (auto* film = Film())
            film->pause = lastPause_;
    }

    float timeScale = 1, nomalTimeScale = 1;
    Ease interpolation = Ease::QuadInOut;

private:
    float was_ = 1;
    bool lastPause_ = false;
};

/// Enables or disables objects of the scene. Depending on the settings, it restores their previous state at its end, or as soon as the
/// player has acted.
class Tutorial_Targets : public Act {
public:
    std::vector<std::string> targets;
    bool setActiveValue = false, unPauseAutoExit = false, exitAutoResetOriginalValue = false;
};

/// Switches the targets on or off and, if that is wanted, back to their previous state. Derived classes define what a target is.
template <class Target>
class Switches : public Tutorial_Targets {
public:
    void OnEnter() override
    {
        found_.clear();
        for (const std::string& name : targets)
            for (const Target& target : Named(name))
                found_.emplace_back(target, IsOn(target));
    }
    void OnUpdate(float, float) override
    {
        if (unPauseAutoExit && Film() && !Film()->pause)
            return OnExit();
        for (const auto& [target, was] : found_)
            Switch(target, setActiveValue);
    }
    void OnExit() override
    {
        if (exitAutoResetOriginalValue)
            OnReverse();
    }
    void OnReverse() override
    {
        for (const auto& [target, was] : found_)
            Switch(target, was);
    }

protected:
    virtual std::vector<Target> Named(const std::string& name) const = 0;
    virtual bool IsOn(const Target& target) const = 0;
    virtual void Switch(const Target& target, bool isOn) const = 0;

private:
    std::vector<std::pair<Target, bool>> found_;
};

/// Shows or hides the objects in `targets`.
class Tutorial_ActiveScenode : public Switches<Ref<GameObject>> {
protected:
    std::vector<Ref<GameObject>> Named(const std::string& name) const override
    {
        const Ref<GameObject> own = In().object->transform->Find(name), found = own ? own : In().world.Find(name);
        return found ? std::vector { found } : std::vector<Ref<GameObject>>();
    }
    bool IsOn(const Ref<GameObject>& target) const override { return target && target->Active(); }
    void Switch(const Ref<GameObject>& target, bool isOn) const override
    {
        if (target)
            target->Active(isOn);
    }
};

/// Enables or disables all components of the objects in `targets`.
class Tutorial_EnableBehaviour : public Switches<Ref<Component>> {
protected:
    std::vector<Ref<Component>> Named(const std::string& name) const override
    {
        const Ref<GameObject> own = In().object->transform->Find(name), found = own ? own : In().world.Find(name);
        std::vector<Ref<Component>> all = found ? found->FindAll<Component>(Look::Everywhere) : std::vector<Ref<Component>>();
        std::erase_if(all, [&found](const Ref<Component>& each) { return each->object != found; });
        return all;
    }
    bool IsOn(const Ref<Component>& target) const override { return target && target->Enabled(); }
    void Switch(const Ref<Component>& target, bool isOn) const override
    {
        if (target)
            target->Enabled(isOn);
    }
};

enum class ActiveState : uint8_t { Disable, Enable, Toggle };

/// Shows or hides an actor, either during the act or permanently if the act has no length.
class Tutorial_SetActorActiveState : public Act {
public:
    void OnEnter() override
    {
        last_ = Actor().Active();
        current_ = activeState == ActiveState::Toggle ? !last_ : activeState == ActiveState::Enable;
        Actor().Active(current_);
    }
    void OnUpdate(float, float) override
    {
        if (!In().Paused())
            Actor().Active(current_);
        else
            Actor().Active(activeState == ActiveState::Toggle ? !Actor().Active() : pauseActiveState == ActiveState::Enable);
    }
    void OnExit() override
    {
        if (Length() > 0)
            Actor().Active(!current_);
    }
    void OnReverseEnter() override
    {
        if (Length() > 0)
            Actor().Active(current_);
    }
    void OnReverse() override { Actor().Active(last_); }

    ActiveState activeState = ActiveState::Enable, pauseActiveState = ActiveState::Disable;

private:
    bool last_ = false, current_ = false;
};

/// Lets a figure stand or run by itself, or returns it to the control of the film.
class Tutorial_ActivateAnimatorController : public Act {
public:
    void OnEnter() override
    {
        figure_ = Actor().Find<Tutorial_AnimatorController>();
        last_ = figure_ && figure_->Enabled();
    }
    void OnUpdate(float, float) override
    {
        if (!figure_)
            return;
        if (!idleName.empty())
            figure_->idleName = idleName;
        figure_->Enabled(active);
    }
    void OnReverse() override
    {
        if (figure_)
            figure_->Enabled(last_);
    }

    std::string idleName = "idle";
    bool active = false;

private:
    Ref<Tutorial_AnimatorController> figure_;
    bool last_ = false;
};

/// Shakes the camera, which must be the actor of this act and have a `CameraShakeSimple`.
class Tutorial_CameraShakeController : public Act {
public:
    void OnEnter() override
    {
        shake_ = Actor().Find<M::Battle::CameraShakeSimple>();
        if (!shake_)
            return;
        shake_->duration = duration;
        shake_->numberOfShakes = numberOfShakes;
        shake_->shakeAmount = shakeAmount;
        shake_->rotationAmount = rotationAmount;
        shake_->distance = distance;
        shake_->decay = decay;
        shake_->ShakeStart(autoOnEnter);
    }
    void OnUpdate(float time, float before) override
    {
        if (shake_)
            shake_->ShakeUpdate(time - before);
    }
    void OnExit() override
    {
        if (shake_ && stopOnExit)
            shake_->ShakeStop();
    }

    float duration = 0.3f, distance = 0.1f, decay = 0.2f;
    int32_t numberOfShakes = 2;
    glm::vec3 shakeAmount { 1 }, rotationAmount { 1 };
    bool autoOnEnter = false, stopOnExit = false;

private:
    Ref<M::Battle::CameraShakeSimple> shake_;
};

}

DESCRIBE(act::Tutorial_SetControlState, isCutscenePauseController, canController, canAttack, canRun, canRoll, canSkill, canChangePlayer,
    exitAutoResetOriginalValue)
DESCRIBE(act::Tutorial_SetPlayer, player)
DESCRIBE(act::Tutorial_AnimateTimeScale, timeScale, nomalTimeScale, interpolation)
DESCRIBE(act::Tutorial_Targets, targets, setActiveValue, unPauseAutoExit, exitAutoResetOriginalValue)
DESCRIBE(act::Tutorial_ActiveScenode)
DESCRIBE(act::Tutorial_EnableBehaviour)
DESCRIBE(act::Tutorial_SetActorActiveState, activeState, pauseActiveState)
DESCRIBE(act::Tutorial_ActivateAnimatorController, idleName, active)
DESCRIBE(
    act::Tutorial_CameraShakeController, duration, numberOfShakes, shakeAmount, rotationAmount, distance, decay, autoOnEnter, stopOnExit)
