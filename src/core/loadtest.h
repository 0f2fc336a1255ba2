#pragma once

#include "platform/component.h"

/// Floods the game server with logins under a range of test players. Off in every build for players.
class ST : public Component {
public:
    static inline bool isOpen = false;

    /// The login screen asks it first: true means that the test has taken over.
    static bool T(const std::string& api);

private:
    void OnStart() override;
    Routine TestLogin();
};
