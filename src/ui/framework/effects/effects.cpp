/*
 * Animates widgets with tweens, and updates overlays and camera blur after each frame. The tweens
 * work on the widget of the component's own object, and two components continue in `Arrived` when
 * their last tween ends.
 */
#include "ui/framework/effects/effects.h"

#include "platform/stage/set.h"
#include "platform/world.h"

DESCRIBE(UIEasetween, timeNum, callBack)
DESCRIBE(Breathe, by, seconds)
DESCRIBE(DestroyScript, destroyTime, Remove)
DESCRIBE(RectOverlay, posTargetOff, posRectOff)
DESCRIBE(RadialBlur, blurFactor, blurHole, blurCenter)
DESCRIBE(TweenTxt)

void UIEasetween::OnDisable() { world.tweens.Kill(*object->Find<Widget>()); }

void UIEasetween::OnStart()
{
    Widget& widget = *object->Find<Widget>();
    widget.alpha = 0;
    widget.scale = { 1.2f, 1.2f };
    world.tweens.To(widget, &Widget::scale, glm::vec2(1), timeNum).With(Ease::BackIn);
    // This tween carries the callback because it ends last: with a `timeNum` of 0.3, scaling ends
    // after 0.3 seconds and fading after 0.4.
    world.tweens.To(widget, &Widget::alpha, 1.f, timeNum).Delay(0.1).With(Ease::Linear).Then(*this, &UIEasetween::Arrived);
}

void Breathe::OnStart()
{
    world.tweens.To(*object->Find<Widget>(), &Widget::scale, glm::vec2(1 + by), seconds).With(Ease::SineInOut).ThereAndBack().Real();
}

/// Places the element above its target in the 3D world.
void RectOverlay::OnAfterFrame()
{
    const auto set = world.Find<stage::Set>();
    const auto widget = object->Find<Widget>();
    if (!target_ || !set || !widget)
        return;
    const glm::vec3 at = set->Seen().OnScreen(target_->transform->WorldPosition() + posTargetOff);
    const glm::vec2 size = widget->Wanted();
    // Half the size centres the element on the point, and its layout position is taken off because
    // the shift is added to it. A target at x 500, a width of 100 and a place at x 20 give 430,
    // without an offset.
    widget->shift = glm::vec2(at) + posRectOff - size / 2.f - glm::vec2(widget->Place().x, widget->Place().y);
    widget->alpha = at.z > 0 ? 1.f : 0.f; // hidden if the target is behind the camera
}

void RadialBlur::SetRadialBlur(float radius, float blur)
{
    blurHole = radius >= 0 ? radius : blurHole;
    blurFactor = blur >= 0 ? blur : blurFactor;
}

void RadialBlur::Close()
{
    // After two calls of Open, the first Close leaves the blur running and the second removes it.
    if (--count_ <= 0)
        Destroy();
}

void RadialBlur::OnAfterFrame()
{
    if (const auto eye = object->Find<stage::Eye>())
        eye->smear = { blurFactor, blurHole, blurCenter };
}

void RadialBlur::OnDisable()
{
    // The eye keeps the last smear written to it, so it must be cleared here.
    if (const auto eye = object->Find<stage::Eye>())
        eye->smear = {};
}

void TweenTxt::TweenTo(double delayTime, double timeNum, float endY, std::function<void()> compCB)
{
    compCB_ = std::move(compCB);
    Widget& widget = *object->Find<Widget>();
    widget.alpha = 0;
    world.tweens.To(widget, &Widget::alpha, 1.f, 0.1).Delay(delayTime);
    world.tweens.To(widget, &Widget::shift, widget.shift - glm::vec2(0, endY), timeNum).Delay(delayTime).Then(*this, &TweenTxt::Arrived);
}

void TweenTxt::Arrived()
{
    // The callback is taken out of the field first, so it runs at most once, and the object still
    // exists while it runs.
    if (const auto done = std::exchange(compCB_, nullptr))
        done();
    object->Destroy();
}

void TweenTxt::OnDisable() { object->Destroy(); }
