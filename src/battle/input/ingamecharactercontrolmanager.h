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

    /// Called when the player begins to use a stick. The hero no longer fights automatically.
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
    /// Presses or releases a key of the hero. When the player changes heroes, the former hero's keys are released. `moveName` is the
    /// move for which the key is used; if there isn't enough energy for it, a message tells the player, unless the move is disabled.
    void InvokeAttack(const std::string& attack, const std::string& moveName, bool value);
    /// Called when a hero begins a move. If it is a roll after a swipe, the direction of the finger steers the roll during its first
    /// few physics steps.
    void RollRotate(CharacterInfo& info, Ptr<MoveInfo> move);
    /// Releases all keys, and stops the hero.
    void ReleaseInput();

    // Camera

    /// Turns the camera while the player drags. `moved` is the movement of the finger on the screen.
    void RotateCamera(glm::vec2 moved);
    /// Sets whether the camera keeps the hero's target visible.
    void LockTargetMode(bool value);

    float cameraRotateSpeed = 1.5f;
    float cameraRotateSpeedMax = 10; // the least speed with which a drag turns the camera; with 0, the camera moves exactly with the finger

private:
    void OnFrame() override;
    void OnStart() override;
    void OnWorldDrag(const Touch& touch);
    /// Switches to the hero that the player controls now. The former hero stops. If the stick is held during the change, it steers the
    /// new hero.
    void Follow();
    /// Sets the hero's direction to none.
    void Rest();
    /// Releases buttons that were hidden or disabled while they were held.
    void DropLost();
    void FindStick();
    void Listen(SkillLauncher& launcher);
    void OnControlMove(const Touch& gesture, const glm::vec3& way, bool isSkillCharging);
    void OnControlRest();
    void SkillLauncher_OnControlTap();
    void SkillLauncher_OnControlSwiftMove(const Touch& gesture, const glm::vec3& direction);
    void LookAtTarget();
    void OnSkillChosen(const std::string& skill);
    /// Presses and releases a key.
    void Tap(const std::string& key);
    void ReadCameraKey();
    void ResetCamera();
    /// Returns whether there are a hero and a camera to control.
    bool MayControl() const;
    void GoOn();

    Ref<Player> controller_;
    Ref<M_QtcJoystick> stick_; // the stick on the battle's screen
    Ref<SkillLauncher> launcher_; // the part of the stick that recognizes taps and swipes anywhere on the screen
    glm::vec2 dragged_ { 0 }; // how far a finger has moved on the free part of the screen since the camera last turned
    std::map<int32_t, Ref<AttackButton>> held_; // the key is the number of the finger or key that holds the button
    double aimsUntil_ = 0; // after a swipe, the hero keeps the swipe's direction until this time, so that a roll goes there; otherwise 0
    bool moveEnd_ = true;
    bool wasResetDown_ = false;
};

}

}
