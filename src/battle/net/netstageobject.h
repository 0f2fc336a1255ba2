#pragma once

#include "platform/room/listener.h"
#include "platform/room/view.h"

#include <deque>

namespace M {
class CharacterController;
}

class AnmorphControl;

namespace M::Battle {

/// Synchronizes a fighter in a room. Its owner sends position and velocity many times a second, and the copies on the other machines follow
/// smoothly. Values that change rarely are collected and sent in one call per frame.
class NetBattleStageObject : public RoomListener, public room::StateSource {
public:
    // Keys of the values that are sent when they change
    static constexpr uint8_t NET_ISDIED = 1, NET_CURRENTLIFEPOINTS = 2, NET_LIFEPOINTS = 3, NET_CURRENTGAUGEPOINTS = 4, NET_GAUGEPOINTS = 5,
                             NET_STUNTIME1 = 6, NET_CURRENTSUBSTATE = 7, NET_CURRENTMOVENAME = 8, NET_CURRENTHITRECOVER = 9,
                             NET_ISGROUNDED = 10, NET_COMBOATTACK = 11, NET_HITRECOVER = 12, NET_STANCE = 13, NET_BUFFS = 14;

    void WriteState(room::StateWriter& to) override;
    void ReadState(room::StateReader& from) override;

    /// Discards the received positions. A copy stands still until the next one is received.
    virtual void Initialize();
    /// Turns a copy to the direction that was received last, without the usual smoothing.
    void FaceAsReceived();
    /// Sends a value to all machines within `delay` seconds. If it changes again before that, only the last one is sent.
    void AddSynchronizationProperties(uint8_t key, const room::Value& value, float delay);
    /// Remote call: takes over several values. Keys and values alternate.
    void RumqRPC_SynchronizationProperties(const room::List& values);
    virtual void RumqRPC_SynchronizationProperties(uint8_t /*key*/, const room::Value& /*value*/) { }

    // How fast a copy approaches the position, rotation and scale of its original: the part of the difference that it covers in each frame.
    // For the first `netPositionlerp` seconds after Initialize, it doesn't move at all.
    float netPositionlerp = 0.3f, netRotationlerp = 0.5f, netScalelerp = 0.5f;

protected:
    void OnEnable() override { Initialize(); }
    void OnFrame() override;
    void OnAfterFrame() override { ProcessSynchronizationProperties(); }

    Ref<CharacterController> Controller() const;

private:
    struct Pending {
        room::Value value;
        double sendTime;
    };

    void ProcessSynchronizationProperties();
    glm::vec3 GetStoredNetworkPosition();

    std::deque<glm::vec3> networkPositions_;
    glm::vec3 networkPosition_ { 0 }, currentVelocity_ { 0 }, currentScale_ { 1 };
    glm::quat correctPlayerRot_ { 1, 0, 0, 0 };
    double updateTime_ = -1, initTime_ = 0;
    std::map<uint8_t, Pending> pending_;
};

}
