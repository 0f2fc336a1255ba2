/*
 * Fades and scales the ring of a held stick and the mark of a swipe. The static functions act on
 * the one open instance and return early without it, so that callers need no check. Each new
 * animation kills the previous one of its widget first.
 */
#include "battle/input/stick/virtualui.h"

#include "platform/ui/widgets.h"
#include "platform/world.h"

DESCRIBE(VirtualUI, bg, sprint)

void VirtualUI::OnStart()
{
    bg->Shown(false);
    sprint->Shown(false);
}

void VirtualUI::OnDisable()
{
    if (bg)
        bg->Shown(false);
    if (sprint)
        sprint->Shown(false);
}

void VirtualUI::KeyDown()
{
    if (!IsValid() || !I()->bg)
        return;
    VirtualUI& ui = *I();
    ui.state = KeyState::Down;
    ui.world.tweens.Kill(*ui.bg);
    ui.bg->Shown(true);
    ui.bg->alpha = 0;
    ui.bg->scale = glm::vec2(0.7f);
    ui.world.tweens.To(*ui.bg, &Widget::alpha, 1, 0.15).Real();
    ui.world.tweens.To(*ui.bg, &Widget::scale, glm::vec2(1), 0.2).Real();
}

void VirtualUI::KeyUp()
{
    if (!IsValid() || !I()->bg)
        return;
    VirtualUI& ui = *I();
    ui.state = KeyState::Up;
    if (!ui.bg->object->Active())
        return;
    ui.world.tweens.Kill(*ui.bg);
    // The time shrinks with the opacity left, so a ring released at alpha 0.4 fades in 0.1
    // seconds, as fast as a full one.
    ui.world.tweens.To(*ui.bg, &Widget::alpha, 0, 0.25 * ui.bg->alpha).With(Ease::Linear).Real().Then(ui, &VirtualUI::Ended);
}

/// Called when the ring has disappeared.
void VirtualUI::Ended()
{
    state = KeyState::UpEnd;
    bg->Shown(false);
}

void VirtualUI::Sprint(float ratationZ, float dis)
{
    if (!IsValid() || !I()->sprint)
        return;
    Widget& mark = *I()->sprint;
    mark.Shown(true);
    mark.turn = ratationZ;
    mark.alpha = 1;
    mark.scale = glm::vec2(0.6f);
    mark.world.tweens.Kill(mark);
    // A distance of 130 gives scale 1; the limits are reached at 104 and 195.
    mark.world.tweens.To(mark, &Widget::scale, glm::vec2(std::clamp(dis / 130, 0.8f, 1.5f)), 0.2).Real();
    mark.world.tweens.To(mark, &Widget::alpha, 0, 0.35).Real();
}
