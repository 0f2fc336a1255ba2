#pragma once

#include "platform/component.h"

#include <functional>

/// Turns a pointer to one of several slots: it accelerates, turns some full rounds, brakes, and stops at the slot's exact angle. This class
/// only calculates; the callback receives the angle after each step and moves the pointer. Angles are in degrees.
class TurnTable : public Component {
public:
    using UpdateCB = std::function<void(float angle)>;

    /// Turns the pointer from the slot nearest to `currAngle` to the slot `stopIndex`, after at least `rounds` full turns (0:
    /// `runMax`), then calls `done`. If there is no such slot, `done` is called at once.
    void setData(float currAngle, int32_t slots, int32_t rounds, int32_t stopIndex, UpdateCB update, std::function<void()> done);
    /// Makes one step. It is called 30 times a second, whatever the frame rate.
    void Step();
    bool IsTurning() const { return bool(Complete); }
    /// Returns an angle between those of the last two steps, so that the pointer moves smoothly at any frame rate.
    float ShownAngle() const;

    float speedSub = 0.1f; // change of the speed in each step
    float speedEnd = 0.2f; // the speed shortly before the pointer stops
    float speedMax = 15;
    float runMax = 5; // rounds at full speed
    uint32_t Rate = 1; // number of steps made at once, 1 to 5

private:
    enum class Status : uint8_t { Faster, Full, Braking, Stopped };

    void OnFrame() override;
    bool IsOnSlot() const;
    void Stop();

    UpdateCB updateCB;
    std::function<void()> Complete;
    Status status = Status::Faster;
    float speedCurr = 0, angleCurr = 0, runCurr = 0, angleBefore_ = 0;
    float addAngle = 0; // the angle covered while accelerating, which is about the same as while braking
    int32_t stopAngle = 0;
    float owed_ = 0; // steps that are due, with fractions
};
