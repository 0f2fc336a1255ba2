#include "battle/fighter/ostrel.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/hud/roleinfo.h"

namespace M::Battle {

/// The other team of a duel, always in the same order.
class OpponentPanels : public Component {
public:
    static constexpr int Order = InGameUIManager::Order;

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
    static void Fill(RoleInfo& panel, const Character& fighter, int32_t index)
    {
        if (std::exchange(panel.preRoleIndex, index) != index)
            panel.ShowFighter(fighter);
        panel.ShowValues(fighter);
        panel.ShowDead(fighter.IsDied());
    }
};

}

DESCRIBE(M::Battle::OpponentPanels, enemyInfos)
