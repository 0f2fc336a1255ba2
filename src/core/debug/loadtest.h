#pragma once

#include "platform/component.h"

/// Floods the game server with requests under a range of test players. Nothing in the game turns it on, as a friend's server could be
/// flooded, too.
class ST : public Component {
public:
    static inline bool isOpen = false;

    /// The login screen asks it first: true means that the test has taken over. `api` is one of the requests it knows,
    /// and an empty text stands for logins.
    static bool T(const std::string& api);

private:
    struct Flood;
    static const std::vector<Flood>& Floods();
    Routine Run(Flood flood);
};
