/*
 * Moves the player's role to where the screen is pressed and lets the camera follow. A press or
 * drag only sets target_, and goal_ if somebody is there; OnFrame then takes one Step at a time
 * until it arrives or is blocked. TownEye reads the role's position through LocalRoleCreater and
 * eases after it.
 */
#include "features/town/screens/townwalk.h"

#include "features/town/model/localrolecreater.h"
#include "platform/world.h"
#include "features/town/screens/townsfolk.h"
#include "ui/common/persons/personmodel.h"

#include <cmath>

using glm::vec3;
using Quorl2::Walk::LocalRoleCreater;

DESCRIBE(Bulk, radius)
DESCRIBE(TownWalk, speed, square)
DESCRIBE(TownEye, follow, ease)

void TownWalk::OnStart()
{
    ui_ = world.Find<Ui>();
    town_ = world.Find<stage::Set>();
    body_ = object->Find<stage::Body>();
    person_ = object->Find<PersonModel>();
    if (!ui_)
        return;
    ui_->worldDown.Add(*this, &TownWalk::Press);
    ui_->worldDrag.Add(*this, &TownWalk::Press);
}

void TownWalk::Press(Touch touch)
{
    if (town_ && object->ActiveInScene())
        Go(touch.at);
}

void TownWalk::Go(glm::vec2 sheet)
{
    const stage::Camera camera = town_->Seen();
    goal_ = nullptr;
    for (const auto& npc : town_->object->FindAll<TownNpc>()) {
        const vec3 at = camera.OnScreen(npc->transform->WorldPosition() + vec3(0, .8f, 0));
        // The reach shrinks with depth as figures do: 70 at a depth of 10, 35 at 20. If several
        // match, the last one found wins.
        if (at.z > 0 && glm::distance(glm::vec2(at), sheet) < 700 / at.z)
            goal_ = npc->object;
    }
    if (person_)
        person_->SetShowAutoMove(bool(goal_));
    target_ = goal_ ? goal_->transform->WorldPosition() : camera.OnGround(sheet);
}

void TownWalk::Stop()
{
    if (!target_)
        return;
    target_.reset();
    body_->clip = "idle";
    if (person_)
        person_->SetShowAutoMove(false);
}

void TownWalk::OnFrame()
{
    if (!target_ || !body_)
        return;
    // Step comes first, so the role moves in this frame even if it is then near enough to talk.
    const bool isThere = !Step(*target_) || (goal_ && glm::distance(transform->position, *target_) < TownNpc::Near);
    body_->clip = "run";
    if (!isThere)
        return;
    // Stop clears the target but leaves goal_, which is still needed to start the talk.
    Stop();
    if (const auto npc = goal_ ? goal_->Find<TownNpc>() : nullptr)
        npc->Talk();
}

/// One frame's way, round what stands there. False when it is there, or cannot come nearer.
bool TownWalk::Step(vec3 to)
{
    const vec3 from = transform->position, way = to - from;
    const float mounted = person_ ? person_->MoveSpeed() : 0;
    const float step = (mounted > 0 ? mounted : speed) * world.clock.Delta(), far = glm::length(way);
    // A frame in which no time passes must not count as arrival, so it returns true and the walk
    // goes on.
    if (far <= step || step == 0)
        return step == 0;
    vec3 next = from + way * (step / far);
    for (const auto& bulk : town_->object->FindAll<Bulk>()) {
        const vec3 middle = bulk->transform->WorldPosition(), out = next - middle;
        const float distance = glm::length(out), least = bulk->radius + .35f;
        // Almost at the middle there is no usable direction outwards, so the bulk is ignored.
        if (distance >= least || distance < .01f)
            continue;
        // Along its edge, to the side where the way is shorter.
        const vec3 side(-out.z, 0, out.x);
        // Puts the role back on the circle, about one step further along it. A radius of 2.6 keeps
        // it 2.95 from the middle.
        next = middle + glm::normalize(out + side * (glm::dot(side, way) < 0 ? -1.f : 1.f) * (step / least)) * least;
    }
    // Despite its name, the limit is a circle round the origin: a point 31 away is scaled by 0.5
    // to 15.5.
    if (const float out = glm::length(next); out > square)
        next *= square / out;
    const vec3 done = next - from;
    // Less than a fifth of a step means that an edge or a bulk holds the role, and the walk ends
    // instead of running on the spot.
    if (glm::length(done) < step * .2f)
        return false;
    const float wanted = glm::degrees(std::atan2(done.x, done.z)), turn = std::remainder(wanted - body_->turn, 360.f);
    body_->turn += turn * std::min(1.f, 12 * world.clock.Delta());
    transform->position = next;
    return true;
}

void TownEye::OnStart()
{
    from_ = transform->position;
    look_ = object->Find<stage::Eye>()->target;
    begun_ = LocalRoleCreater::role ? LocalRoleCreater::role->position : vec3(0);
}

void TownEye::OnAfterFrame()
{
    if (!LocalRoleCreater::role)
        return;
    // Measured from where the role began, so the scene's framing is kept: 10 along x moves the
    // camera 8, 10 along z only 4.2.
    const vec3 wanted = (LocalRoleCreater::role->position - begun_) * follow;
    moved_ += (wanted - moved_) * std::min(1.f, ease * world.clock.Delta());
    const float time = float(world.clock.Now());
    // The sway is added afresh to the position and kept out of moved_, so it never builds up.
    transform->position = from_ + moved_ + vec3(.10f * std::sin(time * .31f), .05f * std::sin(time * .43f), 0);
    object->Find<stage::Eye>()->target = look_ + moved_;
}
