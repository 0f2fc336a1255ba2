#pragma once

#include <boost/json.hpp>

#include <cstdint>
#include <string>
#include <string_view>

namespace json = boost::json;

/// Data about this device for logins and reports. It is read once, at the first call of deviceInfo.
class DeviceInfo {
public:
    static const DeviceInfo& deviceInfo();

    std::string deviceid, SystemHardward, SystemSoftware, resolution, TelcomOper = "none";
    float screenWidth = 0, screenHeight = 0;
    int32_t CpuCores = 0;
    int64_t CpuFrequence = 0; // in kHz
    int64_t TotalMemory = 0; // in KiB
    std::string CpuModel;

    /// Returns the kind of network to which the device is connected now.
    std::string network() const;

    /// Returns how well the game runs on the device: 1 is weak, 3 and more is strong. `processors` lists the levels of known processors,
    /// such as "3 snapdragon 888,2 kirin 980,...". If the device's processor isn't listed, or has the level -1, the result depends on its
    /// memory, clock rate and number of cores.
    int32_t Level(std::string_view processors) const;

    /// Returns the data that logins and reports contain.
    json::object Facts() const;

private:
    static DeviceInfo LookUp();
};
