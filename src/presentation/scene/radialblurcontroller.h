#pragma once

#include "platform/hold.h"
#include "platform/component.h"

class RadialBlur;

namespace M::Battle {

/// Blurs the picture of a battle towards its borders for a moment. Enemies do nothing during this time.
class RadialBlurController : public Component {
public:
    /// Plays the blur. Does nothing if the last call had the same index.
    void Open(int32_t index);

    float maxBlur = 0.03f;
    float radius = 0.05f; // radius of the middle that stays sharp
    float enterTime = 0.8f, stayTime = 0.2f, exitTime = 0.5f; // seconds

private:
    Routine Play();
    Routine Fade(float from, float to, float seconds);
    Ref<RadialBlur> FindBlur() const;

    Ref<RadialBlur> radialBlur;
    int32_t curIndex = -1;
};

}
