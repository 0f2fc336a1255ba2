#pragma once

/// The running program, as the game sees it.
class Application {
public:
    /// The client's loop ends after this frame.
    static void Quit() { isQuitting = true; }
    static inline bool isQuitting = false;
};
