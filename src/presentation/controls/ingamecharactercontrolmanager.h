#pragma once

#include "core/managers.h"

#include <glm/glm.hpp>

class M_QtcJoystick;
struct Touch;

namespace M {

struct CharacterInfo;
struct MoveInfo;

namespace Battle {

class AttackButton;
class Character;
class Player;
class SkillLauncher;

/// Converts the player's input from the stick, keys and drags into commands for the player's hero and for the camera.
///
/// Directions are those on the screen: x to the right, y up. The hero walks in that direction as seen from the camera.
class InGameCharacterControlManager : public BaseISingleton<InGameCharacterControlManager> {
public:
    // Control stick

    void OnMoveStart();
    void OnMove(glm::vec2 way);
    /// Two seconds later, the hero begins to fight automatically if the player has switched that on.
    void OnMoveEnd();
    bool IsMoveEnd() const { return moveEnd_; }

    // Attacks

    /// A finger or a key (`by`) presses this button and releases the one that it has held before. Fingers have numbers from 0 on, and keys
    /// below 0. With null, it is down but holds no button. A finger or key holds at most one button, and a button is held by at most one of
    /// them.
    void Hold(int32_t by, const Ref<AttackButton>& button);
    void LetGo(int32_t by);
    bool Holds(int32_t by) const { return held_.contains(by); }
    /// Presses or releases a key of the hero. When the player changes heroes, the former hero's keys are released. `moveName` is the move
    /// for which the key is used; a message tells the player if there isn't enough energy for it.
    void InvokeAttack(const std::string& attack, const std::string& moveName, bool value);
    /// Called when a hero begins to roll. After a swipe, the roll goes in the direction of the finger; this ends shortly afterwards.
    void RollRotate(CharacterInfo& info, Ptr<MoveInfo> move);
    /// Releases all keys, and stops the hero.
    void ReleaseInput();

    // Camera

    /// Turns it for a drag by so many points of the screen.
    void RotateCamera(glm::vec2 moved);
    /// Keeps the hero's target in the picture.
    void LockTargetMode(bool value);

    float cameraRotateSpeed = 1.5f;
    float cameraRotateSpeedMax = 10; // the least speed of a drag that counts; with 0 the camera keeps pace with the finger

private:
    void OnFrame() override;
    void OnStart() override;
    void OnWorldDrag(const Touch& touch);
    /// Steers the hero that the player plays now.
    void Follow();
    /// The hero isn't steered any more.
    void Rest();
    /// Lets go of buttons that were hidden or switched off while they were held.
    void DropLost();
    void FindStick();
    void Listen(SkillLauncher& launcher);
    void OnControlMove(const Touch& gesture, const glm::vec3& way, bool isSkillCharging);
    void OnControlRest();
    void SkillLauncher_OnControlTap();
    void SkillLauncher_OnControlSwiftMove(const Touch& gesture, const glm::vec3& direction);
    void LookAtTarget();
    void OnSkillChosen(const std::string& skill);
    /// Presses a key for a moment.
    void Tap(const std::string& key);
    void ReadCameraKey();
    void ResetCamera();
    /// False without a hero or a camera, and while a cinematic has the player's eye.
    bool MayControl() const;
    void GoOn();

    Ref<Player> controller_;
    Ref<M_QtcJoystick> stick_; // of the battle's screen
    Ref<SkillLauncher> launcher_; // of the stick that comes to the finger
    glm::vec2 dragged_ { 0 }; // over the free part of the screen, since the camera last turned
    std::map<int32_t, Ref<AttackButton>> held_; // by who holds it
    double aimsUntil_ = 0; // the hero is steered as the last swipe went, until it rolls or can't roll any more; 0 without a swipe
    bool moveEnd_ = true;
    bool wasResetDown_ = false;
};

}

}
