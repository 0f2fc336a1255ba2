#include "town/walk/movecontrol.h"

#include "platform/vectors.h"
#include "platform/walk/agent.h"
#include "platform/world.h"
#include "town/walk/walkserverapi.h"
#include "ui/common/persons/personmodel.h"

using glm::vec3;

DESCRIBE(Town::Town_MoveControl, moveSpeed, rotateSpeed, isReported)

namespace Town {

void Town_MoveControl::OnCreate()
{
    model_ = object->Find<PersonModel>();
    body_ = object->Find<stage::Body>();
    agent_ = object->Add<walk::Agent>();
    agent_->timing = Timing::Step;
}

void Town_MoveControl::Steer(const vec3& way)
{
    isAuto_ = false;
    model_->SetShowAutoMove(false);
    onCompleted_ = {};
    agent_->Halt();
    steered_ = way;
}

void Town_MoveControl::AutoMoveToPos(const vec3& place, float stopDistance, std::function<void()> onCompleted)
{
    steered_ = vec3(0);
    agent_->Halt(); // If the place is near enough, no new path is needed, but a previous one must end.
    agent_->stopDistance = stopDistance;
    isAuto_ = glm::distance(transform->WorldPosition(), place) <= stopDistance || agent_->Go(place);
    onCompleted_ = isAuto_ ? std::move(onCompleted) : std::function<void()>();
    model_->SetShowAutoMove(false);
}

void Town_MoveControl::Stop()
{
    Steer(vec3(0));
    if (std::exchange(isMoving_, false)) {
        model_->SetAction(PersonModel::IDLE);
        Report(/*isMoving=*/false);
    }
}

void Town_MoveControl::PutAt(const vec3& place, const glm::quat& rotation)
{
    constexpr float aside = 1, far = 100;
    const walk::Mesh& town = world.Get<walk::Mesh>();
    // A character inside a wall couldn't take any step, so it is put on the nearest walkable ground.
    const auto ground = town.Nearest(place, aside) ? std::nullopt : town.Nearest(place, far);
    Stop();
    transform->WorldPosition(ground.value_or(place));
    transform->rotation = rotation;
    Report(/*isMoving=*/false);
}

/// Returns the direction in which the character walks now, or zero.
vec3 Town_MoveControl::Way()
{
    if (!isAuto_)
        return steered_;
    if (agent_->Arrived())
        return vec3(0);
    return vectors::Flat(agent_->Next() - transform->WorldPosition());
}

/// Moves the character by one step, and reports the new position.
void Town_MoveControl::OnStep()
{
    const vec3 way = Way();
    const bool wasMoving = isMoving_;
    isMoving_ = glm::length(way) > 0.01f;
    if (isMoving_)
        Move(glm::normalize(way), world.clock.StepLength());
    if (isMoving_ || wasMoving) {
        model_->SetAction(isMoving_ ? PersonModel::RUN : PersonModel::IDLE);
        Report(isMoving_);
    }
    if (isAuto_ && !isMoving_)
        Arrive();
}

/// Ends the walk to a place. The callback is only called if the path led all the way there.
void Town_MoveControl::Arrive()
{
    isAuto_ = false;
    model_->SetShowAutoMove(false);
    const bool isThere = !agent_->HasPath() || agent_->Complete();
    if (const auto completed = std::exchange(onCompleted_, {}); completed && isThere)
        completed();
}

/// Moves the character. Where the direction leads off the walkable ground, the character slides along the edge.
void Town_MoveControl::Move(const vec3& way, float seconds)
{
    body_->BeginStep();
    const float yaw = vectors::Yaw(transform->rotation * vectors::forward);
    transform->rotation = vectors::Turned(vectors::Towards(yaw, vectors::Yaw(way), isAuto_ ? rotateSpeed * seconds : 360));
    const float speed = model_->MoveSpeed() > 0 ? model_->MoveSpeed() : moveSpeed;
    const vec3 from = transform->WorldPosition(), to = from + way * speed * seconds;
    const auto ground = world.Get<walk::Mesh>().Nearest(to, /*reach=*/1);
    const vec3 next = ground ? vec3(ground->x, from.y, ground->z) : from;
    if (glm::distance(next, from) < speed * seconds * 0.05f && !isAuto_)
        isMoving_ = false; // The character is blocked by a wall, so it stands.
    transform->WorldPosition(next);
}

/// Stores the character's position. That of the player's own character is also sent to the other players.
void Town_MoveControl::Report(bool isMoving)
{
    localData.position = transform->WorldPosition();
    localData.rotation = { 0, vectors::Yaw(transform->rotation * vectors::forward), 0 };
    localData.moveSpeed = isMoving ? (model_->MoveSpeed() > 0 ? model_->MoveSpeed() : moveSpeed) : 0;
    if (isReported)
        Quorl2::Walk::Net::WalkServerAPI::BroadcastMoveData(localData);
}

}
