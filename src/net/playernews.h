#pragma once

#include "platform/signal.h"

class World;

/// Tells that the player's records have changed: once for each reply or push that brought any, when all of it is loaded, and when a
/// new day has begun. Whatever shows prices, counts or conditions redraws them then. Screens override
/// UIViewController::OnRecordsChanged; cells and other parts listen here.
class PlayerNews {
public:
    explicit PlayerNews(World&) { }

    Signal<> changed;
};
