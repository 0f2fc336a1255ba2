#include "battle/hud/hitnumber.h"

#include "core/constutility.h"
#include "core/pools.h"
#include "platform/random.h"
#include "platform/ui/widgets.h"
#include "platform/world.h"

#include <ranges>

DESCRIBE(M::Battle::Controller::HitNumberController, isWord, rise, seconds, numberText)

namespace M::Battle::Controller {

namespace {

Random visualRandom; // a separate generator, so that these positions don't influence the random numbers of the fight

/// All damage numbers on the screen, the oldest first.
struct ShownNumbers {
    explicit ShownNumbers(World&) { }

    std::vector<Ref<HitNumberController>> all;
};

}

float HitNumberController::Height() const { return Own().shift.y + numberText->y + numberText->shift.y; }

/// Moves earlier numbers up if they would overlap with this one. The latest number stays where the blow has landed.
void HitNumberController::PushOthersUp()
{
    constexpr float wide = 90, high = 26;
    auto& shown = world.Get<ShownNumbers>().all;
    std::erase_if(shown, [this](const auto& other) { return !other || !other->hasPosition || other.Get() == this; });
    float top = Height();
    for (const Ref<HitNumberController>& other : shown | std::views::reverse) {
        const float over = other->Height() + high - top;
        if (std::abs(other->Own().shift.x - Own().shift.x) > wide || over <= 0 || over > 2 * high)
            continue;
        other->numberText->y -= over;
        top = other->Height();
    }
    shown.push_back(*this);
}

void HitNumberController::SetHitInfoPosition3D(float number, const Ref<Widget>& newParent, const glm::vec3& worldPos)
{
    if (!isWord)
        numberText->text = std::to_string(int64_t(number));
    Widget& label = *numberText;
    world.tweens.Kill(label);
    // Random offsets keep the numbers of simultaneous blows from covering each other, or from looking like a single number. All are above
    // the fighter, whose reaction would otherwise be hidden.
    const float aside = (visualRandom.Share() - 0.5f) * 110, above = 34 + visualRandom.Share() * 36;
    label.shift = { aside / 2, -above };
    label.y = 0;
    label.alpha = 1;
    label.scale = glm::vec2(1.4f);
    world.tweens.To(label, &Widget::scale, glm::vec2(1), 0.14);
    world.tweens.To(label, &Widget::shift, glm::vec2(aside, -rise - above), seconds);
    world.tweens.To(label, &Widget::alpha, 0, seconds * 0.4).Delay(seconds * 0.6).Then(*this, &HitNumberController::Return);
    SetPosition(newParent, worldPos);
    PushOthersUp();
}

void HitNumberController::SetColor(const theme::Fill& color) { numberText->color = color; }

/// Called when the number has faded out. Returns it to its pool.
void HitNumberController::Return()
{
    Reset();
    const Ref<Hatchpen> pool = Hatchpen::Find(ConstUtility::POOLINGAMEPOOL);
    if (!pool || !pool->Despawn(object))
        object->Destroy();
}

}
