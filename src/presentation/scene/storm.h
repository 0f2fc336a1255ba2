#pragma once

#include "platform/stage/set.h"

namespace M::Battle::Scene {

/// Rain around the hero, and lightning from time to time. Must be a component of the scene's object.
class Storm : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;
    /// Makes the scene brighter during a flash of lightning.
    void Flash(stage::Air& air) const;

private:
    void OnStart() override;
    void OnFrame() override;

    double next_ = 4, struck_ = -10; // when the next lightning comes, and when the last one was, in seconds of `age_`
    double age_ = 0;
};

}
