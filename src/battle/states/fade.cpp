#include "battle/states/fade.h"

#include "platform/ui/widgets.h"
#include "core/theworld.h"
#include "ui/framework/views/uicontroller.h"

namespace M::Battle {

Routine Fade(bool toBlack, float seconds)
{
    constexpr auto name = "BattleFade";
    World& world = TheWorld();
    const Ref<GameObject> canvas = UIController::CanvasFront();
    if (!canvas) {
        co_await RealSeconds(seconds);
        co_return;
    }
    Ref<Box> veil;
    if (const Ref<GameObject> present = canvas->transform->Find(name)) {
        veil = present->Find<Box>();
    } else {
        veil = world.Create(name, canvas)->Add<Box>();
        veil->frame = "film";
        veil->at.free = veil->at.fill = true;
        veil->alpha = toBlack ? 0.f : 1.f;
    }
    world.tweens.Kill(*veil);
    co_await world.tweens.To(*veil, &Widget::alpha, toBlack ? 1.f : 0.f, seconds).Real();
    if (!toBlack && veil)
        veil->object->Destroy();
}

}
