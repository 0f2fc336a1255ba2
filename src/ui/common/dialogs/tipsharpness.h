#pragma once

#include "platform/ui/widgets.h"

/// A window that offers fine or fast graphics, and recommends the one that suits the device. Nothing changes until the player chooses.
class TipSharpness : public Box {
private:
    void OnStart() override { init(); }
    void init();
    void OnClickSelect(int32_t quality);
    void OnClickClose() { object->Destroy(); }
    void Show(int32_t quality);

    std::vector<Ref<Widget>> imgRecommends, selects; // two of each: for the fast graphics, and for the fine ones
};
