#pragma once

/// The scene with the logo, the start screen and the login, in which the program begins.
class StartScene {
public:
    /// Returns whether this scene is open.
    static bool IsOpen();
    static void Open();

    // Called after a logout: within the start scene, and in the game.
    static void LogInAgain();
    static void ReturnFromGame();
};
