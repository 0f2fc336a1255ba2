#pragma once

#include "platform/ui/ui.h"
#include "town/walk/ghostrole.h"
#include "town/walk/spot.h"

class PersonModel;

namespace walk {
class Agent;
}

namespace Quorl2::Walk {

class NPCCtrl;

/// Moves a character through a scene by touches, without a joystick: to the ground that the player presses, to an NPC to talk with, or to a
/// chest. No scene uses it yet: in town, Town_MoveControl moves the player's character. Don't add both to one character.
///
///     <Object name="Hero"><PersonModel/><Quorl2.Walk.NavMove/></Object>
class NavMove : public Component {
public:
    /// Sends the character's target to the other players, even if it hasn't changed.
    void InitMoveData();
    /// Stops the character and destroys this component.
    void Remove();

    float limitMinDistance = 0.4f; // in metres; the character has arrived when the distance is less than this
    float speed = 5; // in metres per second
    bool isReported = false; // whether the moves are sent to other players
    Net::WalkData localData;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnStep() override;
    void Press(Touch touch);
    void Hold(Touch touch);
    void Release(Touch) { npclock = false; }

    void Go(const glm::vec3& place);
    void Move(float seconds);
    void Arrive();
    void SendMoveData();
    void Forget();

    Ref<PersonModel> personModel;
    Ref<walk::Agent> agent;
    Ref<NPCCtrl> target_npc;
    Ref<Town::Spot> target_chest;
    bool npclock = false; // true while the finger presses an NPC, so that the ground below is ignored
    bool isWalking = false;
    glm::vec3 targetPos { 0 }, preTarget { 1e6f }; // where the character goes, and the last place that was sent to the other players
    GhostRole ghostRole;
};

/// Moves a character in a straight line to the ground that the player presses, even through obstacles.
class WalkPoint : public Component {
public:
    float speed = 5; // in metres per second

private:
    void OnStart() override;
    void OnFrame() override;
    void Press(Touch touch);

    glm::vec3 targetPos { 0 }, orginPos { 0 };
    float moveTime = 0, curTime = 0; // seconds
    bool isWalking = false;
};

}
