#pragma once

#include "ui/framework/views/uiviewcontroller.h"

namespace stage {
class Showcase;
}
struct Base_ride;

/// A mount inside a screen: `<RideModel id="ride"><stage.Showcase id="modelContainer" w="300" h="300"/></RideModel>`.
class RideModel : public UIDataController<Base_ride> {
public:
    /// Each time one stands there.
    std::function<void()> LoadComplete;
    bool isStopAnimation = false;

protected:
    void UpdateUI() override;
    void UpdateUINull() override;

private:
    Ref<stage::Showcase> modelContainer;
};
