#pragma once

#include "platform/ui/widgets.h"

enum class TypeLayout : int32_t { Horizontal, Vertical };

/// Lines up what it shows around its middle, each as far from the last one as the others, however large they are. In a
/// vertical one the first is the lowest. A Row or Column leaves the same gaps instead.
class LayoutMiddle : public Box {
public:
    float interval = 5; // from the middle of one to that of the next
    float offset = 0; // to the right of the line, or above it
    TypeLayout typeLayout = TypeLayout::Horizontal;

protected:
    void Placed() override;
};
