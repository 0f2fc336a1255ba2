#include "ui/common/widgets/btndownupesc.h"

#include "platform/audio/mixer.h"
#include "platform/world.h"

DESCRIBE(BtnDownUpEsc, isPlaySound, soundName, isScale, isScaleTouchUp, objScale, upScaleTime, delay, Down, Up, Click, Esc, LongDown)

namespace {

constexpr float dent = 0.95f; // the size of a pressed element

}

void BtnDownUpEsc::OnCreate()
{
    const auto widget = object->Find<Widget>();
    widget->down.Add(*this, &BtnDownUpEsc::OnDown);
    widget->up.Add(*this, &BtnDownUpEsc::OnUp);
    widget->click.Add(*this, &BtnDownUpEsc::OnClick);
    widget->out.Add(*this, &BtnDownUpEsc::OnOut);
    if (!objScale)
        objScale = object;
}

void BtnDownUpEsc::Scale(float scale)
{
    if (const auto scaled = objScale ? objScale->Find<Widget>() : nullptr)
        scaled->scale = glm::vec2(scale);
}

void BtnDownUpEsc::OnDown()
{
    isDown = isLongDown = true;
    startDownTime = world.clock.Now();
    Down();
    if (isScale && !isScaleTouchUp)
        Scale(dent);
}

/// Emits LongDown when the element has been held long enough, and ends the shrinking after a release.
void BtnDownUpEsc::OnFrame()
{
    if (isDown && isLongDown && world.clock.Now() - startDownTime > delay) {
        isLongDown = false;
        LongDown();
    }
    if (scaleCount > 0 && --scaleCount == 0)
        Scale(1);
}

/// Handler of the release. It comes before the click.
void BtnDownUpEsc::OnUp(const Touch& touch)
{
    isLongDown = false;
    if (isScale) {
        const bool isLate = isScaleTouchUp && !touch.isTaken;
        Scale(isLate ? dent : 1);
        scaleCount = isLate ? upScaleTime : 0;
    }
    if (touch.isTaken)
        return; // a list has taken over the touch for scrolling
    if (isPlaySound)
        world.Get<audio::Mixer>().Play(soundName, { .bus = "UI" });
    Up();
}

void BtnDownUpEsc::OnClick()
{
    if (std::exchange(isDown, false))
        Click();
}

/// Called when the finger leaves the pressed element.
void BtnDownUpEsc::OnOut()
{
    isLongDown = isDown = false;
    if (isScale && !isScaleTouchUp)
        Scale(1);
    Esc();
}

void BtnDownUpEsc::OnDisable()
{
    isDown = false;
    scaleCount = 0;
    if (isScale)
        Scale(1);
}
