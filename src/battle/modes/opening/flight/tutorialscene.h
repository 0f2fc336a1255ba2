#pragma once

#include "core/managers.h"
#include "platform/audio/mixer.h"
#include "platform/ui/widgets.h"

namespace story {
class Cutscene;
}
namespace stage {
class Body;
class Eye;
}

/// A figure in the film. While this component is enabled, the figure stands or runs by itself and in real time. Otherwise the film animates
/// it.
class Tutorial_AnimatorController : public Component {
public:
    std::string idleName = "idle";
    glm::vec3 moveDir { 0 };

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

    Ref<stage::Body> body_;
    std::string before_; // the film's clip, which continues afterwards
};

/// A film in which a new player takes part. At some points it pauses until the player has done something.
namespace M::Tutorial {

/// Plays the film, and stores what the player can do at the moment. The acts of the film change these flags.
class Tutorial_InGameManager : public BaseISingleton<Tutorial_InGameManager> {
public:
    /// Pauses the film until the player acts, if it is at a point where it may wait.
    void PauseTutorial();
    void Resume();
    /// Ends the tutorial battle. Called when the film has ended or the player skips it.
    void End();

    std::string cutscene;
    Ref<Tutorial_AnimatorController> current_controller; // the figure that the player controls
    bool isCutscenePauseController = false; // true: the film pauses until the player acts
    bool pause = false; // true: time is slowed down until the player acts
    bool canController = false, canAttack = false, canRun = false, canRoll = false, canSkill = false, canChangePlayer = false;

private:
    void OnStart() override;
    void OnDestroy() override;

    Ref<story::Cutscene> film_;
    audio::Voice fire_ = 0; // sound of the burning gate, which plays until the end of the film
    bool isOver_ = false;
};

/// Handles the stick and the buttons during the film. Actions that aren't allowed at the moment are ignored.
class Tutorial_InGameCharacterControlManager : public BaseISingleton<Tutorial_InGameCharacterControlManager> {
public:
    /// Called while the player moves the stick. Continues the film, in which the figure runs.
    void OnMove(const glm::vec2& way);
    /// Called when the player releases the stick. The figure stops, and the film pauses again.
    void OnMoveEnd();
    /// Handles the attack button. If the film waits for an attack, it goes on and shows it.
    void SkillLauncher_OnControlTap();
    /// Handles the button for rolling aside.
    void SkillLauncher_OnControlSwiftMove();
    /// Handles the skill button.
    void InvokeAttack();
    void ChangPlayer();
    /// Turns the camera around the point that it looks at. `way` is the distance of a drag on the screen.
    void RotateCamera(const glm::vec2& way);
    /// With true, the camera returns to the direction that the film defines.
    void LockTargetMode(bool isLocked);

    Ref<Tutorial_AnimatorController> controller;

private:
    Tutorial_InGameManager* Film() const;
};

/// Lets the player turn the camera during the film. The turn is added to the camera's movement in the film.
class Tutorial_InGameCameraManager : public BaseISingleton<Tutorial_InGameCameraManager> {
public:
    float ViewX = 0; // horizontal drag in this frame
    bool lockPlayerTarget = true;

private:
    void OnAfterFrame() override;

    float yaw_ = 0; // present turn in degrees
};

/// The screen of the film: the stick, the buttons that can be used at the moment, and a hint.
class FlightScreen : public View {
private:
    void OnFrame() override;
    void OnStickDrag(const Touch& touch);
    void OnStickUp(const Touch& touch);
    void OnClickStrike() { Tutorial_InGameCharacterControlManager::I()->SkillLauncher_OnControlTap(); }
    void OnClickRoll() { Tutorial_InGameCharacterControlManager::I()->SkillLauncher_OnControlSwiftMove(); }
    void OnClickSkill() { Tutorial_InGameCharacterControlManager::I()->InvokeAttack(); }
    void OnClickChange() { Tutorial_InGameCharacterControlManager::I()->ChangPlayer(); }
    void OnLook(const Touch& touch);
    void OnLookEnd(const Touch&) { Tutorial_InGameCharacterControlManager::I()->LockTargetMode(true); }
    void OnClickSkip();

    Ref<Widget> stick, thumb, btnStrike, btnRoll, btnSkill, btnChange, hintBox;
    Ref<Label> hint;
    bool isRunning_ = false;
};

}
