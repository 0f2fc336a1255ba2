#pragma once

#include "platform/component.h"

/// The hall of challenges, a screen that lists modes of the game. This header is for the screens of these modes.
class ChallengeHub {
public:
    static constexpr const char* viewName = "NetBattleEntrance";

    /// Must be called by a mode's screen when it starts: the back button then leads to the hall, and the title is the mode's name.
    static void Enter(Component& screen);
    /// Sets only the title. A screen that isn't one of the modes keeps its title.
    static void SetBackName(Component& screen);
};
