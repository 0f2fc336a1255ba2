#include "features/options/quality.h"

#include "core/deviceinfo.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <algorithm>

namespace {

std::string Lower(std::string text)
{
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    return text;
}

/// -1 when the list doesn't know the processor.
int32_t LevelOf(const std::string& model, std::string_view processors)
{
    if (model.empty())
        return -1;
    for (const std::string& entry : values::Split(processors)) {
        if (Lower(entry).ends_with(Lower(model)))
            return values::ParseInt(entry.substr(0, entry.find(' ')));
    }
    return -1;
}

}

Quality QualityFor(const DeviceInfo& device, std::string_view processors)
{
    const int32_t level = LevelOf(device.CpuModel, processors);
    if (level >= 0)
        return level == 3 ? Quality { 1, true } : Quality { level == 2 ? 2 : 3, false };
    const bool isStrong = device.TotalMemory / 1024 >= 4000 && double(device.CpuFrequence) / 1024 / 1024 >= 2 && device.CpuCores >= 4;
    return isStrong ? Quality { 1, true } : Quality { 2, false };
}
