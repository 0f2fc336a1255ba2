#include "battle/fighter/character.h"
#include "battle/flow/ingamemanager.h"
#include "data/fights/fightrolevo.h"
#include "data/fights/skilldata.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "platform/component.h"
#include "platform/ui/widgets.h"

namespace M::Battle {

/// Shown after a defeat: explains how to avoid the boss's special attack. Hidden if there was no boss.
class BossLesson : public Component {
    void OnStart() override
    {
        const auto label = object->Find<Label>();
        label->text = InGameManager::IsValid() ? Words(*InGameManager::I()) : "";
        label->Shown(!label->text.empty());
    }

    /// Returns the name of the boss and the description of its special attack, or an empty text without a boss.
    static std::string Words(const InGameManager& battle)
    {
        for (const Ref<Character>& enemy : battle.enemyList) {
            const Ptr<FightRoleVo> data = enemy ? enemy->fightRoleVo() : nullptr;
            if (!data)
                continue;
            for (const auto& [id, skill] : data->skills) {
                if (skill->state == "Signature")
                    return Language::DebugGet(11022, { "", data->nameInfo, skill->bs()->info }); // "{0}{1}: {2}"
            }
        }
        return {};
    }
};

}

DESCRIBE(M::Battle::BossLesson)
