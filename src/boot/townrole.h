#pragma once

#include "platform/component.h"

/// How the main roles look, until their costumes decide it.
struct RoleLooks {
    struct Role {
        int32_t id = 0;
        std::string look;
    };
    std::vector<Ptr<Role>> roles;

    static std::string Of(int32_t id);
};

/// The town makes way for screens that fill the view, and comes back after them.
class TownBackground : public Component {
private:
    void OnCreate() override;
    void Show(bool isShown);
};

/// The player's main role as it stands in the town.
class TownRole : public Component {
private:
    void OnCreate() override;
    /// Another one may have taken its place.
    void UpdateUI();
};
