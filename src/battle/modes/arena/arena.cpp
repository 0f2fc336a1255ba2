#include "battle/modes/arena/arena.h"

#include "battle/fighter/ostrel.h"
#include "battle/flow/gameinfo.h"
#include "battle/hud/results/fightend.h"
#include "battle/states/battlestates.h"
#include "core/constutility.h"
#include "core/pools.h"
#include "data/heroes/records.h"
#include "platform/vectors.h"
#include "presentation/camera/ingamecameramanager.h"

DESCRIBE(M::Battle::InGameManager_Arena)

namespace M::Battle {

static const FightEndRequest arena(FightStartTypeEnum::Arena, [](FightEnd& end) {
    const Ptr<User_pet> opponent = GameInfo::LeaderOf(0);
    end.rankBefore = end.mode->fightStartArena()->mRank;
    end.request = "Ladder.fightEnd";
    end.parameters = { { "FT", end.mode->fightStartType->ft }, { "puid", opponent ? opponent->uid : 0 }, { "isWin", end.isWin ? 1 : 0 } };
});

/// Adds the states through which a duel passes, and begins to load it.
void InGameManager_Arena::Initialize()
{
    states.AddState<State_InGame_InitializeSolo>(State::INITIALIZE, *this);
    states.AddState<State_InGame_NormalBattle>(State::INBATTLE, *this);
    states.Change(State::INITIALIZE);
}

/// Finds the places where the heroes of both sides and the camera start.
void InGameManager_Arena::GetSceneInfo(bool)
{
    const auto find = [this](const char* tag, std::string_view prefix) {
        std::vector<Ref<Transform>> places;
        for (const Ref<GameObject>& place : world.FindTagged(tag)) {
            if (place->name.starts_with(prefix))
                places.push_back(place->transform);
        }
        std::ranges::sort(places, {}, [](const Ref<Transform>& place) { return place->object->name; });
        places.resize(std::max<size_t>(places.size(), 2));
        return places;
    };
    const auto places = find(ConstUtility::TagPlayerInitializeTr, "OPITr");
    playerStart_ = places[0];
    opponentStart_ = places[1] ? places[1] : places[0];
    cameraStart_ = find(ConstUtility::TagCameraInitializeTr, "OCITr")[0];
    if (playerStart_)
        MakeWalkable(playerStart_->object);
}

/// Places the camera a little to the side, so that both fighters are visible.
void InGameManager_Arena::InitCameraPosition()
{
    if (!cameraStart_ || !playerStart_ || !InGameCameraManager::IsValid())
        return InGameManager::InitCameraPosition();
    const glm::vec3 from = cameraStart_->WorldPosition(), at = playerStart_->WorldPosition();
    InGameCameraManager::I()->LookFrom(from, from + vectors::Turned(30) * vectors::Flat(at - from));
    InGameCameraManager::I()->SetCameraTarget(playerStart_);
    InGameCameraManager::I()->FrameForceToCameraAnchor();
}

/// Creates a hero of the other team. It stays hidden until it enters the fight.
Ref<Player> InGameManager_Arena::InitOpponent(const std::string& templet, const Ptr<FightRoleVo>& data, const std::string& ai)
{
    const Ref<Player> hero = InGameManager::InitOpponent(templet, data, ai);
    if (!hero)
        return nullptr;
    enemyList.push_back(hero);
    hero->transform->position = opponentStart_->WorldPosition();
    hero->transform->rotation = opponentStart_->rotation;
    hero->object->Active(false);
    return hero;
}

Routine InGameManager_Arena::BeginDuel()
{
    BeginBattle();
    InitCameraPosition();
    SetPlayerController(players.front());
    co_await NextFrame(); // the hero was activated just now, and has started its components by then
    player->ControlsScript()->introPlayed = true;
    Ostrel::StartFight();
    isInSubstitution = false;
    co_await Seconds(0.5); // the hero and the camera come to rest behind the loading screen
}

/// Begins the duel, and lets the first opponent enter.
Routine InGameManager_Arena::StartBattle()
{
    co_await BeginDuel();
    if (!opponentList.empty())
        SubstitutionOpponent(*opponentList.front(), nullptr);
    OpenFight();
    CheckGameRunBaseInfo();
}

void InGameManager_Arena::SubstitutionOpponent(Character& fighter, const Ref<Transform>& place)
{
    Ostrel::config->lastSubstitutionTime = world.clock.StepNow();
    fighter.object->Active(true);
    fighter.ControlsScript()->SetInvincable(1, /*showEffect=*/false, /*flashTimes=*/0); // nobody can hurt it in the first second
    if (place) {
        fighter.PhysicsScript()->actorController->SetPosition(place->WorldPosition());
        fighter.PhysicsScript()->actorController->SetRotation(vectors::Upright(place->rotation * vectors::forward));
    }
    fighter.ControlsScript()->introPlayed = true;
    fighter.ResetAI();
}

/// Replaces the handler of InGameManager, so that no hero comments on a death in the arena.
void InGameManager_Arena::OnCharacterDied(const Message&)
{
    if (std::ranges::none_of(opponentList, [](const Ref<Character>& each) { return each && !each->IsDied(); }))
        MarkDecided();
}

/// Replaces a fallen hero by the next one of its side, or decides the duel if there is none.
void InGameManager_Arena::OnCharacterDestroy(const Message& message)
{
    const auto* gone = message.data.Value<DestroyMessage>();
    const Ref<BattleStageObject> object = gone ? gone->character : nullptr;
    if (!object)
        return;
    if (object->hasMaster()) {
        const Ref<Hatchpen> pool = Hatchpen::Find(ConstUtility::POOLENEMYPOOL);
        if (!pool || !pool->Despawn(object->object))
            object->object->Destroy();
        return;
    }
    const Ref<Player> hero = dynamic_cast<Player*>(object.Get());
    if (IsOwnHero(hero))
        return HeroIsGone(hero);
    const auto next = std::ranges::find_if(opponentList, [](const Ref<Character>& each) { return each && !each->IsDied(); });
    if (next != opponentList.end()) {
        SubstitutionOpponent(**next, object->transform);
        object->object->Active(false);
        return;
    }
    ShowDestroyEffect(*object);
    Decide(object, /*isPlayer=*/false, /*timeEnd=*/false);
}

}
