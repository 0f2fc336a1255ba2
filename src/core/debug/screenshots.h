#pragma once

#include "platform/component.h"

#include <filesystem>

class Widget;

/// Buttons that save what the window shows, without themselves, or the world alone. `play --meters` has them.
class ScreenShots : public Component {
public:
    void CaptureScreenshot();
    void CaptureByCamera();
    /// Where the picture goes; it replaces the last one.
    std::filesystem::path File() const;

private:
    void Take(Widget& hidden) const;
};
