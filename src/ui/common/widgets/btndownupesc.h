#pragma once

#include "platform/ui/widgets.h"

/// Distinguishes presses, releases, clicks, leaving and holding on any element, and reacts with a sound and by shrinking the element.
/// `<Image id="icon"><BtnDownUpEsc Down="OnShowTip" Up="OnHideTip" Esc="OnHideTip" isScale="true"/></Image>`
class BtnDownUpEsc : public Component {
public:
    bool isPlaySound = false;
    std::string soundName = "Click3";
    bool isScale = false; // shrinks the element while it is pressed
    bool isScaleTouchUp = false; // shrinks it for a moment after the release
    Ref<GameObject> objScale; // the object that shrinks; null for the element itself
    int32_t upScaleTime = 6; // frames for which it is small after the release
    float delay = 0.5f; // seconds until LongDown is emitted

    /// When the finger leaves the element, Esc is emitted, and neither Click nor LongDown can follow.
    Signal<> Down, Up, Click, Esc, LongDown;

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDown();
    void OnUp(const Touch& touch);
    void OnClick();
    void OnOut();
    void Scale(float scale);

    /// Whether the element is pressed and the finger hasn't left it, and whether LongDown may still be emitted.
    bool isDown = false, isLongDown = false;
    double startDownTime = 0;
    int32_t scaleCount = 0; // frames until the element has its full size again
};
