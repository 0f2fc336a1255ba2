#include "battle/states/battlestates.h"

DESCRIBE(M::Battle::State_InGame_Initialize)
DESCRIBE(M::Battle::State_InGame_InitializeSolo)
DESCRIBE(M::Battle::State_InGame_InitializeSoloBoss)
DESCRIBE(M::Battle::State_InGame_NormalBattle)
DESCRIBE(M::Battle::State_InGame_PlayerMoveToIntro)

namespace M::Battle {

void State_InGame_PlayerMoveToIntro::OnEnter()
{
    ::State<InGameManager>::OnEnter();
    Tell(/*isEntering=*/true);
}

void State_InGame_PlayerMoveToIntro::OnExit()
{
    ::State<InGameManager>::OnExit();
    Tell(/*isEntering=*/false);
}

/// Shows the hero's name and the cinema bars, or hides them again.
void State_InGame_PlayerMoveToIntro::Tell(bool isEntering) const
{
    const Ref<Player> hero = Owner()->player;
    if (hero && hero->characterInfo)
        InGameManager::Introduce(*hero, isEntering);
}

}
