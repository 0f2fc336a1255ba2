#pragma once

#include "platform/ui/widgets.h"

/// Lies over everything and takes the touches while screens move. One more moment passes before it goes, so that no
/// touch slips through between two moves.
class UIViewNoTouch : public Box {
public:
    static void OnShow(Ref<GameObject> parent);
    static void OnHide();

private:
    void Remove() { object->Destroy(); }

    bool isReadyDelete_ = false;
};
