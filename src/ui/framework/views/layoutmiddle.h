#pragma once

#include "platform/ui/widgets.h"

enum class TypeLayout : int32_t { Horizontal, Vertical };

/// Arranges its visible children around its centre at equal distances from centre to centre, whatever their sizes. In a vertical
/// one the first child is the lowest. A Row or Column has equal gaps instead.
class LayoutMiddle : public Box {
public:
    float interval = 5; // distance between the centres of two children
    float offset = 0; // offset of the line to the right or upwards
    TypeLayout typeLayout = TypeLayout::Horizontal;

protected:
    void Placed() override;
};
