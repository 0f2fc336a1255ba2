#include "battle/fighter/player.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/results/fightend.h"
#include "data/fights/fightrolevo.h"

#include <fmt/format.h>

/// Tells the server how a fight in the tower has ended: the life that each hero has left, and which enemies stand.
static const M::Battle::FightEndRequest tower(FightStartTypeEnum::Tower, [](M::Battle::FightEnd& end) {
    end.request = "Tower.EndFight";
    end.parameters = { { "isWin", end.isWin }, { "fightpro", M::Battle::InGameManager::I()->GetWavesAtEnd().left } };
    for (size_t i = 0; i < end.heroLives.size(); ++i) {
        const Ptr<FightRoleVo> hero = M::Battle::InGameManager::I()->players[i]->fightRoleVo();
        end.parameters[fmt::format("pid{}", i + 1)] = hero ? hero->eid : 0;
        end.parameters[fmt::format("blood{}", i + 1)] = end.heroLives[i];
    }
});
