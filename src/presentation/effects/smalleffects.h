#pragma once

#include "platform/ui/widgets.h"

namespace stage {
class Prop;
}

/// Lets a thing of the scene fade, and takes it away at the end of its life.
class BaseMaterial : public Component {
public:
    float life = 0; // seconds; 0 leaves it there
    float fadeFrom = 1, fadeTo = 2; // seconds of its age between which it fades

private:
    void OnStart() override;
    void OnFrame() override;
    void SelfDelete() { object->Destroy(); }

    Ref<stage::Prop> prop_;
    float age_ = 0;
};

/// A bar like a basin: its level moves to a new value within a moment.
class WaterCtrl : public Bar {
public:
    void Value(float setValue);

private:
    void OnStart() override { isAwake = false; }
    bool isAwake = true; // until it is first seen, nothing moves
};
