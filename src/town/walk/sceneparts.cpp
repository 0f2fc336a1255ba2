/*
 * Four independent components that adjust their own object frame by frame and share no state: one
 * destroys it at the end of its clip, one shows or hides a warning by distance, one moves it along
 * a sine curve, and one turns it in relation to the camera.
 */
#include "town/walk/sceneparts.h"

#include "platform/stage/body.h"
#include "platform/stage/set.h"
#include "platform/stage/shown.h"
#include "platform/vectors.h"
#include "platform/world.h"
#include "town/scene/localrolecreater.h"
#include "ui/common/persons/personname.h"

DESCRIBE(Quorl2::DelayAniDestroy)
DESCRIBE(Quorl2::RestrictedAreaTip, radius)
DESCRIBE(Quorl2::Walk::AirStay, scale)
DESCRIBE(Town::ItemLookAtMainCamera, lookAtCamera, lockY, rotationOffset)

namespace Quorl2 {

void DelayAniDestroy::OnFrame()
{
    const Ref<stage::Body> body = object->Find<stage::Body>();
    // Without a body there is no clip to wait for, so the share counts as 1 and the object goes in
    // its first frame.
    const float share = body ? body->player.Position() : 1;
    // If the position in the clip has jumped back, the animation has ended and begins again.
    if (share >= 1 || share < std::exchange(share_, share))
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

/// One movement up and down takes pi seconds.
void Walk::AirStay::OnFrame()
{
    sumtime_ += 2 * world.clock.Delta();
    // Added to the starting position, not the present one, so the offsets don't pile up.
    transform->position = origin_ + glm::vec3(0, scale * float(std::sin(sumtime_)), 0);
}

}

/// Turns the object towards the camera.
void Town::ItemLookAtMainCamera::OnAfterFrame()
{
    const Ref<stage::Set> town = stage::ShownIn(world);
    if (!town)
        return;
    const stage::Camera camera = town->Seen();
    const glm::vec3 way = (lookAtCamera ? transform->WorldPosition() : camera.target) - camera.eye;
    const glm::vec3 seen = lockY ? vectors::Flat(way) : way;
    // Too short a vector gives no usable direction, so the object then keeps its last rotation.
    if (glm::length(seen) > 0.001f)
        transform->rotation = vectors::Look(seen) * glm::quat(glm::radians(rotationOffset));
}
