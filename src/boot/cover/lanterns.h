#pragma once

#include "platform/stage/set.h"

/// An effect of paper lanterns that float over the water.
class Lanterns : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;
    int32_t count = 40;
};
