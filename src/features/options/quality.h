#pragma once

#include <cstdint>
#include <string_view>

class DeviceInfo;

/// How well a device may draw: 0 is the best, 3 the lowest.
struct Quality {
    int32_t screen = 2;
    bool isHDR = false;
    bool operator==(const Quality&) const = default;
};

/// By the list of processors, "3 snapdragon 888,2 helio g90,...", whose numbers say how strong each is; by memory
/// and cores when the device's isn't among them.
Quality QualityFor(const DeviceInfo& device, std::string_view processors);
