#pragma once

#include "features/town/model/walkdata.h"

#include "platform/component.h"

#include <functional>

class PersonModel;

namespace walk {
class Agent;
}

namespace stage {
class Body;
}

namespace Town {

/// Moves a person through the town, over its walkable ground: some way, as a stick says, or to a place, round whatever stands there.
class Town_MoveControl : public Component {
public:
    /// Goes that way until it is told another one. A zero vector stops. Ends a walk to a place.
    void Steer(const glm::vec3& way);
    /// Calls back when it is there. If no way leads there, it goes as near as it can, and doesn't call back.
    void AutoMoveToPos(const glm::vec3& place, float stopDistance, std::function<void()> onCompleted = {});
    void Stop();
    /// Tells the other players where it stands, though it hasn't moved.
    void InitMoveData() { Report(isMoving_); }
    void PutAt(const glm::vec3& place, const glm::quat& rotation);
    bool IsOnItsWay() const { return isAuto_; }
    bool IsMoving() const { return isMoving_; }

    float moveSpeed = 5; // on foot, in metres a second
    float rotateSpeed = 3600; // degrees a second, on the way to a place
    bool isReported = false; // the game server hears of each step: the player's own figure
    Quorl2::Walk::Net::WalkData localData;

private:
    void OnCreate() override;
    void OnStep() override;
    void OnDisable() override { Stop(); }

    glm::vec3 Way();
    void Arrive();
    void Move(const glm::vec3& way, float seconds);
    void Report(bool isMoving);

    Ref<PersonModel> model_;
    Ref<stage::Body> body_;
    Ref<walk::Agent> agent_;
    std::function<void()> onCompleted_;
    glm::vec3 steered_ { 0 };
    bool isAuto_ = false, isMoving_ = false;
};

}
