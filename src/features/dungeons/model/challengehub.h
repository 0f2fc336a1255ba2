#pragma once

#include "platform/component.h"

/// The hall of challenges, as the screens of its modes know it.
class ChallengeHub {
public:
    static constexpr const char* viewName = "NetBattleEntrance";

    /// Each mode's screen calls this when it starts: "back" leads to the hall, and the title is the mode's name there.
    static void Enter(Component& screen);
    /// Sets only the title. A screen that is no mode of the hall keeps its own.
    static void SetBackName(Component& screen);
};
