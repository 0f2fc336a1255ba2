#pragma once

/// The scene in which a run begins, with the logo, the cover and the login.
class StartScene {
public:
    /// Returns whether this is the loaded scene.
    static bool IsOpen();
    static void Open();

    // After a log-out: from within the start scene, or back to it from the game.
    static void LogInAgain();
    static void ReturnFromGame();
};
