#pragma once

#include <string>

/// Facts about the application and the device.
class ZephykUtil {
public:
    static std::string GetVersionCode() { return "1.0.0"; }
    static std::string GetLocaleCoinMark() { return "USD"; }
};
