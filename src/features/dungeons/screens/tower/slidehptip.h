#pragma once

#include "platform/ui/widgets.h"

struct Base_pet;

/// A bar of what is left of a hero's life, with the icon of the hero's career. Its colour warns when little is left.
class SlideHPTip : public Row {
public:
    /// `current` is a share from 0 to 1. Without a row, the career stays as it is.
    void SetBlood(float current, const Ptr<Base_pet>& row);

private:
    Ref<Bar> bloodSlider;
    Ref<Image> CareerImage;
};
