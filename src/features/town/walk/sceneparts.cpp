#include "features/town/walk/sceneparts.h"

#include "features/town/model/localrolecreater.h"
#include "platform/stage/body.h"
#include "platform/vectors.h"
#include "platform/world.h"
#include "ui/common/persons/personname.h"

DESCRIBE(Quorl2::DelayAniDestroy)
DESCRIBE(Quorl2::RestrictedAreaTip, radius)
DESCRIBE(Quorl2::Walk::AirStay, scale)

namespace Quorl2 {

void DelayAniDestroy::OnFrame()
{
    const Ref<stage::Body> body = object->Find<stage::Body>();
    const float share = body ? body->player.Position() : 1;
    if (share >= 1 || share < std::exchange(share_, share)) // a loop begins again
        object->Destroy();
}

void RestrictedAreaTip::OnFrame()
{
    const Ref<PersonName> warning = object->Find<PersonName>();
    const Ref<Transform> role = Walk::LocalRoleCreater::role;
    const bool isHere = role && glm::length(vectors::Flat(role->WorldPosition() - transform->WorldPosition())) < radius;
    if (warning)
        warning->isHidden = !isHere;
}

/// One way up and down takes pi seconds.
void Walk::AirStay::OnFrame()
{
    sumtime_ += 2 * world.clock.Delta();
    transform->position = origin_ + glm::vec3(0, scale * std::sin(sumtime_), 0);
}

}
