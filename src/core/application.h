#pragma once

#include "platform/signal.h"
#include "platform/ui/layout.h"

#include <filesystem>

class World;

/// The running program, as the game sees it.
class Application {
public:
    explicit Application(World&) { }

    /// The client's loop ends after this frame.
    static void Quit() { isQuitting = true; }
    static inline bool isQuitting = false;

    /// Each world has its own: `world.Get<Application>()`. The window emits these signals.
    Signal<bool> paused; // true: the player can't see the game any more; false: they can again
    Signal<bool> focused; // whether keys reach the game
    bool hasFocus = true;
    void Focus(bool isOurs) { focused(hasFocus = isOurs); }
    /// Saves what the window shows as a PNG file. Null without a window.
    std::function<void(const std::filesystem::path& file)> takePicture;
    /// Saves a part of the sheet as a PNG file. Null without a window.
    std::function<void(const std::filesystem::path& file, const layout::Rect& part)> takePart;
};
