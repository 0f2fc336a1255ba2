#pragma once

#include "ui/framework/views/uiviewcontroller.h"

namespace stage {
class Showcase;
}
struct Base_ride;
class RidingAPetModel;

/// A mount inside a screen: `<RideModel id="ride"><stage.Showcase id="modelContainer" w="300" h="300"/></RideModel>`.
class RideModel : public UIDataController<Base_ride> {
public:
    /// Called each time a mount stands there.
    std::function<void()> LoadComplete;
    bool isStopAnimation = false;
    Ref<RidingAPetModel> ride; // the one that stands there

protected:
    void UpdateUI() override;
    void UpdateUINull() override;

private:
    Ref<stage::Showcase> modelContainer;
    int32_t request_ = 0; // of several mounts, the last one counts
};
