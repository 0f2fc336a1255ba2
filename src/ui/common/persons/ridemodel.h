#pragma once

#include "ui/framework/views/uiviewcontroller.h"

namespace stage {
class Showcase;
}
struct Base_ride;
class RidingAPetModel;

/// Shows a mount in a screen: `<RideModel id="ride"><stage.Showcase id="modelContainer" w="300" h="300"/></RideModel>`.
class RideModel : public UIDataController<Base_ride> {
public:
    /// Called each time a mount has been loaded.
    std::function<void()> LoadComplete;
    bool isStopAnimation = false;
    Ref<RidingAPetModel> ride; // the visible mount

protected:
    void UpdateUI() override;
    void UpdateUINull() override;

private:
    Ref<stage::Showcase> modelContainer;
    int32_t request_ = 0; // the number of the latest request for a mount; earlier ones are ignored
};
