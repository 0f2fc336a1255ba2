#pragma once

/// Reduces the display quality on slow devices. The level says by how much, from 0 to 4. Without it, slow frames would slow down the whole
/// game.
class Plainness {
public:
    explicit Plainness(int level = 0)
        : level_(level)
    {
    }

    int Level() const { return level_; }
    /// Must be called when another scene begins. If the last one needed the plainest level, the new one begins one level better.
    void EnterScene();
    /// Must be called with the time that each frame took to draw. After several slow frames, the level rises. After many quick ones it
    /// falls for a trial; each time the trial fails, the next one comes later.
    void Drawn(double seconds);

private:
    int level_;
    int slowFrames_ = 0, quickFrames_ = 0; // number of consecutive slow and quick frames
    int quickEnoughFrames_ = 0; // the same for frames that are quick enough without the plainest level
    int patience_ = 600; // number of quick frames before the next trial
    bool isTrying_ = false;
};
