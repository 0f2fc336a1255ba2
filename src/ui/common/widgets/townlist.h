#pragma once

#include "platform/ui/list.h"

/// A list on the main screen, with the town behind it. Its scroll bar shows only while the player scrolls.
class TownList : public List {
protected:
    void PaintOver(theme::Painter& painter) override;

private:
    float offset_ = 0, longest_ = 0; // as they were last drawn
    double movedAt_ = -1e9; // the time when the list has last moved
};
