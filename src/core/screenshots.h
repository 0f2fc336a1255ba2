#pragma once

#include "platform/component.h"

#include <filesystem>

/// A button that saves what the window shows, without the button itself. `play --meters` has it.
class ScreenShots : public Component {
public:
    void CaptureScreenshot();
    /// Where the picture goes; it replaces the last one.
    std::filesystem::path File() const;
};
