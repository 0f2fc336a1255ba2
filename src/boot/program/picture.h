#pragma once

#include "boot/program/plainness.h"
#include "platform/ui/window.h"

#include <memory>

namespace stage {
class Set;
class Stage;
struct StageSettings;
}

/// Draws the client's picture: the 3D scene, and the user interface over it.
class Picture {
public:
    Picture(Ui& ui, Screen screen, float zoom = 1);
    ~Picture();

    /// Draws the 3D world and the user interface. Measures the time, to reduce the quality on a slow device.
    void Draw();
    void Save(const std::string& file);
    Window window;
    /// Whether the 3D world is drawn in lower quality if the device is too slow for the player's settings.
    bool eases = false;

private:
    stage::Stage* TheStage();
    stage::StageSettings Settings() const;
    float PlainestScale() const;
    void DrawWorld();
    void DrawBehindPage();
    void FollowChoice();

    World& world_;
    Ref<stage::Set> set_; // the scene that is drawn, or null behind a page that covers it
    Ref<stage::Set> entered_; // the scene that was drawn last
    std::unique_ptr<stage::Stage> stage_;
    std::shared_ptr<const stage::StageSettings> chosen_;
    Plainness plainness_;
    bool hasTried_ = false;
    bool hasWorld_ = false; // whether the last frame shows the world
    double coveredAt_ = -1; // when the world disappeared, in seconds of real time
};
