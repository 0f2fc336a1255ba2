#pragma once

#include "town/walk/walkdata.h"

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

/// Moves a character over the walkable ground of the town: in a direction, such as that of a joystick, or to a place, around obstacles.
class Town_MoveControl : public Component {
public:
    /// Walks in a direction until the next call. A zero vector stops the character. Cancels a walk to a place.
    void Steer(const glm::vec3& way);
    /// Walks to a place and calls `onCompleted` there. If no path leads there, the character stops as near as possible, and `onCompleted`
    /// isn't called.
    void AutoMoveToPos(const glm::vec3& place, float stopDistance, std::function<void()> onCompleted = {});
    void Stop();
    /// Sends the position to the other players, even if it hasn't changed.
    void InitMoveData() { Report(isMoving_); }
    /// Puts the character at a place, or on the nearest walkable ground.
    void PutAt(const glm::vec3& place, const glm::quat& rotation);
    bool IsOnItsWay() const { return isAuto_; }
    bool IsMoving() const { return isMoving_; }

    float moveSpeed = 5; // on foot, in metres per second
    float rotateSpeed = 3600; // degrees per second, on the way to a place
    bool isReported = false; // whether each step is sent to the game server; true for the player's own character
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
