#pragma once

#include "platform/ui/window.h"

#include <memory>

namespace stage {
class Set;
class Stage;
struct StageSettings;
}

/// Where a client is seen: the scene that is loaded, and the interface over it.
class Picture {
public:
    Picture(Ui& ui, Screen screen, float zoom = 1);
    ~Picture();

    void Draw();
    void Save(const std::string& file);
    Window window;
    /// Draws the world more plainly, step by step, while the device is too slow for what the settings ask for:
    /// a slow picture slows down the whole game.
    bool eases = false;

private:
    stage::Stage* TheStage();
    stage::StageSettings Settings() const;
    void DrawWorld();
    void Ease(double seconds);

    World& world_;
    Ref<stage::Set> set_; // the world that was drawn last
    std::unique_ptr<stage::Stage> stage_;
    int plainness_ = 0, slowFrames_ = 0;
    bool hasTried_ = false;
};
