#pragma once

class World;
namespace stage {
struct StageSettings;
}

/// The display quality that the player has chosen on this device. The window and the 3D stage read it; without a display it has no effect.
/// A service of the world.
class Display {
public:
    explicit Display(World&) { }

    int targetFrameRate = 30;
    float resolutionScale = 1; // the 3D world is drawn at this fraction of the screen's resolution
    int multisamples = 4; // samples per pixel, which smooth the edges
    bool shadows = true;
    bool fog = true;
    bool postProcessing = true;
    bool bloom = false;

    /// Returns the settings for the 3D stage, which needs them before each frame: `stage.Settings(world.Get<Display>().ForStage())`
    stage::StageSettings ForStage() const;
};
