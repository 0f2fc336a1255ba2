#pragma once

class World;

/// Whether screens may open by themselves in the town, and guides may point at buttons.
class Popups {
public:
    explicit Popups(World&) { }

    bool areOff = false; // disables them in tours, where a new event could cover the tested screen
    bool hasArrived = false; // whether the player is in town, and all steps of the arrival are done
};
