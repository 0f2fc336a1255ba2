#pragma once

#include "platform/ui/widgets.h"

/// Blocks all touches while screens are animated. It stays a moment longer, so that no touch reaches them between two
/// animations.
class UIViewNoTouch : public Box {
public:
    /// Blocks touches on everything in `parent`.
    static void OnShow(Ref<GameObject> parent);
    /// Allows touches again after a moment.
    static void OnHide();

private:
    void OnFrame() override;

    bool isReadyDelete_ = false;
    double end_ = 0;
};
