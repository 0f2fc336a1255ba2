#pragma once

#include "platform/ui/widgets.h"

class Sparks;

/// Shows how the power of the player's heroes has grown: "12000 + 350" becomes "12350 + 0". It disappears by itself. While the level-up
/// screen or the notice of new features is open, it waits.
class TipPowerUpV2 : public Box {
public:
    /// Shows the gain since the last call. Replaces a tip that is still open.
    static void ShowTip(Ref<GameObject> parent);
    /// Shows the tip if it is waiting for another screen to close.
    static void goOnPlay();
    /// Hides the tip until goOnPlay is called.
    static void wait();
    /// Returns whether a tip is visible now.
    static bool IsShown();

private:
    void OnFrame() override;
    void OnDisable() override;
    void setData();
    /// Plays the animation from the beginning.
    void Play();
    void Say(int32_t left);
    void Arrive();
    void EventHide();

    Ref<Label> txt_powerTotal;
    Ref<Widget> band, flame, light;
    Ref<Sparks> sparks, burst;
    int32_t powerAdd = 0, powerOld = 0;
};
