#pragma once

#include "platform/room/view.h"

namespace M::Effect {

/// A component of an effect that all players in a room see, but that moves with an object which exists only on its owner's machine, such as
/// a projectile. It sends the movement, so that the effect flies in the same way on the other machines.
class FlyingEffect : public Component, public room::StateSource {
public:
    void WriteState(room::StateWriter& to) override;
    void ReadState(room::StateReader& from) override;

private:
    void OnFrame() override;

    // The last state that was received
    glm::vec3 at_ { 0 }, velocity_ { 0 };
    glm::quat rotation_ { 1, 0, 0, 0 };
    double time_ = -1;
    bool isCopy_ = false;
};

}
