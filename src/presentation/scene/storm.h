#pragma once

#include "platform/stage/set.h"

namespace M::Battle::Scene {

/// Rain around the hero, and lightning from time to time. It stands on the scene's object.
class Storm : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;
    /// Brightens the air while lightning flashes.
    void Flash(stage::Air& air) const;

private:
    void OnStart() override;
    void OnFrame() override;

    double next_ = 4, struck_ = -10; // seconds of its own clock
    double age_ = 0;
};

}
