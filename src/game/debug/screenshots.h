#pragma once

#include "platform/component.h"

#include <filesystem>

class Widget;
namespace layout {
struct Rect;
}

/// Buttons that save a screenshot of the window without these buttons, or of the 3D world only. `play --meters` shows them.
class ScreenShots : public Component {
public:
    void CaptureScreenshot();
    void CaptureByCamera();
    /// Saves a part of the user interface at the end of the frame.
    Routine CaptureScreenshot2(layout::Rect part);
    /// Returns the path of the picture. Each new picture replaces the last one.
    std::filesystem::path File() const;

private:
    void Take(Widget& hidden) const;
};
