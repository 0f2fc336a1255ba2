#pragma once

#include "platform/ui/window.h"

#include <memory>

namespace stage { class Stage; }

/// Where a client is seen: the scene that is loaded, and the interface over it.
class Picture {
public:
    Picture(Ui& ui, Screen screen, float zoom = 1);
    ~Picture();

    void Draw();
    void Save(const std::string& file);
    Window window;

private:
    void DrawWorld();

    World& world_;
    std::unique_ptr<stage::Stage> stage_;
};
