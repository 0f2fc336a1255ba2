#pragma once

#include "platform/room/view.h"

namespace M::Effect {

/// Stands on an effect that everybody in a room sees, and that something moves which only its owner has, such as a shot: on the other
/// machines it flies the same way.
class FlyingEffect : public Component, public room::StateSource {
public:
    void WriteState(room::StateWriter& to) override;
    void ReadState(room::StateReader& from) override;

private:
    void OnFrame() override;

    // The last state
    glm::vec3 at_ { 0 }, velocity_ { 0 };
    glm::quat rotation_ { 1, 0, 0, 0 };
    double time_ = -1;
    bool isCopy_ = false;
};

}
