#include "town/walk/navmove.h"

#include "platform/stage/body.h"
#include "platform/stage/shown.h"
#include "platform/vectors.h"
#include "platform/walk/agent.h"
#include "platform/world.h"
#include "town/scene/controllernode.h"
#include "town/screens/towneffects.h"
#include "town/walk/npcctrl.h"
#include "town/walk/picking.h"
#include "town/walk/walkserverapi.h"
#include "ui/common/persons/personmodel.h"

DESCRIBE(Quorl2::Walk::NavMove, limitMinDistance, speed, isReported)
DESCRIBE(Quorl2::Walk::WalkPoint, speed)

using glm::vec3;

namespace Quorl2::Walk {

void NavMove::OnCreate()
{
    personModel = object->Find<PersonModel>();
    agent = object->Add<walk::Agent>();
    agent->timing = Timing::Step;
    agent->stopDistance = 0.1f;
    if (!object->Find<RunDust>())
        object->Add<RunDust>();
}

void NavMove::OnStart()
{
    targetPos = localData.position = transform->WorldPosition();
    localData.moveSpeed = speed;
    ghostRole.InitData(localData);
    SendMoveData();
    const Ref<Ui> ui = world.Find<Ui>();
    if (!ui)
        return;
    ui->worldDown.Add(*this, &NavMove::Press);
    ui->worldDrag.Add(*this, &NavMove::Hold);
    ui->worldUp.Add(*this, &NavMove::Release);
}

// Touches

/// Starts a walk to the NPC, the chest or the place that was touched.
void NavMove::Press(Touch touch)
{
    const Ref<stage::Set> scene = stage::ShownIn(world);
    if (!scene || ControllerNode::inUI())
        return;
    personModel->SetShowAutoMove(false);
    const Ref<NPCCtrl> npc = Town::Pick<NPCCtrl>(scene, scene->object, touch.at, /*height=*/0.8f, /*reach=*/700);
    const Ref<Town::Spot> chest = npc ? nullptr : Town::Pick<Town::Spot>(scene, scene->object, touch.at, /*height=*/0.4f, /*reach=*/620);
    Forget();
    npclock = bool(npc);
    target_npc = npc;
    target_chest = chest;
    if (!npc && !chest) {
        Hold(touch);
        if (isWalking || agent->HasPath())
            world.Create("Arrow", scene->object)->Add<TargetArrow>()->transform->WorldPosition(targetPos + vec3(0, 0.03f, 0));
        return;
    }
    Go(npc ? npc->GetTalkTargetPos(transform->WorldPosition()) : chest->StandPoint(transform->WorldPosition()));
    if (glm::distance(transform->WorldPosition(), targetPos) < limitMinDistance)
        Arrive();
}

/// While a finger stays on the ground, the character follows it.
void NavMove::Hold(Touch touch)
{
    const Ref<stage::Set> scene = stage::ShownIn(world);
    const auto ground = scene && !npclock && !ControllerNode::inUI() ? scene->Seen().OnGround(touch.at) : std::nullopt;
    if (!ground || glm::distance(*ground, transform->WorldPosition()) <= limitMinDistance)
        return;
    if (touch.moved != glm::vec2(0))
        Forget();
    Go(*ground);
}

/// Cancels the talk or the opening of a chest for which the character is on the way.
void NavMove::Forget()
{
    target_npc = nullptr;
    if (const Ref<Town::Spot> left = std::exchange(target_chest, nullptr))
        left->Left();
}

// Walking

void NavMove::Go(const vec3& place)
{
    if (agent->Go(place))
        targetPos = place;
}

/// Moves the character by one step. A message is sent when it starts or stops, or when other clients show it too far from its real place.
void NavMove::OnStep()
{
    const float seconds = world.clock.StepLength();
    const bool wasWalking = std::exchange(isWalking, agent->HasPath() && !agent->Arrived());
    if (isWalking)
        Move(seconds);
    localData.position = transform->WorldPosition();
    ghostRole.Update(seconds);
    if (isWalking != wasWalking) {
        personModel->SetAction(isWalking ? PersonModel::RUN : PersonModel::IDLE);
        if (!isWalking)
            Arrive();
        SendMoveData();
    } else if (isWalking && localData.IsOutLimit(ghostRole.moveData())) { // others see the character too far from its real place
        SendMoveData();
    }
}

void NavMove::Move(float seconds)
{
    const vec3 from = transform->WorldPosition(), way = agent->Next() - from;
    const float far = glm::length(way), step = std::min(far, speed * seconds);
    object->Find<stage::Body>()->BeginStep();
    localData.velocity = far > 0 ? way / far * speed : vec3(0);
    transform->WorldPosition(from + localData.velocity * (step / speed));
    if (glm::length(vectors::Flat(way)) > 0.01f)
        transform->rotation = vectors::Turned(vectors::Yaw(way));
}

/// Begins the talk or opens the chest for which the character went there.
void NavMove::Arrive()
{
    agent->Halt();
    localData.velocity = vec3(0);
    const Ref<NPCCtrl> npc = std::exchange(target_npc, nullptr);
    const Ref<Component> aim = npc ? Ref<Component>(npc) : Ref<Component>(target_chest);
    if (!aim || glm::distance(transform->WorldPosition(), targetPos) > limitMinDistance)
        return;
    transform->rotation = vectors::Turned(vectors::Yaw(vectors::Flat(aim->transform->WorldPosition() - transform->WorldPosition())));
    npc ? npc->Talk() : target_chest->Arrived();
}

// Messages to other players

/// Sends the character's target to the other players. Their clients find the path themselves.
void NavMove::SendMoveData()
{
    if (targetPos != preTarget)
        InitMoveData();
}

void NavMove::InitMoveData()
{
    if (!isReported)
        return;
    ghostRole.SetData(localData);
    Net::WalkData sent = localData;
    sent.position = preTarget = targetPos;
    Net::WalkServerAPI::BroadcastMoveData(sent);
}

void NavMove::Remove()
{
    Forget();
    agent->Halt();
    personModel->SetAction(PersonModel::IDLE);
    Destroy();
}

// Moving in a straight line

void WalkPoint::OnStart()
{
    targetPos = orginPos = transform->WorldPosition();
    if (const Ref<Ui> ui = world.Find<Ui>()) {
        ui->worldDown.Add(*this, &WalkPoint::Press);
        ui->worldDrag.Add(*this, &WalkPoint::Press);
    }
}

/// Starts to move in a straight line to the ground that was touched.
void WalkPoint::Press(Touch touch)
{
    const Ref<stage::Set> scene = stage::ShownIn(world);
    const auto ground = scene ? scene->Seen().OnGround(touch.at) : std::nullopt;
    if (!ground)
        return;
    orginPos = transform->WorldPosition();
    targetPos = *ground;
    moveTime = glm::distance(orginPos, targetPos) / speed;
    curTime = 0;
    isWalking = true;
    transform->rotation = vectors::Upright(targetPos - orginPos);
    object->Find<stage::Body>()->clip = "run";
}

void WalkPoint::OnFrame()
{
    if (!isWalking)
        return;
    curTime += world.clock.Delta();
    isWalking = curTime <= moveTime;
    transform->WorldPosition(isWalking ? glm::mix(orginPos, targetPos, curTime / moveTime) : targetPos);
    if (!isWalking)
        object->Find<stage::Body>()->clip = "idle";
}

}
