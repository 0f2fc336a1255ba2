#include "core/deviceinfo.h"

#include "core/log.h"
#include "platform/device/device.h"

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
