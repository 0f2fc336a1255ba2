#pragma once

#include "platform/signal.h"

class World;

/// Reports that the player's records have changed: after each reply or push that contained any, when all of them are loaded, and at the
/// beginning of a new day. Everything that shows prices, counts or conditions is then drawn again. Screens override
/// UIViewController::OnRecordsChanged; cells and other components add a handler here.
class PlayerNews {
public:
    explicit PlayerNews(World&) { }

    Signal<> changed;
};
