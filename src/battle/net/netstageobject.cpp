#include "battle/net/netstageobject.h"

#include "battle/actors/stageobject.h"
#include "battle/fighter/charactercontroller.h"
#include "battle/fighter/moves/anmorphcontrol.h"
#include "battle/fighter/ostrel.h"
#include "battle/net/networkmanager.h"
#include "battle/net/utility.h"
#include "platform/room/rooms.h"

DESCRIBE(M::Battle::NetBattleStageObject, netPositionlerp, netRotationlerp, netScalelerp)
REMOTE(M::Battle::NetBattleStageObject, RumqRPC_SynchronizationProperties, Owner, room::List)
REMOTE(M::Battle::NetBattleStageObject, RumqRPC_SynchronizationProperties, Owner, uint8_t, room::Value)

namespace M::Battle {

namespace {

float FrameRate() { return Ostrel::config ? float(Ostrel::config->fps) : 30; }

}

Ref<CharacterController> NetBattleStageObject::Controller() const { return object->Find<CharacterController>(); }

void NetBattleStageObject::Initialize()
{
    networkPositions_.clear();
    networkPosition_ = transform->position;
    correctPlayerRot_ = transform->rotation;
    currentScale_ = transform->scale;
    currentVelocity_ = glm::vec3(0);
    updateTime_ = -1;
    initTime_ = world.clock.Now();
}

// Position and velocity

/// Sends the object's position and velocity, and the speed of its animation.
void NetBattleStageObject::WriteState(room::StateWriter& to)
{
    const Ref<AnmorphControl> clips = object->Find<AnmorphControl>();
    const Ref<CharacterController> body = Controller();
    to << (body ? body->gravityWeight : 1.f) << (clips ? clips->AnimatorSpeed() : 1.f);
    to << transform->position << transform->rotation << transform->scale << (body ? body->Velocity() : glm::vec3(0));
}

/// Takes over what the object's owner has sent: its position and velocity, and the speed of its animation.
void NetBattleStageObject::ReadState(room::StateReader& from)
{
    float gravity = 1, speed = 1;
    glm::vec3 position, velocity;
    from >> gravity >> speed >> position >> correctPlayerRot_ >> currentScale_ >> velocity;
    if (const Ref<AnmorphControl> clips = object->Find<AnmorphControl>())
        clips->SetAnimatorSpeed(speed);
    if (const Ref<CharacterController> body = Controller()) {
        body->gravityWeight = gravity;
        body->SetVelocity(velocity);
    }
    networkPositions_.push_back(position);
    networkPosition_ = position;
    const auto most = size_t(std::max(1, int32_t(FrameRate()) / std::max(1, world.Get<Rooms>().statesPerSecond)));
    while (networkPositions_.size() > most)
        networkPositions_.pop_front();
    currentVelocity_ = velocity;
    updateTime_ = world.clock.Now();
}

/// Returns the next received position, or the last one again if no other is left.
glm::vec3 NetBattleStageObject::GetStoredNetworkPosition()
{
    if (networkPositions_.empty())
        return networkPosition_;
    const glm::vec3 next = networkPositions_.front();
    networkPositions_.pop_front();
    return next;
}

/// Moves a copy towards the received position. If no new one has been received, the copy continues with its last velocity, but for at most
/// a second: it would leave the stage if its player has lost the connection.
void NetBattleStageObject::OnFrame()
{
    if (updateTime_ <= 0)
        return;
    const double now = world.clock.Now();
    if (now <= initTime_ + netPositionlerp) {
        currentVelocity_ = glm::vec3(0);
        networkPositions_.clear();
        return;
    }
    const Ref<BaseClass::StageObject> fighter = object->Find<BaseClass::StageObject>();
    if (!M_Utility::isNetGameAndNotMine(View()) || (fighter && fighter->isLocalControl()))
        return;
    constexpr float longest = 1;
    const float since = std::min(float(now - updateTime_), longest);
    glm::vec3 target = GetStoredNetworkPosition();
    if (since > 0 && networkPositions_.empty())
        target += currentVelocity_ * since;
    const float frames = FrameRate() * float(world.clock.Delta());
    const auto share = [frames](float part) { return std::clamp(part * frames, 0.f, 1.f); };
    transform->position = glm::mix(transform->position, target, share(netPositionlerp));
    const glm::quat wanted = glm::dot(transform->rotation, correctPlayerRot_) < 0 ? -correctPlayerRot_ : correctPlayerRot_;
    transform->rotation = glm::normalize(glm::lerp(transform->rotation, wanted, share(netRotationlerp)));
    transform->scale = glm::mix(transform->scale, currentScale_, share(netScalelerp));
}

void NetBattleStageObject::FaceAsReceived()
{
    if (updateTime_ > 0)
        transform->rotation = correctPlayerRot_;
}

// Values that change rarely

void NetBattleStageObject::AddSynchronizationProperties(uint8_t key, const room::Value& value, float delay)
{
    const double due = world.clock.Now() + delay;
    const auto [place, isNew] = pending_.try_emplace(key, Pending { value, due });
    if (!isNew)
        place->second = { value, std::min(place->second.sendTime, due) };
}

/// Sends all values whose delay is over, in one message.
void NetBattleStageObject::ProcessSynchronizationProperties()
{
    room::List due;
    std::erase_if(pending_, [&](const auto& entry) {
        if (entry.second.sendTime > world.clock.Now())
            return false;
        due.emplace_back(entry.first);
        due.push_back(entry.second.value);
        return true;
    });
    if (!due.empty() && View()->IsMine())
        M::Common::NetworkManager::SynchronizationProperties(View(), room::To::All, due);
}

void NetBattleStageObject::RumqRPC_SynchronizationProperties(const room::List& values)
{
    for (size_t i = 0; i + 1 < values.size(); i += 2)
        RumqRPC_SynchronizationProperties(values[i].To<uint8_t>(), values[i + 1]);
}

}
