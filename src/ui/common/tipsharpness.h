#pragma once

#include "platform/ui/widgets.h"

/// Offers fine or fast pictures, and begins with what suits the device.
class TipSharpness : public Box {
public:
    /// 2 or less for weak devices, more for strong ones. `known` lists processors: "3 snapdragon 888,-1 exynos 990"; -1
    /// leaves it to the other figures. Memory is in KiB, the frequency in kHz.
    static int32_t TierOf(const std::string& known, std::string_view model, int64_t memory, int64_t frequency, int32_t cores);

private:
    void OnStart() override { init(); }
    void init();
    void OnClickSelect(int32_t index);
    void OnClickClose() { object->Destroy(); }
    void updataUI();

    std::vector<Ref<Widget>> imgRecommends, selects; // the fast one first
    int32_t currIndex = 0; // 0 to 3, the finest first
};
