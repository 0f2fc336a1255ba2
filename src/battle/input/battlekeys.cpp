#include "battle/input/battlekeys.h"

#include "battle/hud/attackbutton.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/input/ingamecharactercontrolmanager.h"
#include "platform/ui/keymap.h"
#include "platform/ui/ui.h"
#include "platform/world.h"

DESCRIBE(M::Battle::BattleKeys)

namespace M::Battle {

namespace {

struct KeyedButton {
    const char *key, *button;
};
constexpr KeyedButton keyedButtons[] { { "attack1", "Attack" }, { "roll", "Roll" }, { "skill1", "Skill1" }, { "skill2", "Skill2" },
    { "skill3", "Skill3" }, { "skill4", "SkillWeapon" } };

/// Returns the button with this name on the battle's screen, or null.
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

/// Presses the screen's buttons whose keys are held, and releases the others.
void BattleKeys::Strike()
{
    InGameCharacterControlManager& controls = *InGameCharacterControlManager::I();
    int32_t by = 0; // each key is identified by a number below 0, because those of fingers begin with 0
    for (const auto& [key, name] : keyedButtons) {
        --by;
        if (const bool isDown = keyboard.GetButton(key); isDown != controls.Holds(by))
            isDown ? controls.Hold(by, ButtonOf(name)) : controls.LetGo(by);
    }
}

/// Changes to another hero. The keys belong to the portraits beside that of the current hero, from first to third; the third may show the
/// lieutenant.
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

}
