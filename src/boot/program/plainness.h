#pragma once

/// How much more plainly than the player chose a slow device draws the world: 0 to 3. A slow picture would slow down the
/// whole game.
class Plainness {
public:
    explicit Plainness(int level = 0)
        : level_(level)
    {
    }

    int Level() const { return level_; }
    /// Tells how long a frame took to draw. After some slow ones the picture becomes plainer. After many quick ones it tries
    /// to come back, and waits twice as long each time that this fails.
    void Drawn(double seconds);

private:
    int level_;
    int slowFrames_ = 0, quickFrames_ = 0; // in a row
    int patience_ = 600; // quick frames before the next trial
    bool isTrying_ = false;
};
