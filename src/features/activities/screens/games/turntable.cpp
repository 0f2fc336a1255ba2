/*
 * Calculates the movement of a pointer in fixed steps, independent of the frame rate. `setData()`
 * sets the start and the target, `OnFrame()` turns elapsed time into steps, and `Step()` goes from
 * speeding up through full speed to braking, until `Stop()` reports the exact angle. A filled
 * `Complete` marks a turn in progress; without it, frames do nothing.
 */
#include "features/activities/screens/games/turntable.h"

#include "platform/world.h"

#include <cmath>

DESCRIBE(TurnTable, speedSub, speedEnd, speedMax, runMax, Rate)

namespace {

constexpr float stepsPerSecond = 30;

/// Returns an angle without full turns and fractions.
int32_t Whole(float angle) { return static_cast<int32_t>(angle) % 360; }

}

void TurnTable::setData(float currAngle, int32_t slots, int32_t rounds, int32_t stopIndex, UpdateCB update, std::function<void()> done)
{
    // This also keeps zero slots out of the division below. A turn in progress is dropped without
    // calling its own `done`.
    if (slots < 1 || stopIndex < 0 || stopIndex >= slots) {
        Complete = {};
        return done();
    }
    const int32_t apart = 360 / slots;
    int32_t nearest = 0;
    // With 8 slots, which are 45 degrees apart, an angle of 100 gives slot 2 at 90.
    for (int32_t slot = 1; slot < slots; ++slot)
        if (std::abs(slot * apart - static_cast<int32_t>(currAngle)) < std::abs(nearest * apart - static_cast<int32_t>(currAngle)))
            nearest = slot;
    if (rounds >= 1)
        runMax = static_cast<float>(rounds);
    angleCurr = angleBefore_ = static_cast<float>(nearest * apart);
    stopAngle = stopIndex * apart;
    speedCurr = runCurr = addAngle = owed_ = 0;
    status = Status::Faster;
    updateCB = std::move(update);
    Complete = std::move(done);
}

/// Makes the steps that are due since the last frame.
void TurnTable::OnFrame()
{
    if (!Complete)
        return;
    // At 60 frames a second each frame adds half a step, so every second frame makes one.
    owed_ = std::min(owed_ + world.clock.Delta() * stepsPerSecond, 6.f); // after a long frame, at most six steps are made up for
    for (; owed_ >= 1; --owed_)
        for (uint32_t i = std::clamp(Rate, 1u, 5u); i > 0 && Complete; --i)
            Step();
}

float TurnTable::ShownAngle() const { return angleBefore_ + (angleCurr - angleBefore_) * std::min(owed_, 1.f); }

bool TurnTable::IsOnSlot() const
{
    // Fractions are cut off, so with a `speedEnd` of 0.2 a slot at 90 matches from 90 to just
    // under 91. Steps of 0.2 can't jump over that degree.
    const auto at = static_cast<float>(Whole(angleCurr)), slot = static_cast<float>(stopAngle);
    return slot - speedEnd < at && at < slot + speedEnd;
}

void TurnTable::Step()
{
    if (status == Status::Faster) {
        speedCurr += speedSub;
        if (speedCurr > speedMax) {
            speedCurr = speedMax;
            status = Status::Full;
        }
        addAngle += speedCurr;
    } else if (status == Status::Braking) {
        speedCurr -= speedSub;
        if (speedCurr <= speedEnd) {
            if (IsOnSlot())
                return Stop();
            // Until the slot is reached, the pointer creeps on at this speed.
            speedCurr = speedEnd;
        }
    }
    angleBefore_ = angleCurr;
    angleCurr += speedCurr;
    if (status == Status::Full) {
        // At full speed a step can't jump over this range, so no round is missed.
        if (std::fmod(angleCurr, 360.f) <= speedMax)
            ++runCurr;
        // braking takes about the same angle as speeding up, which is `addAngle`
        const auto end = static_cast<float>(Whole(addAngle + angleCurr)), slot = static_cast<float>(stopAngle);
        // If `addAngle` is 1132, braking for a slot at 90 starts near 38, because 38 + 1132 is
        // three turns and 90.
        if (runCurr >= runMax && slot - speedMax <= end && end <= slot + speedMax)
            status = Status::Braking;
    }
    if (updateCB)
        updateCB(angleCurr);
}

void TurnTable::Stop()
{
    status = Status::Stopped;
    speedCurr = 0;
    if (updateCB)
        updateCB(static_cast<float>(stopAngle));
    // `Complete` is emptied before the call, so that `done` can start another turn.
    if (const auto done = std::exchange(Complete, {}))
        done();
}
