#pragma once

#include "sdk/phone.h"

/// A computer with a desktop: it has a device, a clipboard and settings, but no publisher's SDK.
class Desktop : public Phone {
public:
    std::string Call(std::string_view type, std::string_view method, const json::array& arguments) override;

    /// Notices that would be shown by now or later, by their ids. No desktop shows them.
    std::map<int64_t, json::array> notifications;
};
