#pragma once

#include "platform/component.h"

#include <functional>

/// Turns a pointer to one of several slots: it gathers speed, runs some rounds, brakes in time, and creeps onto the slot's exact angle.
/// It reports each step; whoever called it moves the pointer. Angles are in degrees.
class TurnTable : public Component {
public:
    using UpdateCB = std::function<void(float angle)>;

    /// Starts from the slot nearest to `currAngle`. `rounds` 0 keeps `runMax`. A slot that doesn't exist ends the turn at once.
    void setData(float currAngle, int32_t slots, int32_t rounds, int32_t stopIndex, UpdateCB update, std::function<void()> done);
    /// Makes one step. Frames call it 30 times a second, whatever the frame rate.
    void Step();
    bool IsTurning() const { return bool(Complete); }
    /// Returns the angle between the last two steps, so that a pointer moves smoothly at any frame rate.
    float ShownAngle() const;

    float speedSub = 0.1f; // change of speed with each step
    float speedEnd = 0.2f; // the speed of the last part
    float speedMax = 15;
    float runMax = 5; // rounds at full speed
    uint32_t Rate = 1; // steps at a time, 1 to 5

private:
    enum class Status : uint8_t { Faster, Full, Braking, Stopped };

    void OnFrame() override;
    bool IsOnSlot() const;
    void Stop();

    UpdateCB updateCB;
    std::function<void()> Complete;
    Status status = Status::Faster;
    float speedCurr = 0, angleCurr = 0, runCurr = 0, angleBefore_ = 0;
    float addAngle = 0; // how far it went while it gathered speed, which is how far it goes while it brakes
    int32_t stopAngle = 0;
    float owed_ = 0; // steps
};
