#pragma once

#include "platform/ui/widgets.h"

/// On any element: tells presses, releases, clicks, leaving and holding apart, and answers with a sound and a dent.
/// `<Image id="icon"><BtnDownUpEsc Down="OnShowTip" Up="OnHideTip" Esc="OnHideTip" isScale="true"/></Image>`
class BtnDownUpEsc : public Component {
public:
    bool isPlaySound = false;
    std::string soundName = "Click3";
    bool isScale = false; // smaller while it is held
    bool isScaleTouchUp = false; // or for a moment after the release
    Ref<GameObject> objScale; // null: the element itself
    int32_t upScaleTime = 6; // frames
    float delay = 0.5f; // seconds until LongDown

    /// A press that leaves the element can be neither a click nor a long press any more.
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

    bool isDown = false, isLongDown = false;
    double startDownTime = 0;
    int32_t scaleCount = 0;
};
