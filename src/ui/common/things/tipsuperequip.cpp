#include "ui/common/things/tipsuperequip.h"

#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/world.h"
#include "ui/common/dialogs/tiploader.h"
#include "ui/common/notices/tipport.h"
#include "ui/mainscreen/mainbuttons.h"

DESCRIBE(TipSuperEquip, veil, light, eggFX, words, eggTween, burst, trail, onClickClose, Fly, Arrive)

namespace {

Ref<TipSuperEquip> instance;

}

void TipSuperEquip::Show()
{
    if (!instance)
        TipLoader::Make("TipSuperEquip", TipPort::tipCanvasTf(), [](Ref<GameObject> made) { instance = made->Find<TipSuperEquip>(); });
}

void TipSuperEquip::OnStart()
{
    attention_ = world.Get<Attention>().Take(*this);
    eggFX->scale = glm::vec2(0);
    world.tweens.To(*eggFX, &Widget::scale, glm::vec2(1), 0.8).Delay(0.2).With(Ease::ElasticOut);
    eggTween->scale = glm::vec2(0);
    world.tweens.To(*eggTween, &Widget::scale, glm::vec2(1), 0.8).Delay(0.2).With(Ease::ElasticOut).Then(*burst, [burst = burst] {
        burst->Burst(60);
    });
    world.Get<audio::Mixer>().Play("AwardFine", { .delay = 0.2 });
}

void TipSuperEquip::onClickClose()
{
    if (std::exchange(isClosing_, true))
        return;
    for (const Ref<Widget>& part : { veil, light, eggFX, words })
        world.tweens.To(*part, &Widget::alpha, 0.f, 0.4);
    world.tweens.Kill(*eggTween);
    world.tweens.To(*eggTween, &Widget::scale, glm::vec2(1.3f), 0.4).With(Ease::BackOut);
    Later(0.5, "Fly"); // when everything else has faded
}

/// Lets the picture fly to the button that opens the equipment screen.
void TipSuperEquip::Fly()
{
    constexpr double seconds = 1.5;
    trail->rate = 50;
    const glm::vec2 button = MainPoints::getPoint("btn_Forge");
    // downwards if there is no such button
    const glm::vec2 way = button == glm::vec2(0) ? glm::vec2(0, 400) : button - eggTween->OnScreen().Middle();
    world.tweens.To(*eggTween, &Widget::scale, glm::vec2(0.4f), seconds);
    world.tweens.To(*trail, &Widget::shift, way, seconds).With(Ease::CubicOut);
    world.tweens.To(*eggTween, &Widget::shift, way, seconds).With(Ease::CubicOut).Then(*this, &TipSuperEquip::Arrive);
}

/// Hides the picture when it has arrived. The window disappears a moment later, as the last sparks are still visible.
void TipSuperEquip::Arrive()
{
    trail->rate = 0;
    eggTween->Shown(false);
    world.tweens.Value(*this, 0, 1, 0.2, [](float) {}).Then(*this, [self = Ref<TipSuperEquip>(*this)] { self->object->Destroy(); });
}
