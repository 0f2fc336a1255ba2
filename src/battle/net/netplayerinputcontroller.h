#pragma once

#include "battle/fighter/input/inputcontroller.h"

#include "platform/room/view.h"

#include <deque>
#include <map>

namespace M {

namespace Battle {
class Character;
}

/// The inputs of a hero in a room: its player's machine sends what has changed in each physics step, and the master plays it as if the
/// buttons were there. It belongs to the player.
///
/// The changes go with the states of the room, or as calls, of which each change then takes a step of its own.
class NetPlayerInputController : public InputController, public room::StateSource {
public:
    void WriteState(room::StateWriter& to) override;
    void ReadState(room::StateReader& from) override;

    void DoUpdate() override;
    void DoFixedUpdate() override;
    void ReadNetInput() override;
    size_t readDataCount() const override { return received_.size(); }
    /// The player's machine asks whether the master is there, and the master answers.
    void RumqRPC_SynKwinput();
    /// Perhaps the direction of the camera, and then changes.
    void RumqRPC_SynKwinput(const room::List& data);

    Ref<Battle::Character> character;
    bool useRPC = false; // send calls

private:
    using Batch = std::vector<room::Value>; // the changes of one step, packed (see netinputdata.h)

    bool IsMine() const;
    glm::vec3 CameraForward() const;
    void SendCalls(const Batch& changes);
    void Apply(const room::Value& change);
    void Receive(Batch batch);
    void Look(const glm::vec3& forward) const;

    std::deque<Batch> waiting_, received_;
    std::map<std::string, std::pair<InputEvents, InputEvents>> told_; // what the master heard last, and before that
    int32_t stepsTold_ = 0;
    bool isReceive_ = false; // the master has answered
    glm::vec3 lastCameraDir_ { 0 };
    double heardAt_ = -1; // when the player's machine sent something; below 0 after a silence
};

}
