#pragma once

#include "platform/ui/widgets.h"

#include <functional>

/// The lights around the turn disc, one for each slot. Either a single light blinks, or all celebrate a prize in two alternating groups;
/// starting one of these effects stops the other.
class DiscLightManage : public Box {
public:
    using Action = std::function<void()>;

    /// Switches the lights of these slots on, and all others off.
    void setLightBuyIndexs(const std::vector<int32_t>& slots);
    /// Switches on only the light nearest to an angle, and returns its slot.
    int32_t setLightBuyAngle(float angle);
    /// Returns the slot nearest to an angle.
    int32_t getCurrIndex(float angle) const;

    /// Lets a light blink and then calls `done`. The light changes `times` + 1 times; if `times` is 0, it blinks until it is stopped.
    void StartFlashOneBuyIndex(int32_t slot, int32_t times, Action done = {});
    void StartFlashOneBuyAngle(float angle, int32_t times, Action done = {})
    {
        StartFlashOneBuyIndex(getCurrIndex(angle), times, std::move(done));
    }
    void StopFlashOne();

    /// Makes the lights blink alternately, every other one at a time. `point` is called at the change with the number `pointAt`, `done`
    /// after `flashNumMax` changes.
    void StartFlashAll(int32_t pointAt, Action point, Action done = {});
    void StopFlashAll();

    static constexpr int32_t Slots = 8;

private:
    void OnStart() override { setLightBuyIndexs({}); }
    void flash();
    void flashBuyIndex();

    std::vector<Ref<Widget>> lights; // by slot; lights with odd and even index are the two groups
    float times = 0.25f; // seconds between two changes of the celebration
    int32_t flashNumMax = 0; // the number of changes in a celebration; 0: until it is stopped
    int32_t flashNumCurr = 0, flashNumToCB = 0;
    bool isFlashListA = true;
    Action pointCB, completeCB;

    Ref<Widget> currOneLight;
    int32_t flashOneNumMax = 0, flashOneNumCurr = 0;
    Action flashOneCB;
};
