#include "battle/fighter/character.h"

#include "battle/actors/hits/hitboxesscript.h"
#include "battle/ai/fightermind.h"
#include "battle/fighter/moves/anmorphcontrol.h"
#include "battle/fighter/moves/messages.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/hud/bloodinfo.h"
#include "battle/input/ostrelcontroller.h"
#include "battle/net/utility.h"
#include "core/delayedactions.h"
#include "core/fixedmirror.h"
#include "core/messagebus.h"
#include "platform/room/rooms.h"
#include "platform/stage/body.h"

DESCRIBE(M::Battle::Character, fighter, destroyEffect, isBuilding)
REMOTE(M::Battle::Character, RumqRPC_Initialize, Master)
REMOTE(M::Battle::Character, RumqRPC_ResetAI, Master)
REMOTE(M::Battle::Character, RumqRPC_ChangeAI, Master, std::string)
REMOTE(M::Battle::Character, RumqRPC_InitAI, Master, int32_t)
REMOTE(M::Battle::Character, RumqRPC_Jolt, Master, glm::vec3)
REMOTE(M::Battle::Character, RumqRPC_Halt, Master, float)

using M::Common::FixedMirrorManager, M::Common::TimeManager;

namespace M::Battle {

namespace {

constexpr std::string_view keys[] { "attack1", "attack2", "attack3", "attack4", "attack5", "attack6", "attack7", "attack8", "attack9",
    "attack10", "skill1", "skill2", "skill3", "skill4", "skill5", "skill6", "skill7", "skill8", "skill9", "skill10", "roll", "sleft",
    "sright" };
constexpr float pressTime = 0.1f; // seconds for which a behaviour tree taps a key

}

// Physics steps

AnmorphControl& Character::Clips() const { return MoveSetScript()->anmorphControl(); }

/// Whether this fighter has frozen time for all others.
bool Character::OwnsFreeze() const
{
    return FixedMirrorManager::isFixedMirror() && FixedMirrorManager::IsValid() && FixedMirrorManager::I()->Owner() == Ref<Object>(*object);
}

void Character::OnStep()
{
    if (!isInitialize || !characterInfo || OwnsFreeze())
        return;
    lastFixedTime = world.clock.StepNow();
    DoUpdate(float(world.clock.StepLength()), /*isFixedUpdate=*/true);
}

/// A fighter that has frozen time for all others is also updated in frames without a physics step.
void Character::OnFrame()
{
    if (!isInitialize || !characterInfo || !OwnsFreeze())
        return;
    if (lastFixedTime == world.clock.StepNow()) // the last physics step has already moved the fighter to this time
        lastFixedTime = -1;
    else
        DoUpdate(TimeManager::unscaledDeltaTime() * FixedMirrorManager::animationSpeed(), /*isFixedUpdate=*/false);
}

/// Updates the fighter's input, animation, moves and position, in this order. `seconds` is the time since the last update.
void Character::DoUpdate(float seconds, bool isFixedUpdate)
{
    if (ostrelController->isReady()) {
        ostrelController->DoFixedUpdate();
        ostrelController->DoInputInfoUpdate(seconds);
    }
    if (TimeManager::GamePause() || seconds <= 0)
        return;
    if (!freeze()) // so that a fighter frozen during an attack doesn't hit again
        ownTime_ += seconds;
    if (const Ref<stage::Body>& body = body_; body && isFixedUpdate)
        body->BeginStep();
    Clips().DoFixedUpdate(seconds);
    m_ctroScript->DoFixedUpdate(seconds);
    if (characterInfo && isLocalControl() && PhysicsScript()->actorController && !isBuilding)
        PhysicsScript()->actorController->DoUpdate(seconds, isFixedUpdate);
    if (const Ref<stage::Body>& body = body_; body && !isFixedUpdate)
        body->BeginStep(); // shows the figure at its new position without interpolation
}

/// Advances the animation, the current move and the position at once, without waiting for the next physics step.
void Character::UpdateImmediate(float seconds)
{
    Clips().DoFixedUpdate(seconds);
    m_ctroScript->ReadMove(m_ctroScript->currentMove);
    if (PhysicsScript()->actorController && !isBuilding)
        PhysicsScript()->actorController->DoUpdate(seconds, /*isFixedUpdate=*/false);
}

/// Requests a life bar if there is none yet, and takes the input of this frame.
void Character::OnAfterFrame()
{
    BattleStageObject::OnAfterFrame();
    if (!isInitialize || !characterInfo)
        return;
    if (!IsDied() && !bloodInfo)
        InitBloodInfo();
    if (ostrelController->isReady())
        ostrelController->DoUpdate();
    keyStateDict.Looked(); // applies the next queued change of each key
}

/// Requests a life bar. Called in each frame until there is one.
void Character::InitBloodInfo()
{
    const Ref<GameObject> over = transform->Find("bloodTr");
    MessageBus::SendMessage(
        ConstUtility::MESSAGEBLOODCREATE, com::Oxbrel::Messages::CreateBloodMessage { *this, over ? over->transform : nullptr }, *this);
}

/// Removes the fighter's life bar and releases its controls when it leaves the field.
void Character::OnDisable()
{
    BattleStageObject::OnDisable();
    if (const Ref<Component> bar = std::exchange(bloodInfo, nullptr); bar && bar->object->Active()) {
        if (auto* held = dynamic_cast<Common::IBloodInfo*>(bar.Get()))
            held->Despawn();
    }
    SetAllKeyState(false);
    horizontalDirection.z = verticalDirection = 0;
}

// Controls

float Character::GetAxis(std::string_view name) const
{
    return name == "horizontalFB" ? horizontalDirection.z
        : name == "horizontalLR"  ? horizontalDirection.x
        : name == "rotate"        ? rotateDirection
                                  : 0;
}

/// Whether a direction of the stick or a key is pressed.
bool Character::GetButton(std::string_view name) const
{
    if (name == "forward")
        return horizontalDirection.z > 0;
    if (name == "back")
        return horizontalDirection.z < 0;
    if (name == "right" || name == "left")
        return false;
    if (name == "up")
        return verticalDirection > 0;
    if (name == "down")
        return true; // a stick can't point down, so conditions that require "down" are always met
    return keyStateDict.IsOn(name);
}

void Character::SetKeyState(std::string_view key, bool isDown) { keyStateDict.Set(key, isDown); }

void Character::SetAllKeyState(bool isDown)
{
    keyStateDict.Clear();
    for (const std::string_view key : isDown ? std::span(keys) : std::span<const std::string_view>())
        SetKeyState(key, true);
}

void Character::ResetAxis()
{
    horizontalDirection = glm::vec3(0);
    verticalDirection = rotateDirection = 0;
}

bool Character::attactAutoRotateToTarger() const
{
    const Ptr<room::Player> owner = netOwnerID() > 0 ? world.Get<Rooms>().Find(netOwnerID()) : nullptr;
    return M_Utility::IsRobot(owner)
        || M_Utility::GetNetPlayerProperties(owner, ConstUtility::NETPLAYER_ATTACKROTATETOTARGET, m_attactAutoRotateToTarger);
}

void Character::attactAutoRotateToTarger(bool turns)
{
    m_attactAutoRotateToTarger = turns;
    if (const Ptr<room::Player> owner = netOwnerID() > 0 ? world.Get<Rooms>().Find(netOwnerID()) : nullptr)
        M_Utility::SetNetPlayerProperties(owner, { { ConstUtility::NETPLAYER_ATTACKROTATETOTARGET, turns } });
}

void Character::ResetInput()
{
    ResetAxis();
    SetAllKeyState(false);
    if (ostrelController)
        ostrelController->ResetInput();
}

bool Character::InvokeAttackMultiple(const std::vector<std::string>& pressed, bool isDown, bool isDelay)
{
    if (IsDied())
        return false;
    ResetAxis();
    // releases only keys that the tree has pressed, as the player may hold others
    for (const std::string& key : std::exchange(mindKeys_, pressed))
        SetKeyState(key, false);
    for (const std::string& key : pressed)
        SetKeyState(key, isDown);
    if (isDelay) {
        M::Common::DelayActionManager::I()->DelayAction(Action<>([self = Ref<Character>(*this), pressed] {
            for (const std::string& key : self ? pressed : std::vector<std::string>())
                self->SetKeyState(key, false);
        }),
            pressTime);
    }
    return true;
}

// Behaviour tree

FighterMind* Character::AiContrl() const { return object->Find<FighterMind>().Get(); }

void Character::InitAI(const std::string& tree) { FighterMind::Of(*object)->Init(tree); }

void Character::ChangeAI(const std::string& tree)
{
    if (FighterMind* mind = AiContrl())
        mind->ChangeAI(tree);
}

void Character::ResetAI()
{
    if (FighterMind* mind = AiContrl())
        mind->ResetAI();
}

void Character::StopAI()
{
    if (FighterMind* mind = AiContrl())
        mind->StopAI();
}

void Character::DespawnAI()
{
    if (FighterMind* mind = AiContrl())
        mind->DespawnAI();
}

// Moves that the story plays

/// Begins one of these moves. If a new move has begun, its first step is played at once.
void Character::Perform(void (M::ControlsScript::*begin)())
{
    const Ptr<MoveInfo> before = m_ctroScript->currentMove;
    (*m_ctroScript.*begin)();
    if (m_ctroScript->currentMove && m_ctroScript->currentMove != before)
        UpdateImmediate(float(world.clock.StepLength()));
}

void Character::SetMoveToIntro()
{
    if (MoveSetScript()->intro)
        Perform(&M::ControlsScript::SetMoveToIntro);
    else
        m_ctroScript->introPlayed = true;
}

// Values

float Character::GetHpPercent() const
{
    return !characterInfo || LifePoints() <= 0 || IsDied() ? 0 : std::clamp(OwnLife() / LifePoints(), 0.f, 1.f);
}

float Character::ShownLife() const
{
    return !characterInfo || LifePoints() <= 0 || IsDied() ? 0 : std::clamp(CurrentLifePoints() / LifePoints(), 0.f, 1.f);
}

void Character::CopyProperty(const Character& other)
{
    OwnLife(std::min(other.OwnLife(), other.LifePoints()));
    CurrentGaugePoints(other.CurrentGaugePoints());
    CurrentRagePoint(other.CurrentRagePoint());
}

void Character::IsDied(bool value)
{
    if (m_ctroScript)
        m_ctroScript->isDead = value;
}

void Character::currentSubState(Enums::SubStates value)
{
    if (m_ctroScript)
        m_ctroScript->currentSubState = value;
}

glm::vec3 Character::GetPosition(Enums::BodyPart part) const
{
    return HitBoxes() ? HitBoxes()->GetPosition(part) : transform->WorldPosition();
}

Ref<Transform> Character::GetTransform(Enums::BodyPart part) const { return HitBoxes() ? HitBoxes()->GetTransform(part) : nullptr; }

float Character::BodyRadius() const
{
    return m_ctroScript && PhysicsScript() && PhysicsScript()->actorController ? PhysicsScript()->actorController->CharacterRadius()
                                                                               : BattleStageObject::BodyRadius();
}

// Hits that the fighter takes

void Character::GetHit(Ref<StageObject> from, const HitData& data)
{
    if (IsOwn())
        m_ctroScript->GetHit(from, data);
}

void Character::GetHitBlocking(Ref<StageObject> from, const HitData& data)
{
    if (IsOwn())
        m_ctroScript->GetHitBlocking(from, data);
}

void Character::GetHitParry(Ref<StageObject> from, const HitData& data)
{
    if (IsOwn())
        m_ctroScript->GetHitParry(from, data);
}

void Character::RumqRPC_Jolt(const glm::vec3& way)
{
    if (body_)
        body_->Jolt(way);
}

void Character::RumqRPC_Halt(float seconds)
{
    if (body_)
        body_->Halt(seconds);
}

void Character::CheckBlocking(bool flag)
{
    if (IsOwn())
        m_ctroScript->CheckBlocking(flag);
}

void Character::DoKill(Ref<StageObject> killer)
{
    if (IsOwn())
        m_ctroScript->DoKill(dynamic_cast<BattleStageObject*>(killer.Get()));
}

/// Changes the fighter's energy, if this machine controls it.
void Character::AddGauge(float gain)
{
    if (IsOwn())
        m_ctroScript->AddGauge(gain);
}

void Character::AddRage(float gain)
{
    if (IsOwn())
        m_ctroScript->AddRage(gain);
}

// Moves of the fighter

Ptr<MoveInfo> Character::GetMove(std::string_view name) const
{
    return m_ctroScript && MoveSetScript() ? MoveSetScript()->GetMove(name) : nullptr;
}

void Character::CastMove(Ptr<MoveInfo> move, bool overrideCurrentMove, bool forceGrounded, bool castWarning)
{
    m_ctroScript->CastMove(move, overrideCurrentMove, forceGrounded, castWarning);
}

bool Character::HasEnoughCD(std::string_view name) const { return MoveSetScript() && MoveSetScript()->HasEnoughCD(name); }
bool Character::HasEnoughTimes(std::string_view name) const { return MoveSetScript() && MoveSetScript()->HasEnoughTimes(name); }

bool Character::ValidateMoveExecution(std::string_view name)
{
    const Ptr<MoveInfo> move = GetMove(name);
    return move && ValidateMoveExecution(move.get(), GetAttackTarget());
}

bool Character::ValidateMoveExecution(const MoveInfo* move, const Ref<StageObject>& target)
{
    return MoveSetScript() && MoveSetScript()->ValidateMoveExecution(move, target);
}

bool Character::ValidadeConditionRequiredMoveInfo(const PlayerConditions& conditions, CharacterInfo* info)
{
    return MoveSetScript() && MoveSetScript()->ValidadeConditionRequiredMoveInfo(conditions, info);
}

/// Sets the opacity of the fighter's figure, from 0 to 1.
void Character::DoFlashingEffect(float alpha)
{
    if (body_)
        body_->solid = alpha;
}

}
