#include "battle/actors/things/trap.h"

#include "battle/actors/hits/hiteffects.h"
#include "battle/actors/hits/hitpass.h"
#include "battle/actors/hits/projectilemove.h"
#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/moves/moveinfo.h"
#include "battle/fighter/moves/movesetdata.h"
#include "battle/flow/gameinfo.h"
#include "battle/net/utility.h"
#include "platform/ui/templates.h"

DESCRIBE(M::Battle::BaseTrap, stageObjectTag, isActive, autoExecute, executeAttack, excuteOnActive, attackInterval, attackMove, stateAttack,
    damageLevel, enemyId, overrideUpdate)
DESCRIBE(M::Battle::TrapPoint, execute, loop, speed, path)
DESCRIBE(M::Battle::TrapController, TrapIndex, templet, enemyId, AutoPlay, OverrideUpdate, CloseOnExit)
REMOTE(M::Battle::BaseTrap, RumqRPC_PlayAnimation, Owner, std::string)

namespace M::Battle {

void BaseTrap::OnCreate()
{
    Breakable::OnCreate();
    SetLocalIsActivated(isActive);
}

void BaseTrap::OnEnable()
{
    Breakable::OnEnable();
    if (IsStart && autoExecute)
        Open();
}

void BaseTrap::OnStart()
{
    SetTag(stageObjectTag);
    Breakable::OnStart();
    if (!characterInfo) { // what its blows are worth is told by the row of an enemy
        characterInfo = New<CharacterInfo>();
        characterInfo->fightRoleVo = enemyId > 0 ? GameInfo::GetEnemyFightData(enemyId, damageLevel, -1, "enemy") : nullptr;
    }
    if (autoExecute)
        Open();
}

void BaseTrap::Open()
{
    isActive = true;
    SetLocalIsActivated(true);
    nextAttackTime_ = excuteOnActive ? 0 : attackTime_ + attackInterval;
}

void BaseTrap::Close()
{
    if (!isActivated())
        return;
    isActivated(false);
    KillCurrentMove();
    Everywhere(&BaseTrap::RumqRPC_PlayAnimation, stateIdle);
}

void BaseTrap::OnStep()
{
    if (!M_Utility::isNotNetGameOrIsServer())
        return;
    Breakable::OnStep();
    if (isActivated() && !overrideUpdate)
        DoUpdate(world.clock.StepLength());
}

void BaseTrap::DoUpdate(float seconds)
{
    if (!executeAttack || IsDied())
        return;
    attackTime_ += seconds;
    if (nextAttackTime_ <= attackTime_) {
        DoAttack();
        nextAttackTime_ = attackTime_ + attackInterval;
    }
    ResolveMove();
    animeTime_ += seconds * float(world.clock.StepLength() > 0 ? 1 / world.clock.StepLength() : 30);
    if (curMove_)
        ReadMove();
}

// Its moves

void BaseTrap::DoAttack()
{
    const Ptr<const MoveInfo> move = moveInfos.Find(attackMove);
    if (!move)
        return;
    KillCurrentMove();
    SetMove(move->Allocate());
    Everywhere(&BaseTrap::RumqRPC_PlayAnimation, stateAttack);
}

void BaseTrap::SetMove(Ptr<MoveInfo> move)
{
    curMove_ = std::move(move);
    curMove_->fightRoleVo = fightRoleVo();
    currentMoveName(curMove_->moveName);
    animeTime_ = 0;
}

/// A link that is open leads on to the next move.
void BaseTrap::ResolveMove()
{
    if (!curMove_)
        return;
    for (const FrameLink& link : curMove_->frameLinks) {
        if (!link.cancelable || link.linkableMoves.empty())
            continue;
        const Ptr<const MoveInfo> next = moveInfos.Find(link.linkableMoves.front());
        if (!next)
            continue;
        KillCurrentMove();
        return SetMove(next->Allocate());
    }
}

void BaseTrap::ReadMove()
{
    const Ptr<MoveInfo> move = curMove_;
    move->currentFrame = int32_t(animeTime_);
    CastRecords(move);
    for (FrameLink& link : move->frameLinks)
        link.cancelable = link.IsOpen(move->currentFrame) && (link.linkType == Enums::LinkType::NoConditions || move->hitConfirmOnStrike);
    if (!BattleUtility::ReadHits({ *this, hitBoxesScript.Get(), curMove_ }, move) || curMove_ != move)
        return;
    if (move->currentFrame >= move->totalFrames)
        KillCurrentMove();
}

void BaseTrap::CastRecords(const Ptr<MoveInfo>& move)
{
    const int32_t frame = move->currentFrame;
    for (Projectile& projectile : move->projectiles) {
        if (!std::exchange(projectile.firstCast, true))
            projectile.casted.assign(projectile.castingFrames.size(), false);
        for (size_t i = 0; i < projectile.casted.size(); ++i) {
            if (projectile.casted[i] || frame < projectile.castingFrames[i] || projectile.projectileTemplet.empty())
                continue;
            projectile.casted[i] = true;
            BattleUtility::CreateProjectile(*this, transform, Ptr<Projectile>(move, &projectile), move);
        }
    }
    for (MoveParticleEffect& effect : move->particleEffects) {
        if (frame >= effect.castingFrame && !std::exchange(effect.casted, true))
            BattleUtility::CreateParticleEffect(*this, *move, effect);
    }
    for (SoundEffect& sound : move->soundEffects) {
        if (frame >= sound.castingFrame && !std::exchange(sound.casted, true))
            BattleUtility::PlaySounds(*this, sound.soundEffect);
    }
}

void BaseTrap::KillCurrentMove()
{
    if (const Ptr<MoveInfo> move = std::exchange(curMove_, nullptr)) {
        BattleUtility::DestroyHitTrigger(*move);
        BattleUtility::DestroyParticleEffects(*move);
    }
}

// Points and groups

void TrapPoint::Init(const Ref<GameObject>& made, const Ptr<FightRoleVo>& data, bool isDriven)
{
    made->transform->Parent(object, Placement::KeepLocal);
    made->transform->position = glm::vec3(0);
    trap = made->Find<BaseTrap>();
    if (!trap)
        return;
    trap->characterInfo = New<CharacterInfo>();
    trap->characterInfo->fightRoleVo = data;
    trap->overrideUpdate = isDriven;
    trap->executeAttack = execute;
}

void TrapPoint::TrapOpen()
{
    if (trap)
        trap->Open();
}

void TrapPoint::TrapClose()
{
    if (trap)
        trap->Close();
}

void TrapPoint::PathPlay()
{
    PathKill();
    if (!path.empty())
        way_ = Start(Travel());
}

Routine TrapPoint::Travel()
{
    do {
        if (trap)
            trap->ResetLocalPos();
        for (const glm::vec3& corner : path) {
            while (trap && glm::distance(trap->transform->position, corner) > 0.01f) {
                const glm::vec3 way = corner - trap->transform->position;
                const float step = std::min(glm::length(way), speed * world.clock.StepLength());
                trap->transform->position += glm::normalize(way) * step;
                co_await PhysicsStep();
            }
        }
        co_await NextFrame();
    } while (loop && trap);
    TrapClose();
}

void TrapController::OnStart()
{
    if (!M_Utility::isNotNetGameOrIsServer())
        return;
    points_ = object->FindAll<TrapPoint>();
    const Ptr<FightRoleVo> data
        = enemyId > 0 ? GameInfo::GetEnemyFightData(enemyId, std::max(1, GameInfo::Started().battleLv), -1, "enemy") : nullptr;
    for (const Ref<TrapPoint>& point : points_) {
        if (templates.Has(templet))
            point->Init(templates.Make(templet, world, point->object), data, OverrideUpdate);
    }
    if (AutoPlay)
        Enter();
    SpawnManager::Get().AddTrapController(*this);
}

void TrapController::OnFrame()
{
    for (const Ref<TrapPoint>& point : points_) {
        if (OverrideUpdate && point && point->trap)
            point->trap->DoUpdate(world.clock.Delta());
    }
}

void TrapController::OnDestroy()
{
    if (SpawnManager::IsValid())
        SpawnManager::I()->RemoveTrapController(*this);
}

void TrapController::Enter()
{
    for (const Ref<TrapPoint>& point : points_) {
        point->TrapOpen();
        point->PathPlay();
    }
}

void TrapController::Exit()
{
    for (const Ref<TrapPoint>& point : points_) {
        if (CloseOnExit && point)
            point->TrapClose();
    }
}

void TrapController::Close()
{
    for (const Ref<TrapPoint>& point : points_) {
        if (point) {
            point->TrapClose();
            point->PathKill();
        }
    }
}

}
