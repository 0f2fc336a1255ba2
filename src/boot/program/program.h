#pragma once

#include "platform/ui/ui.h"

#include <filesystem>

class CommandLine;

/// Creates the user interface and the managers. Must be called before the first scene is opened, and after the game's content was
/// registered.
Ref<Ui> BeginGame(World& world, float width);

struct WindowSettings {
    /// The folder for this device's settings and downloads.
    std::filesystem::path folder;
    /// The file that names the servers (see serversettings.h). If it is empty, those of the build are used.
    std::filesystem::path servers;
    float width = 1280, zoom = 1;
    bool hasMeters = false, hasTools = false, isTuningCover = false, isVerbose = false;

    /// Adds command-line options for these settings, except for the folder and the servers.
    void ReadFrom(CommandLine& line);
};

/// Runs the game in a window until it is closed.
void PlayInWindow(const WindowSettings& settings);
