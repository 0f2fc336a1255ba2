#include "battle/states/battlestates.h"

#include "battle/fighter/ostrel.h"

DESCRIBE(M::Battle::State_InGame_Initialize)
DESCRIBE(M::Battle::State_InGame_InitializeSolo)
DESCRIBE(M::Battle::State_InGame_InitializeSoloBoss)
DESCRIBE(M::Battle::State_InGame_NormalBattle)
DESCRIBE(M::Battle::State_InGame_PlayerMoveToIntro)

namespace M::Battle {

void State_InGame_PlayerMoveToIntro::OnEnter()
{
    ::State<InGameManager>::OnEnter();
    Tell(true);
}

void State_InGame_PlayerMoveToIntro::OnExit()
{
    ::State<InGameManager>::OnExit();
    Tell(false);
}

void State_InGame_PlayerMoveToIntro::Tell(bool isEntering) const
{
    const Ref<Player> hero = Owner()->player;
    if (!hero || !hero->characterInfo)
        return;
    using Type = InGameEvent::EventType;
    const auto tell = [&hero](Type type, bool flag, int32_t number = 0, std::string text = "") {
        InGameEvent event;
        event.eventType = type;
        event.boolParameter = flag;
        event.intParameter = number;
        event.stringParameter = std::move(text);
        Ostrel::FireInGameEvent(*hero, event);
    };
    tell(Type::ShowCinemaFadeInUI, isEntering, 0, "FadeIn");
    tell(Type::ShowMainUI, !isEntering);
    tell(Type::ShowIntroduceUI, isEntering, int32_t(hero->characterInfo->camp), hero->characterInfo->characterName);
}

}
