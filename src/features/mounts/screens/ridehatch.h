#pragma once

#include "platform/ui/widgets.h"

struct User_ride;

/// Sends a request when the time for hatching an egg is over. It is added to the main screen when the player arrives in town.
class RideHatchReNew : public Component {
public:
    /// Lets the server hatch the eggs whose time has come.
    void UpdateTime();
    /// Called for each new mount. An egg is presented in a window of its own.
    void OnGetNewRide(Ptr<User_ride> ride);

private:
    void OnStart() override { Repeat(0, 2, "UpdateTime"); }
    void ShowEgg();
};

/// A window that presents a new egg. When it closes, the egg flies to the button for mounts in the menu.
class TipRideEgg : public Box {
public:
    /// Opens the window, unless it is open already.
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
