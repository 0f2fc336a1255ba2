#pragma once

#include "platform/component.h"

/// A load test that sends many requests to the game server in the names of test players. Nothing in the game sets `isOpen`, because the
/// server could be somebody else's.
class ST : public Component {
public:
    static inline bool isOpen = false;

    /// Called by the login screen before it sends a request. Returns true if the test runs instead. `api` is one of the requests that the
    /// test knows, or empty for logins.
    static bool T(const std::string& api);

private:
    struct Flood;
    static const std::vector<Flood>& Floods();
    Routine Run(Flood flood);
};
