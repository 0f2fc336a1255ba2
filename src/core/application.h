#pragma once

#include "platform/signal.h"
#include "platform/ui/layout.h"

#include <filesystem>

class World;

/// The state of the running program, as far as the game needs it. Each world has one: `world.Get<Application>()`. The window sends the
/// signals.
class Application {
public:
    explicit Application(World&) { }

    /// Ends the client's main loop after this frame.
    static void Quit() { isQuitting = true; }
    static inline bool isQuitting = false;

    Signal<bool> paused; // true when the game is no longer visible, false when it is again
    Signal<bool> focused; // whether the game receives keys
    Signal<> closing; // the player has closed the game; requests are still sent
    bool hasFocus = true;
    void Focus(bool isOurs) { focused(hasFocus = isOurs); }
    /// Saves the window's content as a PNG file. Null without a window.
    std::function<void(const std::filesystem::path& file)> takePicture;
    /// Saves a part of the user interface as a PNG file. Null without a window.
    std::function<void(const std::filesystem::path& file, const layout::Rect& part)> takePart;
};
