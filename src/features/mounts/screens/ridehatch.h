#pragma once

#include "platform/ui/widgets.h"

struct User_ride;

/// Tells the server when eggs are ready to hatch. It runs from the arrival in town on, for as long as the main screen is there.
class RideHatchReNew : public Component {
public:
    void UpdateTime();
    void OnGetNewRide(Ptr<User_ride> ride);

private:
    void OnStart() override { Repeat(0, 2, "UpdateTime"); }
    void ShowEgg();
};

/// Presents a new egg. When the player has seen it, it flies to the button of the menu.
class TipRideEgg : public Box {
public:
    static void Show();

private:
    void OnCreate() override;
    void OnDestroy() override;
    void onClickClose();
    void tweenTo();
    void remove() { object->Destroy(); }

    static inline Ref<TipRideEgg> instance_;

    Ref<Widget> eggFX, eggTween;
    bool isFlying_ = false;
};
