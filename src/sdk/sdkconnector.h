#pragma once

#include <string>

/// The way to the publisher's services on the phone.
class SDKConnector {
public:
    /// The publisher's name for the app's channel.
    static inline std::string ACID = "1";
};
