#pragma once

#include "platform/ui/widgets.h"

struct Base_pet;

/// A bar with a hero's remaining life and the icon of the career. Its colour changes when little life is left.
class SlideHPTip : public Row {
public:
    /// `current` is the remaining life from 0 to 1. If `row` is null, the icon doesn't change.
    void SetBlood(float current, const Ptr<Base_pet>& row);

private:
    Ref<Bar> bloodSlider;
    Ref<Image> CareerImage;
};
