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

/// A figure of the scripted scene. While this is enabled, it stands or runs by itself and in real time; otherwise the film moves it.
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
};

/// A film that a new player takes part in: at some points it stands still until the player has done what it asks for.
namespace M::Tutorial {

/// Plays the film, and knows what the player may do now. The film's own acts say so.
class Tutorial_InGameManager : public BaseISingleton<Tutorial_InGameManager> {
public:
    void PauseTutorial();
    void Resume();
    /// Ends the film, whether it is over or the player skips it.
    void End();

    std::string cutscene;
    Ref<Tutorial_AnimatorController> current_controller; // the figure that the player steers
    bool isCutscenePauseController = false; // it stops and goes on with the player
    bool pause = false; // time runs slowly until the player acts
    bool canController = false, canAttack = false, canRun = false, canRoll = false, canSkill = false, canChangePlayer = false;

private:
    void OnStart() override;
    void OnDestroy() override;

    Ref<story::Cutscene> film_;
    audio::Voice fire_ = 0; // burns as long as the player takes
    bool isOver_ = false;
};

/// What the stick and the buttons do in the film. A thing that isn't allowed now does nothing.
class Tutorial_InGameCharacterControlManager : public BaseISingleton<Tutorial_InGameCharacterControlManager> {
public:
    void OnMove(const glm::vec2& way);
    void OnMoveEnd();
    void SkillLauncher_OnControlTap();
    void SkillLauncher_OnControlSwiftMove();
    void InvokeAttack();
    void ChangPlayer();
    /// A drag over the picture, in points: the camera turns around what it looks at.
    void RotateCamera(const glm::vec2& way);
    /// The camera goes back to where the film has it.
    void LockTargetMode(bool isLocked);

    Ref<Tutorial_AnimatorController> controller;

private:
    Tutorial_InGameManager* Film() const;
};

/// Lets the player look around in the film. It only displaces the picture, so the film moves its camera as ever.
class Tutorial_InGameCameraManager : public BaseISingleton<Tutorial_InGameCameraManager> {
public:
    float ViewX = 0; // the drag of this frame
    bool lockPlayerTarget = true;

private:
    void OnAfterFrame() override;

    float yaw_ = 0; // degrees
};

/// The stick, the buttons that can be used now, and what to do.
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
