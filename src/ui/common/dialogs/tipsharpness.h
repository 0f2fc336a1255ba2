#pragma once

#include "platform/ui/widgets.h"

/// Offers fine or fast pictures, and begins with what suits the device.
class TipSharpness : public Box {
private:
    void OnStart() override { init(); }
    void init();
    void OnClickSelect(int32_t index);
    void OnClickClose() { object->Destroy(); }
    void updataUI();

    std::vector<Ref<Widget>> imgRecommends, selects; // the fast one first
    int32_t currIndex = 0; // 0 to 3, the finest first
};
