#pragma once

#include "battle/input/inputcontroller.h"

#include "platform/room/view.h"

#include <deque>
#include <map>

namespace M {

namespace Battle {
class Character;
}

/// Transfers the input of a hero in a room. The player's machine sends the changes of each physics step, and the master applies them as if
/// the buttons were pressed there. The changes are sent as state of the room view or, with `useRPC`, as calls; each call then takes a step
/// of its own.
class NetPlayerInputController : public InputController, public room::StateSource {
public:
    void WriteState(room::StateWriter& to) override;
    void ReadState(room::StateReader& from) override;

    void DoUpdate() override;
    void DoFixedUpdate() override;
    void ReadNetInput() override;
    size_t readDataCount() const override { return received_.size(); }
    /// The player's machine calls this to test whether the master is ready; the master calls it to answer.
    void RumqRPC_SynKwinput();
    /// `data` contains the direction of the camera, if it has changed, and the changes of buttons and axes, each of which is queued as
    /// a step of its own.
    void RumqRPC_SynKwinput(const room::List& data);

    Ref<Battle::Character> character;
    bool useRPC = false; // true: sends changes as calls

private:
    using Batch = std::vector<room::Value>; // the changes of one step, packed as in netinputdata.h

    bool IsMine() const;
    glm::vec3 CameraForward() const;
    void SendCalls(const Batch& changes);
    void Apply(const room::Value& change);
    void Receive(Batch batch);
    void Look(const glm::vec3& forward) const;

    std::deque<Batch> waiting_, received_;
    std::map<std::string, std::pair<InputEvents, InputEvents>> sentSamples_; // the last two samples that were sent to the master
    int32_t stepsSent_ = 0;
    bool isReceive_ = false; // true: the master is ready
    glm::vec3 lastCameraDir_ { 0 };
    double lastMessageTime_ = -1; // time of the last message from the player's machine; negative after a long silence
};

}
