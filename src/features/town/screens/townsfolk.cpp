/*
 * Brings the townsfolk to life: some offer a talk when the player's role comes near, others stroll
 * round the fountain. TownNpc checks the distance on a timer and only sets a wanted angle, towards
 * which each frame turns the body. Stroller alternates between SetOut and Stop, each of which
 * schedules the other.
 */
#include "features/town/screens/townsfolk.h"

#include "data/tables/dbhandle.h"
#include "data/tables/missions.h"
#include "features/town/model/localrolecreater.h"
#include "platform/world.h"
#include "features/town/screens/townnames.h"
#include "ui/framework/main/mainbuttons.h"

#include <cmath>

using Quorl2::Walk::LocalRoleCreater;

DESCRIBE(TownNpc, nid, Look)
DESCRIBE(Stroller, pace, rest, SetOut, Stop)

void TownNpc::OnStart()
{
    row_ = DBH().SelectFirstDB<Base_npc>("base_npc", "nid=?", {}, { nid });
    if (!row_)
        return;
    const auto name = object->Add<PersonName>();
    name->text = row_->name;
    name->color = "sand";
    turn_ = wanted_ = object->Find<stage::Body>()->turn;
    Repeat(0.2, 0.2, "Look");
}

/// Offers to talk while the player's role is near.
void TownNpc::Look()
{
    const Ref<Transform> role = LocalRoleCreater::role;
    // The margin exceeds the distance at which TownWalk halts, so a role that has walked up to
    // somebody counts as near.
    const bool isNear = role && glm::distance(role->position, transform->position) < Near + .3f;
    if (std::exchange(isNear_, isNear) == isNear)
        return;
    MainMenuNpcTalkBtn::setNpcTalkBtn(isNear, row_, [me = Ref<TownNpc>(*this)](const Any&) { me->Talk(); });
    // Once the role has gone, the body turns back to its first angle.
    if (!isNear)
        wanted_ = turn_;
}

void TownNpc::Talk()
{
    if (!row_)
        return;
    object->Find<PersonName>()->Say(row_->talkInfo);
    if (const Ref<Transform> role = LocalRoleCreater::role) {
        const glm::vec3 way = role->position - transform->position;
        wanted_ = glm::degrees(std::atan2(way.x, way.z));
    }
}

void TownNpc::OnFrame()
{
    const auto body = object->Find<stage::Body>();
    // The remainder picks the shorter way round: from 350 to 10 degrees it gives 20, not -340. The
    // cap of 1 keeps a long frame from overshooting.
    body->turn += std::remainder(wanted_ - body->turn, 360.f) * std::min(1.f, 6 * world.clock.Delta());
}

void Stroller::OnStart() { SetOut(); }

void Stroller::SetOut()
{
    isWalking_ = true;
    object->Find<stage::Body>()->clip = "walk";
    // The id spreads the walks over 4 to 10 seconds, so that strollers don't all stop together: id
    // 10 gives 4 + 5 = 9.
    Later(4 + std::fmod(float(Id()) * 1.7f, 6.f), "Stop");
}

void Stroller::Stop()
{
    isWalking_ = false;
    object->Find<stage::Body>()->clip = "idle";
    Later(rest, "SetOut");
}

void Stroller::OnFrame()
{
    if (!isWalking_)
        return;
    const glm::vec3 fountain(0, 0, -3.5f), out = transform->position - fountain;
    // Dividing by the radius turns pace into an angle, so the speed is the same on wide and narrow
    // circles: pace 1 at radius 4 is a quarter radian a second.
    const float radius = std::max(1.f, glm::length(out)), by = pace / radius * world.clock.Delta();
    const float c = std::cos(by), s = std::sin(by);
    transform->position = fountain + glm::vec3(out.x * c - out.z * s, 0, out.x * s + out.z * c);
    const glm::vec3 way = glm::vec3(-out.z, 0, out.x) * (pace < 0 ? -1.f : 1.f);
    object->Find<stage::Body>()->turn = glm::degrees(std::atan2(way.x, way.z));
}
