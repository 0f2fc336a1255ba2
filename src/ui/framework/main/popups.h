#pragma once

class World;

/// Screens that open by themselves in the town, and guides that point at buttons.
class Popups {
public:
    explicit Popups(World&) { }

    bool areOff = false; // for tours, so that a new event doesn't cover what they are about
    bool hasArrived = false; // the player has the town before them, and what begins with that has begun
};

/// Returns whether a window or a notice takes the touches that the town would get. Then the player's figure stands still, and nobody
/// begins to talk.
bool IsTownCovered(World& world);

/// Returns whether the player sees the town, with nothing over the main screen or about to come there. What opens by itself waits for this.
bool IsTownOnTop(World& world);
