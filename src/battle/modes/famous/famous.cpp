#include "battle/fighter/character.h"
#include "battle/flow/fightmission.h"
#include "battle/flow/gameinfo.h"
#include "battle/hud/results/fightend.h"
#include "battle/modes/arena/arena.h"
#include "battle/states/battlestates.h"
#include "core/constutility.h"
#include "core/messagebus.h"
#include "data/fights/fightrolevo.h"

namespace M::Battle {

/// A duel against a famous hero, who greets the player at the beginning.
class InGameManager_Famous : public InGameManager_Arena {
public:
    void InitEnemy(Character& fighter, const Ptr<FightRoleVo>& data, const std::string& ai, bool isInvincible) override;

private:
    void Initialize() override;
    Routine StartBattle() override;
};

}

DESCRIBE(M::Battle::InGameManager_Famous)

namespace M::Battle {

static const FightEndRequest famous(FightStartTypeEnum::Famous, [](FightEnd& end) {
    const FightStartFamous& start = *end.mode->fightStartFamous();
    end.request = "CopyActivityCombat.end";
    end.parameters
        = { { "cid", start.cid }, { "FT", start.ft }, { "type", 1 }, { "star", FightMission::GetResult() }, { "win", end.isWin ? 1 : 0 } };
});

/// Adds the states through which the duel passes, and begins to load it.
void InGameManager_Famous::Initialize()
{
    states.AddState<State_InGame_InitializeSoloBoss>(State::INITIALIZE, *this);
    states.AddState<State_InGame_NormalBattle>(State::INBATTLE, *this);
    states.Change(State::INITIALIZE);
}

/// Places the famous hero, who waits there until the battle begins.
void InGameManager_Famous::InitEnemy(Character& fighter, const Ptr<FightRoleVo>& data, const std::string& ai, bool isInvincible)
{
    fighter.transform->position = opponentStart_->WorldPosition();
    fighter.transform->rotation = opponentStart_->rotation;
    InGameManager::InitEnemy(fighter, data, ai, isInvincible);
    opponentList.push_back(fighter);
    fighter.StopAI();
}

/// Begins the duel, announces the famous hero and, if that is a boss, plays its entrance.
Routine InGameManager_Famous::StartBattle()
{
    co_await BeginDuel();
    for (const Ref<Character>& opponent : opponentList)
        opponent->ResetAI();
    OpenFight();
    for (const Ref<Character>& opponent : opponentList)
        MessageBus::SendMessage(ConstUtility::MESSAGENEWENEMY, std::to_string(opponent->fightRoleVo()->eid));
    for (const Ref<Character>& opponent : enemyList) {
        if (opponent->object->tag == ConstUtility::TagBoss)
            Start(BossAppear(opponent));
    }
}

}
