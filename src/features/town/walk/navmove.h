#pragma once

#include "features/town/model/spot.h"
#include "features/town/walk/ghostrole.h"
#include "platform/ui/ui.h"

class PersonModel;

namespace walk {
class Agent;
}

namespace Quorl2::Walk {

class NPCCtrl;

/// Lets a finger lead a person through a scene without a stick: to the ground that it presses, to somebody to talk with, or to a chest. A
/// person with a Town_MoveControl needs none; only one of the two may move it.
///
///     <Object name="Hero"><PersonModel/><Quorl2.Walk.NavMove/></Object>
class NavMove : public Component {
public:
    /// Sends the figure's target to the other players, even if it hasn't changed.
    void InitMoveData();
    /// Stops the figure and destroys this component.
    void Remove();

    float limitMinDistance = 0.4f; // metres; a place nearer than this counts as reached
    float speed = 5; // metres a second
    bool isReported = false; // other players hear of it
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
    bool npclock = false; // the finger pressed a person, so the ground below it is ignored
    bool isWalking = false;
    glm::vec3 targetPos { 0 }, preTarget { 1e6f }; // where it goes, and what the others were told last
    GhostRole ghostRole;
};

/// Moves a figure straight to the ground that is pressed, whatever stands there.
class WalkPoint : public Component {
public:
    float speed = 5; // metres a second

private:
    void OnStart() override;
    void OnFrame() override;
    void Press(Touch touch);

    glm::vec3 targetPos { 0 }, orginPos { 0 };
    float moveTime = 0, curTime = 0; // seconds
    bool isWalking = false;
};

}
