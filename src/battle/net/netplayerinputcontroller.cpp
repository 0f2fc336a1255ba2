#include "battle/net/netplayerinputcontroller.h"

#include "battle/fighter/character.h"
#include "battle/net/netinputdata.h"
#include "battle/net/utility.h"
#include "platform/room/rooms.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"

DESCRIBE(M::NetPlayerInputController, useRPC)
REMOTE(M::NetPlayerInputController, RumqRPC_SynKwinput, Anyone)
REMOTE(M::NetPlayerInputController, RumqRPC_SynKwinput, Owner, room::List)

namespace M {

namespace {

constexpr uint8_t endOfBatch = 0; // separates the inputs of two steps

}

bool NetPlayerInputController::IsMine() const { return M_Utility::isMine(object->Find<RoomView>()); }

void NetPlayerInputController::DoUpdate()
{
    if (Enabled() && IsMine())
        InputController::DoUpdate();
}

/// Sends each change of an input in two successive steps, so that the master can tell a press from a held button. Changes are relative to
/// what was last sent, since the inputs can be cleared here while a button is held. Directions are repeated each second, as the master
/// clears them when the connection is interrupted or the hero is revived.
void NetPlayerInputController::DoFixedUpdate()
{
    if (!Enabled() || !IsMine())
        return;
    InputController::DoFixedUpdate();
    if (M_Utility::IsServer())
        return;
    constexpr int32_t stepsBetween = 30;
    const bool isReminder = ++stepsSent_ % stepsBetween == 0;
    Batch batch;
    for (const Reading& reading : readings_) {
        const InputEvents& now = reading.inputs;
        const std::string& name = reading.binding->inputButtonName;
        auto& [before, earlier] = sentSamples_[name];
        if (now.axis != before.axis || before.axis != earlier.axis || (isReminder && now.axis != 0))
            batch.emplace_back(NetInputData::DecodingInput(name, NetInputData::Axis, now.axis));
        if (now.button != before.button || before.button != earlier.button)
            batch.emplace_back(NetInputData::DecodingInput(name, NetInputData::Button, int32_t(now.button)));
        earlier = std::exchange(before, now);
    }
    if (useRPC)
        SendCalls(batch);
    else if (!batch.empty())
        waiting_.push_back(std::move(batch));
}

/// Sends the camera's direction and the changes of a step as calls. Until the master has answered, it may not have created this object yet:
/// the direction is repeated in each step.
void NetPlayerInputController::SendCalls(const Batch& changes)
{
    const Ref<RoomView> view = object->Find<RoomView>();
    room::List data;
    if (const glm::vec3 forward = CameraForward(); !isReceive_ || glm::distance(forward, lastCameraDir_) >= 0.00001f)
        data.emplace_back(lastCameraDir_ = forward);
    std::ranges::copy(changes, std::back_inserter(data));
    if (!isReceive_)
        view->Call(To::Master, "RumqRPC_SynKwinput");
    if (!data.empty())
        view->Call(To::Master, "RumqRPC_SynKwinput", data);
}

void NetPlayerInputController::RumqRPC_SynKwinput()
{
    const Rooms& rooms = world.Get<Rooms>();
    const Ref<RoomView> view = object->Find<RoomView>();
    const Ptr<room::Player> from = rooms.Caller();
    if (IsMine())
        isReceive_ |= from == rooms.Master();
    else if (M_Utility::IsServer() && from && from->number == view->Owner())
        view->Call(from, "RumqRPC_SynKwinput");
}

void NetPlayerInputController::RumqRPC_SynKwinput(const room::List& data)
{
    const bool hasCamera = !data.empty() && data.front().Is<glm::vec3>();
    if (hasCamera)
        Look(data.front().To<glm::vec3>());
    for (size_t i = hasCamera; i < data.size(); ++i) {
        if (data[i].Is<float>() || data[i].Is<int32_t>())
            Receive({ data[i] });
    }
}

/// Sets the direction in which the player's camera looks. Zero and infinite vectors are ignored: they would throw the hero off the field.
void NetPlayerInputController::Look(const glm::vec3& forward) const
{
    const float length = glm::length(forward);
    if (character && std::isfinite(length) && length > 0.001f)
        character->cameraForward = forward / length;
}

/// Queues the inputs of a received step. If more than 300 are waiting, the oldest one is dropped.
void NetPlayerInputController::Receive(Batch batch)
{
    constexpr size_t most = 300;
    received_.push_back(std::move(batch));
    if (received_.size() > most)
        received_.pop_front();
}

glm::vec3 NetPlayerInputController::CameraForward() const
{
    const bool hasCamera = Battle::InGameCameraManager::IsValid() && Battle::InGameCameraManager::I()->orbitRig();
    return hasCamera ? Battle::InGameCameraManager::I()->orbitRig()->Forward() : glm::vec3(0, 0, 1);
}

/// Sends the inputs of as many waiting steps as fit into a message, but of at least one.
void NetPlayerInputController::WriteState(room::StateWriter& to)
{
    constexpr size_t most = 255; // values in a message; room for six of each input is kept, which is more than a step has
    if (useRPC)
        return;
    to << CameraForward();
    size_t items = 0;
    while (!waiting_.empty() && (items == 0 || items + waiting_.size() + 6 * readings_.size() < most)) {
        if (items > 0)
            to << endOfBatch;
        for (const room::Value& change : waiting_.front()) {
            if (change.Is<float>())
                to << change.To<float>();
            else
                to << change.To<int32_t>();
            ++items;
        }
        waiting_.pop_front();
    }
}

/// The state consists of the camera's direction and batches of inputs, separated by single bytes.
void NetPlayerInputController::ReadState(room::StateReader& from)
{
    glm::vec3 forward;
    from >> forward;
    lastMessageTime_ = world.clock.RealNow();
    Look(forward);
    Batch batch;
    while (!from.AtEnd()) {
        uint8_t end = 0;
        float axis = 0;
        int32_t button = 0;
        if (from.NextIs<uint8_t>()) {
            from >> end;
            Receive(std::exchange(batch, {}));
        } else if (from.NextIs<float>()) {
            from >> axis;
            batch.emplace_back(axis);
        } else {
            from >> button;
            batch.emplace_back(button);
        }
    }
    if (!batch.empty())
        Receive(std::move(batch));
}

/// Applies the inputs of the next received step. If nothing has been received from the player for a second, the hero stands still.
void NetPlayerInputController::ReadNetInput()
{
    constexpr double silence = 1;
    if (lastMessageTime_ >= 0 && world.clock.RealNow() - lastMessageTime_ > silence) {
        lastMessageTime_ = -1;
        received_.clear();
        character ? character->ResetInput() : ResetInput();
    }
    if (IsMine())
        return;
    for (Reading& reading : readings_)
        reading.previousInputs = reading.inputs; // a button that this step doesn't change is held, not pressed again
    if (received_.empty())
        return;
    const Batch batch = std::move(received_.front());
    received_.pop_front();
    for (const room::Value& change : batch)
        Apply(change);
}

/// Applies the change of a button or an axis. Changes of unknown buttons and axes are dropped.
void NetPlayerInputController::Apply(const room::Value& change)
{
    const NetInputData::InputDataStruct decoded
        = change.Is<float>() ? NetInputData::DecodingInput(change.To<float>()) : NetInputData::DecodingInput(change.To<int32_t>());
    const Binding binding = GetInputReference(decoded.name);
    Reading* reading = binding ? Find(binding.get()) : nullptr;
    if (!reading)
        return;
    InputEvents &now = reading->inputs, &before = reading->previousInputs;
    switch (decoded.type) {
    case NetInputData::Button:
        before.button = now.button;
        now.button = decoded.valueInt != 0;
        break;
    case NetInputData::AxisRaw:
        before.axisRaw = now.axisRaw;
        now.axisRaw = decoded.valueFloat;
        break;
    case NetInputData::Axis:
        before.axis = now.axis;
        before.axisRaw = now.axisRaw;
        now.axis = now.axisRaw = decoded.valueFloat;
        break;
    default: break;
    }
}

}
