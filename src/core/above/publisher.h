#pragma once

#include "core/above/provided.h"

#include <string>

namespace above {

/// The publisher's services. VessikarSDK, in `sdk`, provides them.
class Publisher {
public:
    virtual ~Publisher() = default;

    /// Returns the number by which the servers know the publisher; "1" stands for none.
    virtual std::string Number() { return "1"; }
    /// Returns the publisher's id for this device, or an empty text.
    virtual std::string DeviceId() { return ""; }
    /// Requests the prices of the app store, which are written into the records of purchases.
    virtual void AskPrices() { }
    /// Reports an error to the developers of the game.
    virtual void Report(const std::string& /*error*/) { }
};

inline constinit Provided<Publisher> publisher;

}
