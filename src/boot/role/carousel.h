#pragma once

/// A plate that turns between a few stops, in degrees: the first at 70, then 35 and 0.
class Carousel {
public:
    explicit Carousel(int stops)
        : stops_(stops)
    {
    }

    /// Turns the stage by hand: a little way beyond the outer stops at most.
    void Turn(float degrees);
    /// Where it goes by itself from here, as it was turned last.
    void Release();
    void GoTo(int stop);
    /// Goes to a stop without an animation.
    void Put(int stop);
    /// Moves on, and returns true when it arrives.
    bool Advance(float seconds);

    bool IsResting() const { return target_ < 0; }
    float Angle() const { return angle_; }
    /// The stop it came to last.
    int Stop() const { return stop_; }
    int Stops() const { return stops_; }

private:
    int stops_, stop_ = 0;
    float angle_ = 70, target_ = -1, turned_ = 0;
};
