#include "battle/actors/waves/enemytracker.h"
#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/characterbattledata.h"
#include "battle/fighter/moves/messages.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/fightmission.h"
#include "battle/flow/gamebattleinfo.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/ingameuimanager.h"
#include "core/constutility.h"
#include "core/pools.h"
#include "platform/vectors.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"
#include "presentation/effects/effectmanager.h"
#include "presentation/effects/transparenteffect.h"

using namespace com::Oxbrel::Messages;

/// The part of InGameManager that reacts to hits and deaths.
namespace M::Battle {

namespace {

/// Records a death for the star missions. Deaths by a hit have already been recorded; those by poison and fire haven't.
void RecordDeath(const Character& died, const Ref<BattleStageObject>& killer)
{
    const Ptr<CharacterBattleData> data = died.characterInfo ? died.characterInfo->characterBattleData : nullptr;
    if (!data || std::exchange(data->isDied, true))
        return;
    data->TimeDied = died.world.clock.Now();
    const Ptr<FightRoleVo> by = killer ? killer->fightRoleVo() : nullptr;
    data->KillerId = by ? by->eid : data->lastAttackerId;
}

/// Returns the object as a fighter, or null if it is something else, such as a trap.
Ref<Character> AsFighter(const Ref<BattleStageObject>& object) { return dynamic_cast<Character*>(object.Get()); }

/// Returns the name in the message that stories receive when this fighter dies.
std::string ActorName(const Character& fighter)
{
    return fighter.characterInfo && !fighter.characterInfo->characterName.empty() ? fighter.characterInfo->characterName
                                                                                  : fighter.object->name;
}

}

/// Shows the effect that remains where a fighter disappears.
void InGameManager::ShowDestroyEffect(const BattleStageObject& fighter)
{
    if (!fighter.DestroyEffect().empty() && Effect::EffectManager::IsValid())
        Effect::EffectManager::I()->Create(fighter.DestroyEffect(),
            { .at = fighter.transform->WorldPosition(), .rotation = fighter.transform->rotation, .isForAll = true });
}

/// Records the boss's losses, and hits between fighters for the battle's report.
void InGameManager::OnCharacterHit(const Message& message)
{
    const auto* blow = message.data.Value<CharacterOnHitEveneMessage>();
    if (!blow)
        return;
    const Ref<BattleStageObject> attacker = blow->hit ? blow->hit->master() : nullptr, struck = blow->hurt ? blow->hurt->master() : nullptr;
    if (struck && struck->object->tag == ConstUtility::TagBoss) {
        theLastBossHP = int32_t(struck->CurrentLifePoints());
        bossLifeLost = int32_t(struck->lifeLost);
    }
    if (GameInfo::gameBattleInfo && AsFighter(attacker) && AsFighter(struck)) // the battle's report doesn't include traps
        GameInfo::gameBattleInfo->CheckHurt(GameRunTime, AsFighter(attacker), AsFighter(struck), int32_t(blow->hurtValue));
}

/// Adds up the damage that the player's hero deals.
void InGameManager::OnHitNumber(const Message& message)
{
    const auto* number = message.data.Value<HitNumberMessage>();
    if (number && player && number->obj == Ref<BattleStageObject>(player))
        totalDamage += number->hurt;
}

/// Records the longest combo of the player's hero for the star missions.
void InGameManager::OnCombo(const Message& message)
{
    const auto* payload = message.data.Value<ComboMessage>();
    if (payload && payload->combo > 0 && payload->character == Ref<Character>(player))
        FightMission::maxCombo = std::max(FightMission::maxCombo, payload->combo);
}

/// Turns a hero to its target when an attack begins, if the player has enabled that. Enemies are turned by their behaviour trees and moves.
void InGameManager::OnMoveFirstEnter(const Message& message)
{
    auto* fighter = dynamic_cast<Player*>(message.sender.Get());
    const float* seconds = message.data.Value<float>();
    const Ptr<MoveInfo> move = fighter ? fighter->currentMove() : nullptr;
    if (!move || !seconds || (!move->isAttack() && !move->isSkill()) || !fighter->attactAutoRotateToTarger())
        return;
    for (const Ref<BaseClass::TagMark>& mark : fighter->m_targetController->currentAttackLockTargets) {
        const Ref<BaseClass::StageObject> target = mark ? mark->owner : nullptr;
        // so fast that it turns at once
        if (target && !target->IsDied() && fighter->ControlsScript()->RotateToTarget(target->transform, *seconds * 36000))
            return;
    }
}

/// Records a death, informs the stage's stories about it, and requests a comment after every few kills of the same fighter.
void InGameManager::OnCharacterDied(const Message& message)
{
    const auto* death = message.data.Value<CharacterDiedEveneMessage>();
    if (!death || !death->died || death->died->hasMaster())
        return;
    if (const auto tracker = death->died->object->Find<Tidewell::TidewellEnemyTracker>())
        tracker->ReleasePoint();
    if (const Ref<Character> fighter = AsFighter(death->died)) {
        RecordDeath(*fighter, death->killer);
        Tell(ActorName(*fighter) + "_died");
        Tell(fighter->characterInfo->militaryRank + "_" + ActorName(*fighter) + "_died");
    }
    if (!death->killer)
        return;
    const Ref<BattleStageObject> killer = death->killer->master();
    if (++killerDict_[killer->Id()] % std::max(killNumber, 1) == 0)
        MessageBus::SendMessage(ConstUtility::MESSAGEGAMEUIBARK, {}, killer);
}

/// Shows the last kill of a battle in slow motion and from the side.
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
    lastFallen_ = death->died;
    DoDiedFixedMirror(*death->died->object);
    killEffect_ = Start(ShowKillEffect());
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

/// Shows a death in slow motion, unless the camera is already showing another such scene.
void InGameManager::DoDiedFixedMirror(GameObject& owner)
{
    const bool isCinematic = InGameCameraManager::IsValid() && InGameCameraManager::I()->cinematicOwner;
    if (!M::Common::FixedMirrorManager::IsValid() || (M::Common::FixedMirrorManager::isFixedMirror() && isCinematic))
        return;
    LookAcross(owner);
    M::Common::FixedMirrorManager::I()->ResetFixedMirror();
    M::Common::FixedMirrorManager::I()->FixedMirror(owner, {},
        { .speed = 1,
            .fixedMirrorSpeed = 1,
            .fixedOwnerEffect = false,
            .fixedEffectSpeed = 1,
            .duration = -1,
            .actionType = M::Common::DelayedActionType::FixedMirror });
    Start(SlowDown(owner));
}

/// Slows time down, keeps it slow for a while, and then returns to normal speed.
Routine InGameManager::SlowDown(Ref<GameObject> owner)
{
    using M::Common::FixedMirrorManager;
    const float in = lastKillInToFixedMirrorTime, out = lastKillOutToFixedMirrorTime, slow = lastKillFixedMirror;
    const float over = in + lastKillFixedMirrorDuration; // end of the slowest part, in seconds
    const double begun = world.clock.RealNow();
    const auto isOwn = [&owner] { return FixedMirrorManager::IsValid() && FixedMirrorManager::I()->Owner() == Ref<Object>(owner); };
    for (float t = 0; t < over + out && isOwn(); t = float(world.clock.RealNow() - begun)) {
        const float share = t < in ? t / in : t < over ? 1 : 1 - (t - over) / out;
        FixedMirrorManager::fixedMirrorSpeed(1 + (slow - 1) * share);
        M::Common::TimeManager::UpdateRealTimeScale();
        co_await NextFrame();
    }
    if (isOwn())
        FixedMirrorManager::I()->ResetFixedMirror();
    LookNormally();
}

/// Moves the camera to the side of the line between the hero and its last victim.
void InGameManager::LookAcross(const GameObject& owner)
{
    if (!InGameCameraManager::IsValid() || lastKillCamera_)
        return;
    const Ref<Cameras::OrbitRig> rig = InGameCameraManager::I()->orbitRig();
    const glm::vec3 way = owner.transform->WorldPosition() - player->transform->WorldPosition();
    float yaw = vectors::Yaw(way) - lastKillLineAngle;
    if (vectors::Difference(yaw, rig->currentSetting.cameraEulerAngles.y) < lastKillMinAngle)
        yaw -= lastKillTurnAngle;
    lastKillCamera_ = New<Cameras::OverrideCameraSettingProperty>();
    lastKillCamera_->cameraEulerAngles = { lastKillPitch, yaw, 0 };
    lastKillCamera_->overrideCameraEulerAnglesX = lastKillCamera_->overrideCameraEulerAnglesY = true;
    lastKillCamera_->radius = lastKillRadius;
    lastKillCamera_->overrideRadius = true;
    lastKillCamera_->order = -1; // the camera settings of zones have order 0, and an equal order would replace them
    rig->AddOverrideSetting(lastKillCamera_, nullptr, lastKillCamera_->order);
}

/// Ends the camera's view of the last kill.
void InGameManager::LookNormally()
{
    if (lastKillCamera_ && InGameCameraManager::IsValid())
        InGameCameraManager::I()->orbitRig()->RemoveOverrideSetting(lastKillCamera_);
    lastKillCamera_ = nullptr;
}

/// Called when a dead fighter's last animation has ended. Removes the fighter from the field.
void InGameManager::OnCharacterDestroy(const Message& message)
{
    const auto* gone = message.data.Value<DestroyMessage>();
    const Ref<BattleStageObject> object = gone ? gone->character : nullptr;
    const Ref<Character> fighter = AsFighter(object);
    if (!object || !fighter)
        return;
    const Ref<Player> hero = dynamic_cast<Player*>(fighter.Get());
    if (IsOwnHero(hero))
        return HeroIsGone(hero);
    const bool isBoss = object->object->tag == ConstUtility::TagBoss;
    if (isBoss) { // includes damage by fire or poison after the last blow
        theLastBossHP = int32_t(object->CurrentLifePoints());
        bossLifeLost = int32_t(object->lifeLost);
    }
    const bool isFinal = object->IsFinalTarget, isSummoned = object->hasMaster();
    if (!isSummoned)
        ShowDestroyEffect(*object);
    CleanCharacter(*fighter);
    // The boss of the last wave isn't removed.
    if (isSummoned || !isBoss || !SpawnManager::Get().HashLastWaveAndActive(object->object.Get()))
        Start(RemoveFallen(object));
    if (isSummoned)
        return;
    object->IsFinalTarget = isFinal;
    if (isFinal || SpawnManager::Get().IsSpawnEnd())
        Decide(object, /*isPlayer=*/false, /*timeEnd=*/false);
}

Routine InGameManager::RemoveFallen(Ref<BattleStageObject> fallen)
{
    if (fallen == lastFallen_ && killEffect_.Running()) {
        if (const auto tracker = fallen->object->Find<Tidewell::TidewellEnemyTracker>())
            tracker->Close(); // frees its place for the wave, which may wait for that
        co_await killEffect_;
    }
    const Ref<Hatchpen> pool = Hatchpen::Find(ConstUtility::POOLENEMYPOOL);
    if (fallen && (!pool || !pool->Despawn(fallen->object)))
        fallen->object->Destroy();
}

/// Replaces the fallen hero by the player's next living one. Returns false if there is none.
bool InGameManager::ReplaceFallen(const Ref<Player>& fallen)
{
    const auto next = std::ranges::find_if(players, [](const Ref<Player>& each) { return each && !each->IsDied(); });
    if (fallen != player || next == players.end())
        return false;
    Ostrel::config->lastSubstitutionTime = -100; // lets the next hero come without waiting for the cooldown
    isInSubstitution = false; // the hero may have died during its entrance
    if (!SubstitutionPlayer(int32_t(next - players.begin())))
        return false;
    fallen->object->Active(false);
    return true;
}

void InGameManager::HeroIsGone(const Ref<Player>& fallen)
{
    TakeBackValues(fallen);
    if (ReplaceFallen(fallen))
        return;
    ShowDestroyEffect(*fallen);
    const bool isReplaced = player && player != fallen && !player->IsDied(); // the player may have changed heroes during the animation
    if (!isReplaced)
        Decide(fallen, /*isPlayer=*/true, /*timeEnd=*/false);
}

// The entrance of bosses

/// Sends an event that the battle's user interface receives.
static void TellInterface(Character& from, InGameEvent::EventType type, bool flag, int32_t number = 0, std::string text = "")
{
    InGameEvent event;
    event.eventType = type;
    event.boolParameter = flag;
    event.intParameter = number;
    event.stringParameter = std::move(text);
    Ostrel::FireInGameEvent(from, event);
}

void InGameManager::Introduce(Character& fighter, bool isEntering)
{
    using Type = InGameEvent::EventType;
    TellInterface(fighter, Type::ShowCinemaFadeInUI, isEntering, 0, "FadeIn");
    TellInterface(fighter, Type::ShowMainUI, !isEntering);
    TellInterface(fighter, Type::ShowIntroduceUI, isEntering, int32_t(fighter.characterInfo->camp), fighter.characterInfo->characterName);
}

/// Starts the entrance of a boss that has just appeared.
void InGameManager::OnSpawnItem(const Message& message)
{
    const auto* came = message.data.Value<SpawnItemMessage>();
    if (came && came->scenode && came->scenode->tag == ConstUtility::TagBoss)
        Start(BossAppear(came->scenode->Find<Character>()));
}

/// Plays the boss's entrance after that of the hero, with the main interface hidden.
Routine InGameManager::BossAppear(Ref<Character> boss)
{
    do
        co_await NextFrame();
    while (states.CurrentStateNo() == State::PlayerMoveToIntro); // waits until the hero's own entrance has ended
    if (!boss)
        co_return;
    boss->SetMoveToIntro();
    const Ptr<MoveInfo> entrance = boss->currentMove();
    if (!entrance)
        co_return;
    if (const Ref<Effect::CharacterTransparentEffect> seen = boss->object->Find<Effect::CharacterTransparentEffect>())
        seen->WaitForIntro(entrance->moveName);
    Introduce(*boss, /*isEntering=*/true);
    while (boss && boss->currentMove() == entrance) {
        TellInterface(*boss, InGameEvent::EventType::ShowMainUI, false); // again in each frame, as a banner or tutorial may have shown it
        co_await NextFrame();
    }
    if (!boss)
        co_return;
    Introduce(*boss, /*isEntering=*/false);
    boss->SetNameUiActive(true);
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
