#pragma once

#include "platform/ui/widgets.h"

/// A bar that is full at 1: `<UISliderController id="slide" h="14"/>` and `slide->fillAmount(0.5f)`. With `grows="up"`, it is vertical.
class UISliderController : public Bar {
public:
    float fillAmount() const { return value; }
    void fillAmount(float share) { value = share; }
};
