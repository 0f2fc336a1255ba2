#include "presentation/controls/battlekeys.h"

#include "battle/hud/attackbutton.h"
#include "battle/hud/ingameuimanager.h"
#include "platform/ui/keymap.h"
#include "platform/ui/ui.h"
#include "platform/world.h"
#include "presentation/controls/ingamecharactercontrolmanager.h"

DESCRIBE(M::Battle::BattleKeys)

namespace M::Battle {

namespace {

struct KeyedButton {
    const char *key, *button;
};
constexpr KeyedButton keyedButtons[] { { "attack1", "Attack" }, { "roll", "Roll" }, { "skill1", "Skill1" }, { "skill2", "Skill2" },
    { "skill3", "Skill3" }, { "skill4", "SkillWeapon" } };

Ref<AttackButton> ButtonOf(std::string_view name)
{
    for (const Ref<AttackButton>& button : InGameUIManager::I()->object->FindAll<AttackButton>()) {
        if (button->object->name == name)
            return button;
    }
    return nullptr;
}

}

void BattleKeys::OnFrame()
{
    if (!InGameUIManager::IsValid() || !InGameCharacterControlManager::IsValid())
        return;
    Strike();
    ChangeHero();
}

void BattleKeys::Strike()
{
    for (const auto& [key, name] : keyedButtons) {
        const auto held = held_.find(key);
        if (keyboard.GetButton(key) == (held != held_.end()))
            continue;
        if (held == held_.end()) {
            Ref<AttackButton>& button = held_[key];
            button = ButtonOf(name);
            if (button && (!button->isEnabled || button->IsDown || !button->object->ActiveInScene()))
                button = nullptr; // switched off, or a finger holds it
            if (button)
                button->AttackDown();
        } else {
            if (held->second)
                held->second->AttackUp();
            held_.erase(held);
        }
    }
}

/// The first of these keys touches the first portrait beside the hero's own, whoever that is: the third may be the lieutenant's.
void BattleKeys::ChangeHero()
{
    int32_t wanted = 0;
    for (int32_t place = 1; place <= 3; ++place) {
        if (keyboard.GetButton("hero" + std::to_string(place)))
            wanted = place;
    }
    if (std::exchange(hero_, wanted) == wanted || wanted == 0)
        return;
    for (const char* name : { "RoleInfo_1", "RoleInfo_2", "RoleInfo_3", "RoleLieutenant" }) {
        const Ref<Widget> portrait = world.Find<Ui>()->Find(name);
        if (portrait && portrait->Shown() && --wanted == 0)
            return portrait->click();
    }
}

void BattleKeys::OnDisable()
{
    for (const auto& [key, button] : std::exchange(held_, {})) {
        if (button)
            button->AttackUp();
    }
}

}
