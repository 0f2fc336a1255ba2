#include "battle/hud/ingamecombomanager.h"

#include "battle/actors/battlestageobject.h"
#include "platform/world.h"

DESCRIBE(M::Battle::InGameComboManager, display, text)

namespace M::Battle {

void InGameComboManager::OnStart() { display->Shown(false); }

/// Hides the number when the combo is over. In a room, the fighter's own counter is updated a little after the message, so the number stays
/// for at least half a second.
void InGameComboManager::OnFrame()
{
    constexpr double late = 0.5;
    if (owner_ && (owner_->comboAttack() > 0 || world.clock.Now() - messageTime_ < late))
        return;
    display->Shown(false);
    if (owner_)
        comboTimes = 0;
}

void InGameComboManager::SetCombo(const Ref<BattleStageObject>& fighter, int32_t combo)
{
    comboTimes = combo;
    owner_ = fighter;
    messageTime_ = world.clock.Now();
    display->Shown(true);
    maxCombo = std::max(maxCombo, comboTimes);
    text->text = std::to_string(comboTimes);
    world.tweens.Kill(*display);
    display->alpha = 1;
    display->scale = glm::vec2(comboTimes == 1 ? 1.8f : 1.35f);
    world.tweens.To(*display, &Widget::scale, glm::vec2(1), 0.18);
}

void InGameComboManager::ResetCombo(const Ref<BattleStageObject>& fighter)
{
    if (owner_ != fighter)
        return;
    comboTimes = 0;
    owner_ = nullptr;
}

}
