#include "battle/fighter/character.h"
#include "battle/fighter/moves/anmorphcontrol.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/ostrel.h"
#include "core/messagebus.h"

using M::Battle::BattleStageObject;
using M::Enums::PossibleStates, M::Enums::SubStates;

namespace M {

void ControlsScript::BeginDeath(Ref<BattleStageObject> killer, bool wasDead)
{
    const bool hasBegun = wasDead || diedTime == Now(); // a buff that the hit triggered may have killed the fighter in this step
    if (hasBegun && diedDestoryRoutine.Running())
        return; // further hits must not delay the removal of a dead fighter
    diedTime = Now();
    if (object->ActiveInScene()) {
        diedDestoryRoutine.Stop();
        diedDestoryRoutine = Start(DiedDestory(killer, wasDead));
    }
}

void ControlsScript::DoKill(Ref<BattleStageObject> killer)
{
    if (std::exchange(isDead, true))
        return;
    currentSubState = SubStates::Stunned;
    stunTime1 = 9999; // dead fighters stay stunned
    const BasicMoves& basic = *moves_->basicMoves;
    const bool isInFlight = !physics_->IsGrounded() && currentHit;
    const BasicMoveInfo& way = isInFlight ? basic.diedFromAirHit : basic.diedFromStanding;
    const bool isFalling = !physics_->IsGrounded() && !currentHit;
    const bool shows = isFalling || (!IsLying() && (!isInFlight || way.Exists()));
    BeginDeath(killer, /*wasDead=*/false);
    if (!shows)
        return;
    currentHitAnimation = way.name;
    KillCurrentMove();
    PlayBasicMove(way, { .clipName = way.name, .blendingTime = 0.1f, .replay = false });
}

/// Sends the message of the death, waits until the body lies still, and sends the message that the fighter is gone.
Routine ControlsScript::DiedDestory(Ref<BattleStageObject> killer, bool wasDead)
{
    bool isDied = character->IsDied();
    character->buff->BeforeDiedUpdate(*character, isDied);
    if (isDied && !wasDead) {
        Ostrel::FireOnCharacterDied(character, killer);
        MessageBus::SendMessage(ConstUtility::MESSAGECHARACTERSTARTDIED, StartDiedMessage { character, killer });
        character->DespawnAI();
    }
    co_await Seconds(0.1); // by then, a blow that throws the body has lifted it off the ground
    constexpr float longestFall = 6; // seconds; a body that never lands must not delay the end of the battle
    co_await Until([this, late = Now() + longestFall] { return physics_->IsGrounded() || Now() > late; });
    character->ignoreCollisionMass1 = true;
    character->isActivated(false);
    co_await Seconds(0.1); // by then, a body that has just landed has begun its animation
    co_await Until([this] {
        const AnimationData* playing = moves_->anmorphControl().GetCurrentAnimationData();
        return !playing || playing->normalizedTime >= 1;
    });
    constexpr float fading = 0.1f;
    const auto fade = [self = character](float solid) {
        if (self->object->ActiveInScene()) // otherwise it waits for its next life, in which it is seen again
            self->DoFlashingEffect(solid);
    };
    if (isDied && !character->DestroyEffect().empty()) // the effect takes the body's place
        world.tweens.Value(*character, 1, 0, fading, fade);
    co_await Seconds(fading);
    character->buff->AfterDiedUpdate(*character);
    if (!isDied) { // a buff has revived the fighter
        character->ignoreCollisionMass1 = false;
        character->isActivated(true);
        co_return;
    }
    MessageBus::SendMessage(ConstUtility::MESSAGECHARACTERENDDIED, Ref<BattleStageObject>(character));
    co_await NextFrame();
    Ostrel::FireOnCharacterDestroy(*character);
}

}
