#include "battle/actors/things/trap.h"

#include "battle/actors/hits/hiteffects.h"
#include "battle/actors/hits/hitpass.h"
#include "battle/actors/hits/projectilemove.h"
#include "battle/actors/things/falling.h"
#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/moves/moveinfo.h"
#include "battle/fighter/moves/movesetdata.h"
#include "battle/flow/gameinfo.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/ingamemanager.h"
#include "battle/net/templetpool.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/scene/layermask.h"
#include "platform/bodies/space.h"
#include "platform/stage/lights.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

DESCRIBE(M::Battle::BaseTrap, stageObjectTag, isActive, autoExecute, executeAttack, excuteOnActive, attackInterval, attackMove, stateAttack,
    damageLevel, enemyId, overrideUpdate, trapParticle)
DESCRIBE(M::Battle::TrapPoint, execute, loop, speed, path)
DESCRIBE(M::Battle::TrapController, TrapIndex, templet, enemyId, AutoPlay, OverrideUpdate, CloseOnExit)
REMOTE(M::Battle::BaseTrap, RumqRPC_PlayAnimation, Owner, std::string)
REMOTE(M::Battle::TrapPoint, RumqRPC_SetTrapParent, Master, int32_t, int32_t)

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

/// Gives the trap its side and its combat values, and opens it if it opens by itself.
void BaseTrap::OnStart()
{
    SetTag(stageObjectTag);
    Breakable::OnStart();
    SpawnManager::Get().AddTrap(*this);
    if (!characterInfo) { // without values of its own, the trap uses those of an enemy in the tables
        characterInfo = New<CharacterInfo>();
        // -1: it belongs to no spawner
        characterInfo->fightRoleVo = enemyId > 0 ? GameInfo::GetEnemyFightData(enemyId, damageLevel, /*spawnIndex=*/-1, "enemy") : nullptr;
    }
    if (trapParticle)
        trapParticle->Active(false);
    if (object->Find<bodies::FreeBody>()) {
        trapRigidBody_ = FallingBody(*object);
        trapRigidBody_->Enabled(false);
    }
    if (autoExecute)
        Open();
}

void BaseTrap::Open()
{
    isActive = true;
    nextAttackTime_ = excuteOnActive ? 0 : attackTime_ + attackInterval;
    if (trapRigidBody_)
        trapRigidBody_->Enabled(M_Utility::isNotNetGameOrIsServer());
}

void BaseTrap::ResetLocalPos()
{
    transform->position = glm::vec3(0);
    if (trapRigidBody_)
        trapRigidBody_->velocity = glm::vec3(0);
}

void BaseTrap::Close()
{
    if (!isActivated())
        return;
    isActivated(false);
    KillCurrentMove();
    Tell(stateIdle);
}

/// Plays an animation state on all machines of the room, whichever of them controls the trap.
void BaseTrap::Tell(const std::string& state)
{
    const Ref<RoomView> view = M_Utility::isNetGame ? View() : nullptr;
    room::Everywhere(view && view->Id() > 0 ? view.Get() : nullptr, room::To::All, *this, &BaseTrap::RumqRPC_PlayAnimation, state);
}

void BaseTrap::OnStep()
{
    if (!M_Utility::isNotNetGameOrIsServer())
        return;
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
    animeTime_ += seconds * float(world.clock.StepLength() > 0 ? 1 / world.clock.StepLength() : 30); // one frame per physics step
    if (curMove_)
        ReadMove();
}

// The trap's moves

void BaseTrap::RumqRPC_PlayAnimation(std::string state)
{
    if (state == stateDied)
        return Breakable::ShowBroken();
    Play(state);
    if (state == stateAttack)
        SetParticles();
}

/// Shows the effects of the attack, from their beginning.
void BaseTrap::SetParticles()
{
    if (!trapParticle)
        return;
    trapParticle->Active(true);
    for (const Ref<stage::Lights>& lights : trapParticle->FindAll<stage::Lights>())
        lights->Show(lights->effect);
}

/// Starts the trap's attack, even if the last one is still running.
void BaseTrap::DoAttack()
{
    const Ptr<const MoveInfo> move = moveInfos.Get(attackMove);
    if (!move)
        return;
    storedMove_ = nullptr;
    KillCurrentMove();
    SetMove(move->Allocate());
    Tell(stateAttack);
}

/// Makes this the trap's current move, with the data of its skill from the tables.
void BaseTrap::SetMove(Ptr<MoveInfo> move)
{
    curMove_ = std::move(move);
    curMove_->fightRoleVo = fightRoleVo();
    const Ptr<SkillData>* skill = fightRoleVo() ? fightRoleVo()->skills.Find(curMove_->CurrentDataID1()) : nullptr;
    if (skill)
        curMove_->skillData = *skill;
    currentMoveName(curMove_->moveName);
    animeTime_ = 0;
    ShowBody();
}

/// Shows or hides the parts of the trap's body as the move says for its first frame.
void BaseTrap::ShowBody()
{
    for (const HitBox& box : hitBoxesScript->hitBoxes) {
        bool isShown = box.defaultVisibility;
        for (BodyPartVisibilityChange& change : curMove_->bodyPartVisibilityChanges) {
            if (change.castingFrame == 0 && change.bodyPart == box.bodyPart) {
                isShown = change.visible;
                change.casted = true;
            }
        }
        hitBoxesScript->ShowBodyPart(box.bodyPart, isShown);
    }
}

// Nobody presses a button for a trap, so only moves that start without one count.
Ptr<MoveInfo> BaseTrap::GetNextMove() const
{
    for (const FrameLink& link : curMove_->frameLinks) {
        if (!link.cancelable && !link.counterCancelable)
            continue;
        for (const std::string& name : link.linkableMoves) {
            const Ptr<const MoveInfo> next = moveInfos.Get(name);
            if (next && (next->buttonExecution.empty() || link.ignoreInputs))
                return next->Allocate();
        }
    }
    return nullptr;
}

/// Begins the stored next move if a link to it is open. As a trap has no input, only links that ignore the player's conditions count, and
/// only if the battle's rules let moves follow by links alone.
void BaseTrap::ResolveMove()
{
    if (!curMove_)
        return;
    if (!storedMove_)
        storedMove_ = GetNextMove();
    if (!storedMove_ || !curMove_->cancelable() || MoveInfo::IsInCancelableFrame(curMove_.get())
        || Ostrel::config->executionBufferType != Enums::ExecutionBufferType::OnlyMoveLinks)
        return;
    bool isOpen = false, ignoresConditions = false;
    for (const FrameLink& link : curMove_->frameLinks) {
        if (std::ranges::find(link.linkableMoves, storedMove_->moveName) == link.linkableMoves.end())
            continue;
        isOpen |= link.cancelable || link.counterCancelable;
        ignoresConditions |= link.ignorePlayerConditions;
        if (isOpen)
            storedMove_->overrideStartupFrame = link.nextMoveStartupFrame - 1;
    }
    if (!isOpen || !ignoresConditions)
        return;
    KillCurrentMove();
    SetMove(std::exchange(storedMove_, nullptr));
    Play(stateAttack); // restarts the effects, too, as they belong to the whole attack
}

/// Plays the current frame of the trap's move: its projectiles, effects, sounds and hits.
void BaseTrap::ReadMove()
{
    const Ptr<MoveInfo> move = curMove_;
    move->currentFrame = int32_t(animeTime_);
    CastRecords(move);
    BattleUtility::OpenLinks(*move);
    if (!BattleUtility::ReadHits({ *this, hitBoxesScript.Get(), curMove_ }, move) || curMove_ != move)
        return;
    if (move->currentFrame >= move->totalFrames)
        KillCurrentMove();
}

/// Returns whether there is ground above the trap. Waves sink below it and return there, where nobody sees or hears them.
bool BaseTrap::IsSunk() const
{
    const bodies::Asked ground { .layers = { bodies::Layer(LayerMask::NameToLayer(ConstUtility::LayerGround)) } };
    return world.Get<bodies::Space>().Cast(bodies::Shape::Point(), transform->WorldPosition(), { 0, 100, 0 }, ground).has_value();
}

/// Starts the move's projectiles, effects and sounds whose frame has come, each only once.
void BaseTrap::CastRecords(const Ptr<MoveInfo>& move)
{
    const int32_t frame = move->currentFrame;
    for (Projectile& projectile : move->projectiles) {
        if (!std::exchange(projectile.firstCast, true))
            projectile.casted.assign(projectile.castingFrames.size(), false);
        for (size_t i = 0; i < projectile.casted.size(); ++i) {
            const bool mayLeave = BattleUtility::MeetsConditions(projectile, *move);
            if (projectile.casted[i] || frame < projectile.castingFrames[i] || !mayLeave || projectile.projectileTemplet.empty())
                continue;
            projectile.casted[i] = true;
            BattleUtility::Cast(*this, transform, projectile, move);
        }
    }
    for (MoveParticleEffect& effect : move->particleEffects) {
        if (frame >= effect.castingFrame && !effect.particleEffect.templet.empty() && !std::exchange(effect.casted, true))
            BattleUtility::CreateParticleEffect(*this, *move, effect);
    }
    for (SoundEffect& sound : move->soundEffects) {
        if (frame >= sound.castingFrame && !std::exchange(sound.casted, true) && !IsSunk())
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

// TrapPoint and TrapController: paths and groups of traps

Corner Corner::Read(std::string_view text)
{
    const std::vector<std::string> numbers = values::SplitAll(text, ' ');
    if (numbers.size() != 3)
        throw std::invalid_argument(fmt::format("'{}' is no corner, such as 0 0 8", text));
    return { values::ParseFloat(numbers[0]), values::ParseFloat(numbers[1]), values::ParseFloat(numbers[2]) };
}

void TrapPoint::Init(const Ref<GameObject>& made, const Ptr<FightRoleVo>& data, bool isDriven)
{
    const Ref<RoomView> view = made->Find<RoomView>(), own = object->Find<RoomView>();
    if (M_Utility::isNetGame && view && own)
        room::Everywhere(own.Get(), room::To(room::To::All).Buffered(), *this, &TrapPoint::RumqRPC_SetTrapParent, view->Id(), own->Id());
    else
        SetTrapParent(*made, *object);
    trap = made->Find<BaseTrap>();
    if (!trap)
        return;
    trap->characterInfo = New<CharacterInfo>();
    trap->characterInfo->fightRoleVo = data;
    trap->overrideUpdate = isDriven;
    trap->executeAttack = execute;
}

void TrapPoint::SetTrapParent(GameObject& made, const GameObject& parent)
{
    made.transform->Parent(parent.transform->object, Placement::KeepWorld);
    made.transform->position = glm::vec3(0);
}

void TrapPoint::RumqRPC_SetTrapParent(int32_t viewId, int32_t parentViewId)
{
    const Ref<RoomView> view = M_Utility::FindRoomnetView(viewId), parent = M_Utility::FindRoomnetView(parentViewId);
    if (view && parent)
        SetTrapParent(*view->object, *parent->object);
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
    if (!path.empty() && !way_.Running())
        way_ = Start(Travel());
}

/// Whether traps may move along their paths. They wait while heroes can't move yet.
static bool MayTravel() { return !InGameManager::IsValid() || (Ostrel::gameRunning && !Ostrel::config->lockInputs); }

/// Moves the trap along its path, repeatedly if `loop` is set, and closes it at the end.
Routine TrapPoint::Travel()
{
    do {
        if (trap)
            trap->ResetLocalPos();
        for (const glm::vec3& corner : path) {
            while (trap && glm::distance(trap->transform->position, corner) > 0.01f) {
                if (!MayTravel()) {
                    co_await PhysicsStep();
                    continue;
                }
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

/// Creates a trap at each point. In a room, only the master does so.
void TrapController::OnStart()
{
    if (!M_Utility::isNotNetGameOrIsServer())
        return;
    points_ = object->FindAll<TrapPoint>();
    const Ptr<FightRoleVo> data = enemyId > 0
        ? GameInfo::GetEnemyFightData(enemyId, std::max(1, GameInfo::Started().battleLv), /*spawnIndex=*/-1, "enemy")
        : nullptr;
    for (const Ref<TrapPoint>& point : points_) {
        const Ref<GameObject> made = NetWork::RoomnetTempletPool::MakeThing(
            world, templet, point->transform->WorldPosition(), glm::quat_cast(glm::mat3(point->transform->Matrix())));
        if (made)
            point->Init(made, data, OverrideUpdate);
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
