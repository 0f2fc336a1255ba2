#include "core/deviceinfo.h"

#include "core/above/publisher.h"
#include "core/device/zephykutil.h"
#include "core/log.h"
#include "core/theworld.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/values/utf8.h"

namespace {

/// Returns the level of a processor according to a list, or -1.
int32_t KnownLevel(const std::string& model, std::string_view processors)
{
    for (const std::string& entry : values::Split(processors))
        if (!model.empty() && values::Lower(entry).ends_with(values::Lower(model)))
            return values::ParseInt(entry.substr(0, entry.find(' ')));
    return -1;
}

}

const DeviceInfo& DeviceInfo::deviceInfo()
{
    static std::optional<DeviceInfo> info;
    [[maybe_unused]] static const bool registered = OnFreshStart([] { info.reset(); });
    if (!info)
        info = LookUp();
    return *info;
}

/// Asks the operating system and the platform for the data about this device.
DeviceInfo DeviceInfo::LookUp()
{
    DeviceInfo info;
    info.deviceid = above::publisher->DeviceId();
    if (info.deviceid.empty())
        info.deviceid = ZephykUtil::GetDeviceId();
    info.SystemHardward = ZephykUtil::GetSystemHardward();
    info.SystemSoftware = ZephykUtil::GetSystemSoftware();
    info.TelcomOper = ZephykUtil::GetTelcomOper();
    const std::string resolution = ZephykUtil::GetResolution(); // "Full HD|1920*1080"
    info.resolution = values::Entry(resolution, 0, '|');
    const std::string_view size = values::Entry(resolution, 1, '|');
    if (size.find('*') != size.npos) {
        info.screenWidth = values::ParseFloat(values::Entry(size, 0, '*'));
        info.screenHeight = values::ParseFloat(values::Entry(size, 1, '*'));
    }
    info.CpuCores = ZephykUtil::GetCpuCores();
    info.CpuFrequence = ZephykUtil::GetMaxCpuFreq();
    info.TotalMemory = ZephykUtil::GetTotalMemory();
    info.CpuModel = ZephykUtil::GetCpuModel();
    spdlog::info("{} with {}, {}, {} cores", info.SystemHardward, info.SystemSoftware, info.CpuModel, info.CpuCores);
    return info;
}

std::string DeviceInfo::network() const { return ZephykUtil::GetNetwork(); }

json::object DeviceInfo::Facts() const
{
    return { { "deviceid", deviceid }, { "SystemHardward", SystemHardward }, { "SystemSoftware", SystemSoftware },
        { "resolution", resolution }, { "network", network() }, { "TelcomOper", TelcomOper } };
}

int32_t DeviceInfo::Level(std::string_view processors) const
{
    if (const int32_t known = KnownLevel(CpuModel, processors); known != -1)
        return known;
    // at least 4 GB of memory and 2 GHz
    const bool isStrong = TotalMemory / 1024 >= 4000 && double(CpuFrequence) / 1024 / 1024 >= 2 && CpuCores >= 4;
    return isStrong ? 3 : 2;
}
