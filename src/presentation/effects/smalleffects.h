#pragma once

#include "platform/ui/widgets.h"

namespace stage {
class Prop;
}

/// Makes an object of the scene fade out, and destroys it at the end of its life.
class BaseMaterial : public Component {
public:
    float life = 0; // in seconds; with 0, the object isn't destroyed
    float fadeFrom = 1, fadeTo = 2; // age in seconds at which fading begins and ends

private:
    void OnStart() override;
    void OnFrame() override;
    void SelfDelete() { object->Destroy(); }

    Ref<stage::Prop> prop_;
    float age_ = 0;
};

/// A bar like a water level: it moves to a new value gradually.
class WaterCtrl : public Bar {
public:
    /// Moves the bar to a new value: gradually or, if it has never been visible, at once.
    void Value(float setValue);

private:
    void OnStart() override { hasStarted_ = true; }
    bool hasStarted_ = false; // whether the bar has ever been visible
};
