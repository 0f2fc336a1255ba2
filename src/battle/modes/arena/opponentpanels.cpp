#include "battle/fighter/ostrel.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/hud/roleinfo.h"

namespace M::Battle {

/// Additions to the user interface for duels: the panels of the other team, in a fixed order. The player's buffs are hidden.
class InGameUIManager_Arena : public Component {
public:
    static constexpr int Order = InGameUIManager::Order;

    void OnStart() override
    {
        if (!InGameUIManager::IsValid())
            return;
        InGameUIManager::I()->showsBuffs = false;
        transform->Parent(InGameUIManager::I()->transform->Find("MainUI"), Placement::KeepLocal); // hides and fades with the own panels
    }

    void OnAfterFrame() override
    {
        const InGameManager::Fighters none;
        const InGameManager::Fighters& team = InGameManager::IsValid() && Ostrel::gameRunning ? InGameManager::I()->opponentList : none;
        for (size_t i = 0; i < enemyInfos.size(); ++i) {
            const Ref<Character> fighter = i < team.size() ? team[i] : nullptr;
            const bool isKnown = fighter && fighter->characterInfo;
            enemyInfos[i]->Show(isKnown);
            if (isKnown)
                Fill(*enemyInfos[i], *fighter, int32_t(i));
        }
    }

    std::vector<Ref<RoleInfo>> enemyInfos;

private:
    /// Shows a fighter on a panel. The cover that counts down to the next change of heroes is the same as on the player's own panels.
    static void Fill(RoleInfo& panel, const Character& fighter, int32_t index)
    {
        if (std::exchange(panel.preRoleIndex, index) != index)
            panel.ShowFighter(fighter);
        panel.ShowValues(fighter);
        panel.ShowDead(fighter.IsDied());
        panel.ShowCover(fighter.IsDied() || !InGameUIManager::IsValid() ? 0 : InGameUIManager::I()->SwitchCover());
    }
};

}

DESCRIBE(M::Battle::InGameUIManager_Arena, enemyInfos)
