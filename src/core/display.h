#pragma once

class World;
namespace stage {
struct StageSettings;
}

/// How well the picture is drawn: what the player's settings chose for this device. The window and the stage
/// follow it; without a display these are plain values. A service of the world.
class Display {
public:
    explicit Display(World&) { }

    int targetFrameRate = 30;
    float resolutionScale = 1; // share of the screen's points at which the 3D world is drawn
    int multisamples = 4; // for smooth edges
    bool shadows = true;
    bool fog = true;
    bool postProcessing = true;
    bool bloom = false;
    bool hdr = false;

    /// For the stage that draws the world: `stage.Settings(world.Get<Display>().ForStage())` before each frame.
    stage::StageSettings ForStage() const;
};
