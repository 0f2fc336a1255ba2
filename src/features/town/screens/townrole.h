#pragma once

#include "platform/component.h"

/// The player's main role as it stands in the town.
class TownRole : public Component {
private:
    void OnCreate() override;
    /// Another one may have taken its place, or put on a costume.
    void UpdateUI();
};
