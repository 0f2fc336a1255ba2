#pragma once

#include "boot/program/plainness.h"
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
    /// Draws the world more plainly while the device is too slow for what the player's settings ask for.
    bool eases = false;

private:
    stage::Stage* TheStage();
    stage::StageSettings Settings() const;
    void DrawWorld();
    void FollowChoice();

    World& world_;
    Ref<stage::Set> set_; // the world that was drawn last
    std::unique_ptr<stage::Stage> stage_;
    std::shared_ptr<const stage::StageSettings> chosen_;
    Plainness plainness_;
    bool hasTried_ = false;
};
