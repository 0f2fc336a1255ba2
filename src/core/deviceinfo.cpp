#include "core/deviceinfo.h"

#include "core/log.h"
#include "platform/device/device.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <algorithm>

namespace {

std::string Lower(std::string text)
{
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    return text;
}

/// -1 when the list doesn't tell.
int32_t KnownLevel(const std::string& model, std::string_view processors)
{
    for (const std::string& entry : values::Split(processors))
        if (!model.empty() && Lower(entry).ends_with(Lower(model)))
            return values::ParseInt(entry.substr(0, entry.find(' ')));
    return -1;
}

}

const DeviceInfo& DeviceInfo::deviceInfo()
{
    static const DeviceInfo info = [] {
        const device::Screen screen = device::MainScreen();
        DeviceInfo made;
        made.deviceid = device::Id();
        made.SystemHardward = device::Hardware();
        made.SystemSoftware = device::System();
        made.resolution = fmt::format("{}x{}", screen.width, screen.height);
        made.screenWidth = float(screen.width);
        made.screenHeight = float(screen.height);
        made.CpuCores = device::CpuCores();
        made.CpuFrequence = device::MaxCpuFreq();
        made.TotalMemory = device::TotalMemory();
        made.CpuModel = device::CpuModel();
        spdlog::info("{} with {}, {}, {} cores", made.SystemHardward, made.SystemSoftware, made.CpuModel, made.CpuCores);
        return made;
    }();
    return info;
}

std::string DeviceInfo::network() const { return device::Network(); }

int32_t DeviceInfo::Level(std::string_view processors) const
{
    if (const int32_t known = KnownLevel(CpuModel, processors); known != -1)
        return known;
    const bool isStrong = TotalMemory / 1024 >= 4000 && double(CpuFrequence) / 1e6 >= 2 && CpuCores >= 4;
    return isStrong ? 3 : 2;
}
