#include "battle/actors/waves/enemytracker.h"
#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/moves/messages.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/fightmission.h"
#include "battle/flow/gamebattleinfo.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/ingameuimanager.h"
#include "core/constutility.h"
#include "core/pools.h"
#include "presentation/effects/effectmanager.h"

using namespace com::Oxbrel::Messages;

/// What the battle makes of blows and deaths.
namespace M::Battle {

namespace {

Ref<Character> AsFighter(const Ref<BattleStageObject>& object) { return dynamic_cast<Character*>(object.Get()); }

void ShowDestroyEffect(const BattleStageObject& fighter)
{
    if (!fighter.DestroyEffect().empty() && Effect::EffectManager::IsValid())
        Effect::EffectManager::I()->Create(
            fighter.DestroyEffect(), { .at = fighter.transform->WorldPosition(), .rotation = fighter.transform->rotation });
}

}

void InGameManager::OnCharacterHit(const Message& message)
{
    const auto* blow = message.data.Value<CharacterOnHitEveneMessage>();
    if (!blow)
        return;
    const Ref<BattleStageObject> attacker = blow->hit ? blow->hit->master() : nullptr, struck = blow->hurt ? blow->hurt->master() : nullptr;
    if (struck && struck->object->tag == ConstUtility::TagBoss)
        theLastBossHP = int32_t(struck->CurrentLifePoints());
    if (GameInfo::gameBattleInfo)
        GameInfo::gameBattleInfo->CheckHurt(GameRunTime, AsFighter(attacker), AsFighter(struck), int32_t(blow->hurtValue));
}

void InGameManager::OnHitNumber(const Message& message)
{
    const auto* number = message.data.Value<HitNumberMessage>();
    if (number && player && number->obj == Ref<BattleStageObject>(player))
        totalDamage += number->hurt;
}

/// The interface counts the blow that begins a combo, too.
void InGameManager::OnCombo(const Message& message)
{
    const auto* told = message.data.Value<ComboMessage>();
    if (told && told->combo > 0 && told->character == Ref<Character>(player))
        FightMission::maxCombo = std::max(FightMission::maxCombo, told->combo + 1);
}

/// An attack turns to its target, if its player wants that.
void InGameManager::OnMoveFirstEnter(const Message& message)
{
    auto* fighter = dynamic_cast<Character*>(message.sender.Get());
    const float* seconds = message.data.Value<float>();
    const Ptr<MoveInfo> move = fighter ? fighter->currentMove() : nullptr;
    if (!move || !seconds || (!move->isAttack() && !move->isSkill()) || !fighter->attactAutoRotateToTarger)
        return;
    for (const Ref<BaseClass::TagMark>& mark : fighter->m_targetController->currentAttackLockTargets) {
        const Ref<BaseClass::StageObject> target = mark ? mark->owner : nullptr;
        if (target && !target->IsDied() && fighter->ControlsScript()->RotateToTarget(target->transform, *seconds * 36000))
            return;
    }
}

void InGameManager::OnCharacterDied(const Message& message)
{
    const auto* death = message.data.Value<CharacterDiedEveneMessage>();
    if (!death || !death->died || death->died->hasMaster())
        return;
    if (const auto tracker = death->died->object->Find<Tidewell::TidewellEnemyTracker>())
        tracker->ReleasePoint();
    if (!death->killer)
        return;
    const Ref<BattleStageObject> killer = death->killer->master();
    if (++killerDict_[killer->Id()] % std::max(killNumber, 1) == 0)
        MessageBus::SendMessage(ConstUtility::MESSAGEGAMEUIBARK, {}, killer);
}

/// The last blow of a battle is slow, and seen from the side.
void InGameManager::OnCharacterStartDied(const Message& message)
{
    const auto* death = message.data.Value<StartDiedMessage>();
    if (!death || !death->died || doEndFixedMirror_ || !player || death->killer != Ref<BattleStageObject>(player)
        || !dynamic_cast<Enemy*>(death->died.Get()) || !SpawnManager::IsValid()
        || !SpawnManager::I()->HashLastWaveAndActive(death->died->object.Get()))
        return;
    const auto last = SpawnManager::I()->GetLastSpawn();
    if (death->died->object->tag != ConstUtility::TagBoss && (!last || !last->GetSpawnResult()))
        return;
    doEndFixedMirror_ = true;
    DoDiedFixedMirror(*death->died->object);
    Start(ShowKillEffect());
}

Routine InGameManager::ShowKillEffect()
{
    co_await RealSeconds(waitKillTime);
    if (!InGameUIManager::IsValid())
        co_return;
    InGameUIManager::I()->SetKillEffect(true);
    co_await Until([] { return !InGameUIManager::IsValid() || !InGameUIManager::I()->IsPlayingKillEffect(); });
    if (InGameUIManager::IsValid())
        InGameUIManager::I()->SetKillEffect(false);
}

void InGameManager::DoDiedFixedMirror(GameObject& owner)
{
    if (!M::Common::FixedMirrorManager::IsValid())
        return;
    M::Common::FixedMirrorManager::I()->ResetFixedMirror();
    M::Common::FixedMirrorManager::I()->FixedMirror(owner, {},
        { .speed = lastKillFixedMirror,
            .fixedMirrorSpeed = lastKillFixedMirror,
            .fixedOwnerEffect = false,
            .fixedEffectSpeed = 1,
            .duration = lastKillFixedMirrorDuration,
            .actionType = M::Common::DelayedActionType::FixedMirror });
}

/// A fighter's death is over, and it leaves the field.
void InGameManager::OnCharacterDestroy(const Message& message)
{
    const auto* gone = message.data.Value<DestroyMessage>();
    const Ref<BattleStageObject> object = gone ? gone->character : nullptr;
    const Ref<Character> fighter = AsFighter(object);
    if (!object || !fighter)
        return;
    const Ref<Player> hero = dynamic_cast<Player*>(fighter.Get());
    if (hero && std::ranges::find(players, hero) != players.end())
        return HeroIsGone(hero);
    const bool isBoss = object->object->tag == ConstUtility::TagBoss;
    if (isBoss)
        theLastBossHP = int32_t(object->CurrentLifePoints());
    const bool isFinal = object->IsFinalTarget, isSummoned = object->hasMaster();
    if (!isSummoned)
        ShowDestroyEffect(*object);
    CleanCharacter(*fighter);
    // The boss of the last wave stays where it fell.
    if (isSummoned || !isBoss || !SpawnManager::Get().HashLastWaveAndActive(object->object.Get())) {
        const Ref<Hatchpen> pool = Hatchpen::Find(ConstUtility::POOLENEMYPOOL);
        if (!pool || !pool->Despawn(object->object))
            object->object->Destroy();
    }
    if (isSummoned)
        return;
    object->IsFinalTarget = isFinal;
    StartEndCheck(object, false, false);
}

void InGameManager::HeroIsGone(const Ref<Player>& hero)
{
    const auto next = std::ranges::find_if(players, [](const Ref<Player>& each) { return each && !each->IsDied(); });
    if (hero == player && next != players.end()) {
        Ostrel::config->lastSubstitutionTime = -100;
        SubstitutionPlayer(int32_t(next - players.begin()));
        hero->object->Active(false);
        return;
    }
    ShowDestroyEffect(*hero);
    StartEndCheck(hero, true, false);
}

// Bosses enter with a scene of their own.

void InGameManager::OnSpawnItem(const Message& message)
{
    const auto* came = message.data.Value<SpawnItemMessage>();
    if (came && came->scenode && came->scenode->tag == ConstUtility::TagBoss)
        Start(BossAppear(came->scenode->Find<Character>()));
}

Routine InGameManager::BossAppear(Ref<Character> boss)
{
    co_await NextFrame();
    if (!boss)
        co_return;
    boss->SetMoveToIntro();
    const Ptr<MoveInfo> entrance = boss->currentMove();
    if (!entrance)
        co_return;
    using Type = InGameEvent::EventType;
    const auto tell = [](const Ref<Character>& from, Type type, bool flag, int32_t number, std::string text) {
        InGameEvent event;
        event.eventType = type;
        event.boolParameter = flag;
        event.intParameter = number;
        event.stringParameter = std::move(text);
        Ostrel::FireInGameEvent(*from, event);
    };
    const int32_t camp = int32_t(boss->characterInfo->camp);
    const std::string name = boss->characterInfo->characterName;
    for (const bool isEntering : { true, false }) {
        if (!boss)
            co_return;
        tell(boss, Type::ShowCinemaFadeInUI, isEntering, 0, "FadeIn");
        tell(boss, Type::ShowMainUI, !isEntering, 0, "");
        tell(boss, Type::ShowIntroduceUI, isEntering, camp, name);
        if (isEntering)
            co_await Until([boss, entrance] { return !boss || boss->currentMove() != entrance; });
    }
}

Ref<Character> InGameManager::GetEnemyById(int32_t id) const
{
    const auto found
        = std::ranges::find_if(enemyList, [id](const auto& each) { return each && each->fightRoleVo() && each->fightRoleVo()->eid == id; });
    return found == enemyList.end() ? nullptr : *found;
}

Ref<Character> InGameManager::GetEnemyByType(int32_t type) const
{
    const auto found = std::ranges::find_if(
        enemyList, [type](const auto& each) { return each && each->fightRoleVo() && each->fightRoleVo()->enemyType == type; });
    return found == enemyList.end() ? nullptr : *found;
}

}
