#pragma once

#include <boost/json.hpp>

#include <cstdint>
#include <string>
#include <string_view>

namespace json = boost::json;

/// The device as reports to the makers name it. Looked up once.
class DeviceInfo {
public:
    static const DeviceInfo& deviceInfo();

    std::string deviceid, SystemHardward, SystemSoftware, resolution, TelcomOper = "none";
    float screenWidth = 0, screenHeight = 0;
    int32_t CpuCores = 0;
    int64_t CpuFrequence = 0; // in kHz
    int64_t TotalMemory = 0; // in KiB
    std::string CpuModel;

    /// Returns the kind of network that is connected at this moment.
    std::string network() const;

    /// How well the game runs here: 1 is weak, 3 and more is strong. By the list of known processors, "3 snapdragon 888,2
    /// kirin 980,..."; memory and cores tell it for others, and for those that the list gives -1.
    int32_t Level(std::string_view processors) const;

    /// What logins and reports tell of it.
    json::object Facts() const;

private:
    static DeviceInfo LookUp();
};
