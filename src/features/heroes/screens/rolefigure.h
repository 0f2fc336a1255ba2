#pragma once

#include "platform/stage/showcase.h"

/// A main role as it stands there.
class RoleFigure : public stage::Showcase {
public:
    void ShowRole(int32_t role);
};
