#pragma once

#include "platform/component.h"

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
    /// Another one may have taken its place, or put on a costume.
    void UpdateUI();
};
