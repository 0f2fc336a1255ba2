#pragma once

class World;

/// Screens that open by themselves when the player arrives in the town, and guides that point at buttons. Tours switch them off,
/// so that a new event doesn't cover what they are about.
class Popups {
public:
    explicit Popups(World&) { }

    bool areOff = false;
};

/// Returns whether a window or a notice takes the touches that the town would get. Then the player's figure stands still, and nobody
/// begins to talk.
bool IsTownCovered(World& world);

/// Returns whether the player sees the town, with nothing over the main screen or about to come there. What opens by itself waits for this.
bool IsTownOnTop(World& world);
