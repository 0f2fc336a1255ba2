#include "features/activities/screens/games/disclights.h"

#include <cmath>

DESCRIBE(DiscLightManage, lights, times, flashNumMax, flash, flashBuyIndex)

void DiscLightManage::setLightBuyIndexs(const std::vector<int32_t>& slots)
{
    for (int32_t i = 0; i < std::ssize(lights); ++i)
        lights[i]->Shown(std::ranges::find(slots, i) != slots.end());
}

int32_t DiscLightManage::setLightBuyAngle(float angle)
{
    const int32_t slot = getCurrIndex(angle);
    setLightBuyIndexs({ slot });
    return slot;
}

// The last half slot before a full turn belongs to the first slot.
int32_t DiscLightManage::getCurrIndex(float angle) const
{
    constexpr int32_t apart = 360 / Slots;
    int32_t whole = static_cast<int32_t>(angle) % 360;
    if (static_cast<float>(whole) >= 360 - static_cast<float>(apart) / 2)
        whole = 0;
    int32_t nearest = 0;
    for (int32_t slot = 1; slot < Slots; ++slot)
        if (std::abs(slot * apart - whole) < std::abs(nearest * apart - whole))
            nearest = slot;
    return nearest;
}

// ---- One blinking light ----

void DiscLightManage::StartFlashOneBuyIndex(int32_t slot, int32_t blinks, Action done)
{
    StopFlashOne();
    if (lights.empty())
        return;
    flashOneCB = std::move(done);
    flashOneNumMax = blinks;
    flashOneNumCurr = 0;
    currOneLight = lights[std::clamp<size_t>(std::max(slot, 0), 0, lights.size() - 1)];
    Repeat(0.5, 0.5, "flashBuyIndex");
    flashBuyIndex();
}

/// Switches the blinking light of the one slot on or off, or ends the blinking.
void DiscLightManage::flashBuyIndex()
{
    if (flashOneNumMax >= 1 && flashOneNumCurr > flashOneNumMax) {
        CancelLater();
        setLightBuyIndexs({});
        currOneLight = nullptr;
        if (const Action done = std::exchange(flashOneCB, {}))
            done();
        return;
    }
    if (currOneLight)
        currOneLight->Shown(!currOneLight->Shown());
    ++flashOneNumCurr;
}

void DiscLightManage::StopFlashOne()
{
    CancelLater();
    flashOneCB = {};
    if (currOneLight)
        currOneLight->Shown(false);
    currOneLight = nullptr;
}

// ---- The celebration with all lights ----

void DiscLightManage::StartFlashAll(int32_t pointAt, Action point, Action done)
{
    CancelLater();
    flashNumToCB = pointAt;
    pointCB = std::move(point);
    completeCB = std::move(done);
    flashNumCurr = 0;
    Repeat(times, times, "flash");
    flash();
}

/// Switches to the other half of the lights, or ends the celebration after the last change.
void DiscLightManage::flash()
{
    if (flashNumMax != 0 && flashNumCurr > flashNumMax) {
        CancelLater();
        if (const Action done = std::exchange(completeCB, {}))
            done();
        return;
    }
    if (flashNumCurr == flashNumToCB)
        if (const Action point = std::exchange(pointCB, {}))
            point();
    for (size_t i = 0; i < lights.size(); ++i)
        lights[i]->Shown((i % 2 == 0) == isFlashListA);
    isFlashListA = !isFlashListA;
    ++flashNumCurr;
}

void DiscLightManage::StopFlashAll()
{
    CancelLater();
    flashNumCurr = flashNumToCB = 0;
    pointCB = completeCB = {};
    setLightBuyIndexs({});
}
