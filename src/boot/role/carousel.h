#pragma once

/// A plate that turns between a few stops. Their angles are 70 degrees for the first, then 35 and 0.
class Carousel {
public:
    explicit Carousel(int stops)
        : stops_(stops)
    {
    }

    /// Turns the plate by hand, at most a little beyond the outer stops.
    void Turn(float degrees);
    /// Called when the player lets go: begins to turn to the next stop in the direction of the last turn.
    void Release();
    void GoTo(int stop);
    /// Moves the plate to a stop without an animation.
    void Put(int stop);
    /// Continues the animation. Returns true when the plate reaches its stop.
    bool Advance(float seconds);

    bool IsResting() const { return target_ < 0; }
    float Angle() const { return angle_; }
    /// Returns the stop that it reached last.
    int Stop() const { return stop_; }
    int Stops() const { return stops_; }

private:
    int stops_, stop_ = 0;
    float angle_ = 70, target_ = -1, turned_ = 0;
};
