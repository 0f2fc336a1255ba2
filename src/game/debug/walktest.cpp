#include "game/debug/walktest.h"

#include "core/util.h"
#include "platform/stage/body.h"
#include "platform/walk/agent.h"
#include "platform/world.h"

#include <cmath>

DESCRIBE(Quorl2::Walk::GroundPlaces)
DESCRIBE(Quorl2::Walk::Test::RoleAdd, roles)
DESCRIBE(Quorl2::Walk::Test::GhostRoleCtrl, creater, timeRange, speed)

namespace Quorl2::Walk {

std::optional<glm::vec3> GroundPlaces::GetGroundPosition(Random& random) const
{
    if (transform->ChildCount() == 0)
        return {};
    return transform->Child(random.Below(transform->ChildCount()))->transform->WorldPosition();
}

namespace Test {

std::string RoleAdd::RandomRole() const { return M::Common::Util::Random::GetRandom(roles); }

void GhostRoleCtrl::OnStart()
{
    random_.Seed(uint32_t(Id()));
    if (!creater)
        creater = world.Find<GroundPlaces>();
    pause_ = glm::mix(timeRange.x, timeRange.y, random_.Share());
    Rest();
}

/// Lets the figure stand for a while.
void GhostRoleCtrl::Rest()
{
    isMove_ = false;
    timeLeft_ = pause_;
    if (const auto body = object->Find<stage::Body>())
        body->clip = "idle";
}

void GhostRoleCtrl::OnFrame()
{
    if (isMove_)
        UpdateMove();
    else if ((timeLeft_ -= world.clock.Delta()) <= 0)
        MakeMove();
}

/// Runs to a random place.
void GhostRoleCtrl::MakeMove()
{
    const auto place = creater ? creater->GetGroundPosition(random_) : std::nullopt;
    if (!place)
        return;
    targetPos_ = *place;
    const auto agent = object->Find<walk::Agent>();
    const float length = agent && agent->Go(targetPos_) ? agent->Remaining() : glm::distance(transform->WorldPosition(), targetPos_);
    moveLeft_ = length / speed + 2; // seconds; with 2 to spare, after which a figure whose way is blocked gives up
    isMove_ = true;
    if (const auto body = object->Find<stage::Body>())
        body->clip = "run";
}

/// Continues the way to the place, around obstacles if the figure has a path.
void GhostRoleCtrl::UpdateMove()
{
    const auto agent = object->Find<walk::Agent>();
    const bool isLed = agent && agent->HasPath();
    const glm::vec3 now = transform->WorldPosition(), way = (isLed ? agent->Next() : targetPos_) - now;
    const float length = glm::length(way), step = speed * world.clock.Delta();
    transform->WorldPosition(length > step ? now + way * (step / length) : now + way);
    if (const auto body = object->Find<stage::Body>(); body && length > 0.01f)
        body->turn = glm::degrees(std::atan2(way.x, way.z));
    moveLeft_ -= world.clock.Delta();
    if (moveLeft_ <= 0 || (isLed ? agent->Arrived() : length <= step))
        Rest();
}

}
}
