#include "platform/sample/fightpanel.h"

#include "platform/ui/templates.h"
#include "platform/world.h"

DESCRIBE(FightPanel, txtWinner, numbers)

void FightPanel::OnStart()
{
    arena_ = world.Find<Arena>();
    set_ = world.Find<stage::Set>();
    arena_->hurt.Add(*this, &FightPanel::OnHurt);
    for (const auto& fighter : arena_->fighters) {
        const auto bar = templates.Make<Bar>(fighter->object->tag == "Hero" ? "HeroLife" : "WolfLife", *numbers);
        lives_.push_back({ fighter, bar, fighter->life });
    }
}

glm::vec2 FightPanel::Above(const Fighter& fighter) const
{
    return glm::vec2(set_->Seen().OnScreen(fighter.body->Top() + glm::vec3(0, .15f, 0)));
}

void FightPanel::OnAfterFrame()
{
    for (const Life& life : lives_) {
        life.bar->Shown(life.fighter->Stands());
        life.bar->value = float(life.fighter->life) / float(life.whole);
        life.bar->shift = Above(*life.fighter) - glm::vec2(32, 8);
    }
    const std::string winner = arena_->Winner();
    txtWinner->Shown(!winner.empty());
    txtWinner->text = winner == "Hero" ? "Victory" : "Defeat";
}

void FightPanel::OnHurt(const Ref<Fighter>& fighter, int32_t damage)
{
    const auto number = templates.Make<Label>(fighter->object->tag == "Hero" ? "HeroHurt" : "WolfHurt", *numbers);
    number->text = std::to_string(damage);
    number->shift = Above(*fighter) - glm::vec2(number->Wanted().x / 2, 44);
    Start(Rise(number));
}

Routine FightPanel::Rise(Ref<Label> number)
{
    world.tweens.To(*number, &Label::alpha, 0.f, 0.5).Delay(0.5);
    co_await world.tweens.To(*number, &Label::shift, number->shift - glm::vec2(0, 60), 1).With(Ease::CubicOut);
    number->object->Destroy();
}
