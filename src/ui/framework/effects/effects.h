#pragma once

#include "platform/ui/widgets.h"

// Small components that move things on screens and in the world.

/// Lets a window jump into sight: `<Column look="window"><UIEasetween callBack="OnThere"/>`.
class UIEasetween : public Component {
public:
    float timeNum = 0.3f;
    Signal<> callBack; // when it stands

private:
    void OnStart() override;
    void OnDisable() override;
    void Arrived() { callBack(); }
};

/// Breathes, so that the player's eye finds it.
class Breathe : public Component {
public:
    float by = 0.06f, seconds = 0.9f;

private:
    void OnStart() override;
};

/// Ends its object after a while.
class DestroyScript : public Component {
public:
    float destroyTime = 0.5f;

private:
    void OnStart() override { Later(destroyTime, "Remove"); }
    void Remove() { object->Destroy(); }
};

/// Keeps an element over something in the world.
class RectOverlay : public Component {
public:
    void setTarget(Ref<GameObject> target) { target_ = target; }

    glm::vec3 posTargetOff { 0 }; // from the target's place
    glm::vec2 posRectOff { 0 };

    static constexpr int Order = 1000; // after the camera

private:
    void OnAfterFrame() override;

    Ref<GameObject> target_;
};

/// Smears what an eye sees out from a point, as in great haste. It stands beside the eye and goes with the last who wants
/// it. Templates and battles switch it on and off.
class RadialBlur : public Component {
public:
    /// How much stays sharp around the point, and how strong it is beyond. Values below 0 change nothing.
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

/// A text that waits, rises and goes, such as "+120".
class TweenTxt : public Component {
public:
    void TweenTo(double delayTime, double timeNum, float endY, std::function<void()> compCB = {});

private:
    void OnDisable() override;
    void Arrived();

    std::function<void()> compCB_;
};
