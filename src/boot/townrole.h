#pragma once

#include "platform/component.h"

/// How the main roles look, until their costumes decide it.
struct RoleLooks {
    struct Role {
        int32_t id = 0;
        std::string look;
    };
    std::vector<Ptr<Role>> roles;
};

/// The player's main role as it stands in the town.
class TownRole : public Component {
private:
    void OnCreate() override;
};
