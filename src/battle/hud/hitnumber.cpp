#include "battle/hud/hitnumber.h"

#include "core/constutility.h"
#include "core/pools.h"
#include "platform/random.h"
#include "platform/ui/widgets.h"
#include "platform/world.h"

DESCRIBE(M::Battle::Controller::HitNumberController, isWord, rise, seconds, numberText)

namespace M::Battle::Controller {

namespace {

Random looks; // for what changes no fight

}

void HitNumberController::SetHitInfoPosition3D(float number, const Ref<Widget>& wanted, const glm::vec3& worldPos)
{
    if (!isWord)
        numberText->text = std::to_string(int64_t(number));
    Widget& label = *numberText;
    world.tweens.Kill(label);
    // Several blows at once neither cover each other nor stand in a row, where they would read as one number.
    const float aside = (looks.Share() - 0.5f) * 110, above = looks.Share() * 36;
    label.shift = { aside / 2, -above };
    label.alpha = 1;
    label.scale = glm::vec2(1.7f);
    world.tweens.To(label, &Widget::scale, glm::vec2(1), 0.14);
    world.tweens.To(label, &Widget::shift, glm::vec2(aside, -rise - above), seconds);
    world.tweens.To(label, &Widget::alpha, 0, seconds * 0.4).Delay(seconds * 0.6).Then(*this, &HitNumberController::Return);
    SetPosition(wanted, worldPos);
}

void HitNumberController::SetColor(const theme::Fill& color) { numberText->color = color; }

void HitNumberController::Return()
{
    Reset();
    const Ref<Hatchpen> pool = Hatchpen::Find(ConstUtility::POOLINGAMEPOOL);
    if (!pool || !pool->Despawn(object))
        object->Destroy();
}

}
