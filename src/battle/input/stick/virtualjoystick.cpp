#include "battle/input/stick/virtualjoystick.h"

#include "battle/input/stick/powercontroller.h"
#include "battle/input/stick/skilllauncher.h"
#include "platform/world.h"

DESCRIBE(M::Battle::VirtualJoyStick, m_SkillLauncher, squidgeChargeSprites, squidgeSweeps)

namespace M::Battle {

namespace {

/// The final positions of the skills' marks, relative to the stick and with y up.
constexpr glm::vec2 slots[] { { -159.5f, 170 }, { 159.5f, 170 }, { 0, -244 }, { 159.5f, -244 } };

}

void VirtualJoyStick::OnCreate()
{
    m_SkillLauncher->virtualStick = *this;
    CheckInstance();
}

/// Called when a touch begins. A fixed stick must be touched at its knob.
void VirtualJoyStick::OnTouchDown(const Touch& gesture)
{
    if (IsPowerControlling() || (powerController->IsFixed() && !powerController->IsOverKnob(gesture.at)))
        return;
    VirtualStick::OnTouchDown(gesture);
    m_SkillLauncher->ControlOnTouchDown(gesture);
    isDoTouch = false;
}

/// Called in each frame of a touch. Passes the finger's movement on to the launcher.
void VirtualJoyStick::OnTouch(const Touch& gesture)
{
    if (!IsPowerControllFinger(gesture.finger) || !isPressing)
        return;
    VirtualStick::OnTouch(gesture);
    isDoTouch = true;
    m_SkillLauncher->ControlOnTouch(gesture);
}

/// Called when the touch ends.
void VirtualJoyStick::OnTouchUp(const Touch& gesture)
{
    if (!IsPowerControllFinger(gesture.finger))
        return;
    if (!isDoTouch) // a touch that is shorter than a frame also moves the stick
        OnTouch(gesture);
    else if (isPressing)
        VirtualStick::OnTouch(gesture); // the finger may have moved since the last frame
    m_SkillLauncher->ControlOnTouchUp(gesture);
    VirtualStick::OnTouchUp();
}

/// Tells the launcher that the touch has ended if the stick is hidden while a finger holds it.
void VirtualJoyStick::OnDisable()
{
    if (IsPowerControlling() && m_SkillLauncher)
        m_SkillLauncher->CancelTouch(gesture_);
    VirtualStick::OnDisable();
}

void VirtualJoyStick::OnFrame()
{
    VirtualStick::OnFrame();
    UpdateSquidgeChargeSprite();
}

// Marks of skills

/// Called when the finger is lifted: hides the marks of the skills, and lets the stick disappear.
void VirtualJoyStick::OnTouchUpArrowAction()
{
    for (const auto* marks : { &squidgeChargeSprites, &squidgeSweeps }) {
        for (const Ref<Widget>& mark : *marks)
            mark->Shown(false);
    }
    VirtualStick::OnTouchUpArrowAction();
}

void VirtualJoyStick::StartSquidgeAnime()
{
    squidgeChargeT = 0;
    squidgeChargeStartPosition = powerController->BasePos();
    for (const auto* marks : { &squidgeChargeSprites, &squidgeSweeps }) {
        for (const Ref<Widget>& mark : *marks)
            mark->shift = { squidgeChargeStartPosition.x, -squidgeChargeStartPosition.y };
    }
}

/// Moves the marks of the skills from the stick to their places.
void VirtualJoyStick::UpdateSquidgeChargeSprite()
{
    if (squidgeChargeSprites.size() < 2 || !squidgeChargeSprites[0]->Shown() || !squidgeChargeSprites[1]->Shown())
        return;
    squidgeChargeT += 5 * float(world.clock.Delta()); // they arrive after a fifth of a second
    for (size_t i = 0; i < std::size(slots); ++i) {
        const glm::vec2 place = squidgeChargeStartPosition + slots[i] * std::min(squidgeChargeT, 1.f);
        for (const auto* marks : { &squidgeChargeSprites, &squidgeSweeps }) {
            if (i < marks->size())
                (*marks)[i]->shift = { place.x, -place.y };
        }
    }
}

void VirtualJoyStick::SetSquidge(int32_t slotNo, bool isReady, bool active)
{
    if (slotNo < 0 || slotNo >= int32_t(squidgeChargeSprites.size()))
        return;
    Widget& mark = *squidgeChargeSprites[size_t(slotNo)];
    mark.Shown(active);
    mark.grey = !isReady;
    mark.scale = glm::vec2(isReady ? 0.6f : 1);
    if (active && isReady) // the mark grows to its full size; the third one, for the weapon's skill, is larger than the others
        world.tweens.To(mark, &Widget::scale, glm::vec2(slotNo == 2 ? 1.2f : 1), 0.25).With(Ease::BackOut);
}

void VirtualJoyStick::SetSquidgeSweep(int32_t slotNo, bool active)
{
    if (slotNo < 0 || slotNo >= int32_t(squidgeSweeps.size()))
        return;
    Widget& sweep = *squidgeSweeps[size_t(slotNo)];
    sweep.Shown(active);
    if (!active)
        return;
    sweep.turn = 0;
    world.tweens.To(sweep, &Widget::turn, 360, 0.5).With(Ease::Linear);
}

void VirtualJoyStick::SetSquidgeSpriteColor(int32_t slotNo, const theme::Color& color)
{
    if (slotNo >= 0 && slotNo < int32_t(squidgeChargeSprites.size()))
        squidgeChargeSprites[size_t(slotNo)]->tint = color;
}

}
