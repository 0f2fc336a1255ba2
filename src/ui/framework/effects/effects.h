#pragma once

#include "platform/ui/widgets.h"

// Small components that animate objects on screens and in the world.

/// Animates the appearance of a window: `<Column look="window"><UIEasetween callBack="OnThere"/>`.
class UIEasetween : public Component {
public:
    float timeNum = 0.3f;
    Signal<> callBack; // sent at the end of the animation

private:
    void OnStart() override;
    void OnDisable() override;
    void Arrived() { callBack(); }
};

/// Grows and shrinks its widget slightly to attract the player's attention.
class Breathe : public Component {
public:
    float by = 0.06f, seconds = 0.9f;

private:
    void OnStart() override;
};

/// Destroys its object after a while.
class DestroyScript : public Component {
public:
    float destroyTime = 0.5f;

private:
    void OnStart() override { Later(destroyTime, "Remove"); }
    void Remove() { object->Destroy(); }
};

/// Keeps an element above an object in the 3D world.
class RectOverlay : public Component {
public:
    void setTarget(Ref<GameObject> target) { target_ = target; }

    glm::vec3 posTargetOff { 0 }; // relative to the target
    glm::vec2 posRectOff { 0 };

    static constexpr int Order = 1000; // runs after the camera has moved

private:
    void OnAfterFrame() override;

    Ref<GameObject> target_;
};

/// Applies a radial blur to the picture of a camera, for fast movement. It is created beside the camera and removed by its last
/// user. Templates and battles enable it.
class RadialBlur : public Component {
public:
    /// Sets the radius that stays sharp and the strength of the blur. Negative values leave the old ones.
    void SetRadialBlur(float radius, float blur);
    void Open() { ++count_; }
    void Close();

    float blurFactor = 0, blurHole = 0;
    glm::vec2 blurCenter { .5f };

private:
    void OnAfterFrame() override;
    void OnDisable() override;

    int32_t count_ = 0;
};

/// A text that rises and disappears after a delay, such as "+120".
class TweenTxt : public Component {
public:
    /// Lets the text appear after a delay and rise by `endY`. Then the text is removed and `compCB` is called.
    void TweenTo(double delayTime, double timeNum, float endY, std::function<void()> compCB = {});

private:
    void OnDisable() override;
    void Arrived();

    std::function<void()> compCB_;
};
