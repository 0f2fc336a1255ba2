#pragma once

#include "platform/ui/widgets.h"

class Sparks;

/// Counts what the player's heroes have gained into their power: "12000 + 350" becomes "12350 + 0". It goes by itself.
/// While the level-up screen or the notice of new functions shows, it waits.
class TipPowerUpV2 : public Box {
public:
    /// A new gain replaces the one that shows.
    static void ShowTip(Ref<GameObject> parent);
    /// Lets one that waits begin.
    static void goOnPlay();
    /// Hides the display until goOnPlay is called.
    static void wait();

private:
    void OnDisable() override;
    void setData();
    /// Shows it from the beginning.
    void Play();
    void Say(int32_t left);
    void Arrive();
    void EventHide();

    Ref<Label> txt_powerTotal;
    Ref<Widget> band, flame, light;
    Ref<Sparks> sparks, burst;
    int32_t powerAdd = 0, powerOld = 0;
};
