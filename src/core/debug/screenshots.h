#pragma once

#include "platform/component.h"

#include <filesystem>

class Widget;
namespace layout {
struct Rect;
}

/// Buttons that save what the window shows, without themselves, or the world alone. `play --meters` has them.
class ScreenShots : public Component {
public:
    void CaptureScreenshot();
    void CaptureByCamera();
    /// Saves a part of the sheet at the end of the frame.
    Routine CaptureScreenshot2(layout::Rect part);
    /// Where the picture goes; it replaces the last one.
    std::filesystem::path File() const;

private:
    void Take(Widget& hidden) const;
};
