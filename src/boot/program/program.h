#pragma once

#include "platform/ui/ui.h"

#include <filesystem>

class CommandLine;

/// Makes the interface and the managers, before the first scene opens. The world's content must be known already.
Ref<Ui> BeginGame(World& world, float width);

struct WindowSettings {
    /// Where this device keeps its settings and downloads.
    std::filesystem::path folder;
    /// The file that names the servers (see serversettings.h); without one, those of the build.
    std::filesystem::path servers;
    float width = 1280, zoom = 1;
    bool hasMeters = false, hasTools = false, isTuningCover = false, isVerbose = false;

    /// Adds the options that set this, except for the folder and the servers.
    void ReadFrom(CommandLine& line);
};

/// Plays the game in a window until it is closed.
void PlayInWindow(const WindowSettings& settings);
