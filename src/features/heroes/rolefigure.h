#pragma once

#include "platform/ui/widgets.h"

/// A main role as it stands there.
class RoleFigure : public Image {
public:
    void Show(int32_t role);
};
