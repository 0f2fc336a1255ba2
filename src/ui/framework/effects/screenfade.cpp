/*
 * Fades one box over the front canvas in or out. The box is found by its name for each call
 * instead of being stored, so successive fades share it. Fade creates or reuses it, applies the
 * look, stops its running animation and then animates its transparency.
 */
#include "ui/framework/effects/screenfade.h"

#include "core/theworld.h"
#include "platform/ui/widgets.h"
#include "ui/framework/effects/idlekeys.h"

namespace {

constexpr auto name = "FadeUI";

/// Returns the cover, or null if there is none now.
Ref<Box> Present()
{
    const Ref<GameObject> canvas = UIController::CanvasFront();
    const Ref<GameObject> cover = canvas ? canvas->transform->Find(name) : nullptr;
    return cover ? cover->Find<Box>() : nullptr;
}

}

Routine ScreenFade::Fade(bool isOut, float seconds, Look look)
{
    World& world = TheWorld();
    const Ref<GameObject> canvas = UIController::CanvasFront();
    if (!canvas) {
        co_await RealSeconds(seconds);
        co_return;
    }
    Ref<Box> cover = Present();
    if (!cover) {
        cover = world.Create(name, canvas)->Add<Box>();
        cover->frame = "sheet";
        cover->at = layout::Anchor::Read("fill");
        // Only a new cover gets a starting value. One left at 0.4 goes on from there and takes the
        // full time.
        cover->alpha = isOut ? 0.f : 1.f;
    }
    cover->tint = theme::Color::Read(look.color);
    cover->touch = look.takesTouches ? Touchable::On : Touchable::Through;
    // A reused cover may still have the IdleKeys of an earlier fade, so they are added or removed
    // to match this one.
    const Ref<IdleKeys> keys = cover->object->Find<IdleKeys>();
    if (look.takesTouches && !keys)
        cover->object->Add<IdleKeys>();
    else if (!look.takesTouches && keys)
        keys->Destroy();
    // Comes before the wait, or the earlier animation would go on changing the cover during those
    // frames.
    world.tweens.Kill(*cover);
    for (int32_t i = 0; i < look.wait; ++i)
        co_await NextFrame();
    if (!cover)
        co_return; // a later fade has removed the cover
    co_await world.tweens.To(*cover, &Widget::alpha, isOut ? 1.f : 0.f, seconds).Real();
    if (!isOut)
        Remove();
}

void ScreenFade::Remove()
{
    if (const Ref<Box> cover = Present())
        cover->object->Destroy(When::Now);
}
