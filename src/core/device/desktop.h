#pragma once

#include "core/device/desktopnotices.h"
#include "core/device/phone.h"

/// A computer with a desktop. It has a device, a clipboard and settings, but no publisher's SDK.
class Desktop : public Phone {
public:
    std::string Call(std::string_view type, std::string_view method, const json::array& arguments) override;

private:
    DesktopNotices notices_;
};
