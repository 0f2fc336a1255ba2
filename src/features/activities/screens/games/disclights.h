#pragma once

#include "platform/ui/widgets.h"

#include <functional>

/// The lights round the turn disc, one for each slot. One that blinks ends whatever ran before, and so does the celebration, in which two
/// groups take turns.
class DiscLightManage : public Box {
public:
    using Action = std::function<void()>;

    /// Lights these slots and no others.
    void setLightBuyIndexs(const std::vector<int32_t>& slots);
    /// Lights only the slot nearest to an angle, and returns it.
    int32_t setLightBuyAngle(float angle);
    int32_t getCurrIndex(float angle) const;

    /// Lets a light blink `times` + 1 times, then calls back. With 0 it blinks until it is stopped.
    void StartFlashOneBuyIndex(int32_t slot, int32_t times, Action done = {});
    void StartFlashOneBuyAngle(float angle, int32_t times, Action done = {})
    {
        StartFlashOneBuyIndex(getCurrIndex(angle), times, std::move(done));
    }
    void StopFlashOne();

    /// `point` is called at change number `pointAt`, `done` after `flashNumMax` changes.
    void StartFlashAll(int32_t pointAt, Action point, Action done = {});
    void StopFlashAll();

    static constexpr int32_t Slots = 8;

private:
    void OnStart() override { setLightBuyIndexs({}); }
    void flash();
    void flashBuyIndex();

    std::vector<Ref<Widget>> lights; // by slot; every second one belongs to the second group
    float times = 0.25f; // seconds between two changes of the celebration
    int32_t flashNumMax = 0; // 0: it goes on until it is stopped
    int32_t flashNumCurr = 0, flashNumToCB = 0;
    bool isFlashListA = true;
    Action pointCB, completeCB;

    Ref<Widget> currOneLight;
    int32_t flashOneNumMax = 0, flashOneNumCurr = 0;
    Action flashOneCB;
};
