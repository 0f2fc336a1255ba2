#pragma once

#include <cstdint>
#include <string>

/// The device as reports to the makers name it. Looked up once.
class DeviceInfo {
public:
    static const DeviceInfo& deviceInfo();

    std::string deviceid, SystemHardward, SystemSoftware, resolution, TelcomOper = "none";
    float screenWidth = 0, screenHeight = 0;
    int32_t CpuCores = 0;
    int64_t CpuFrequence = 0; // in kHz
    int64_t TotalMemory = 0;  // in KiB
    std::string CpuModel;

    /// Now, not at the start.
    std::string network() const;
};
