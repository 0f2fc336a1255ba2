#include "battle/fighter/moves/movesetscript.h"

#include "battle/actors/stageobject.h"
#include "battle/fighter/characterinfo.h"
#include "battle/fighter/controls/controlsscript.h"
#include "battle/fighter/ostrel.h"
#include "data/fights/fightrolevo.h"
#include "data/skills/records.h"

#include "platform/world.h"

// The part of MoveSetScript that determines which moves can start now.

namespace M {

using BaseClass::StageObject;
using Enums::AirRecoveryType, Enums::BlockType, Enums::ButtonPress, Enums::ParryType, Enums::PossibleStates, Enums::SubStates;
using MoveChoice::Input;

namespace {

bool IsInTheAir(PossibleStates state) { return state >= PossibleStates::StraightJump && state <= PossibleStates::BackJump; }

}

// Moves started by buttons

void MoveSetScript::ClearLastButtonSequence()
{
    lastButtonPresses_.clear();
    lastTimePress_ = 0;
}

/// Adds a press to the history. A held button is added in every step. Releases after a short tap are left out.
void MoveSetScript::Record(ButtonPress button, float charge, Input inputState)
{
    constexpr size_t most = 1000;
    lastTimePress_ = world.clock.StepNow();
    if (inputState == Input::Up && charge <= Info().executionTiming)
        return;
    if (lastButtonPresses_.size() >= most)
        lastButtonPresses_.erase(lastButtonPresses_.begin(), lastButtonPresses_.begin() + most / 2);
    lastButtonPresses_.push_back({ button, charge });
}

Ptr<MoveInfo> MoveSetScript::GetMove(
    const std::vector<ButtonPress>& buttonPress, float charge, const Ptr<MoveInfo>& currentMove, Input inputState, bool forceExecution)
{
    if (buttonPress.empty())
        return nullptr;
    if (world.clock.StepNow() - lastTimePress_ > Info().executionTiming)
        ClearLastButtonSequence();
    else if (const auto found = FirstMove(buttonPress, currentMove, inputState, MoveChoice::FitsSequence, /*forceExecution=*/false))
        return found;
    if (!forceExecution)
        Record(buttonPress[0], charge, inputState);
    return FirstMove(buttonPress, currentMove, inputState, MoveChoice::FitsHold, forceExecution);
}

Ptr<MoveInfo> MoveSetScript::GetMoveAgain(ButtonPress button, const Ptr<MoveInfo>& currentMove) const
{
    // FitsHold, as the press must not complete a sequence twice
    return FirstMove({ button }, currentMove, Input::Down, MoveChoice::FitsHold, /*forceExecution=*/false);
}

/// Returns the first move that these buttons start and that the fighter may perform now, or null. `fits` tests the history of presses.
Ptr<MoveInfo> MoveSetScript::FirstMove(
    const std::vector<ButtonPress>& buttonPress, const Ptr<MoveInfo>& currentMove, Input inputState, Fits& fits, bool forceExecution) const
{
    for (const Ptr<MoveInfo>& move : moves) {
        const bool isWanted = MoveChoice::Takes(*move, inputState) && MoveChoice::FitsButtons(*move, buttonPress)
            && fits(*move, lastButtonPresses_, inputState);
        if (!isWanted || !MayStart(*move, currentMove.get()))
            continue;
        if (const auto& stored = ctroScript_->storedMove; stored && stored->moveName == move->moveName)
            return stored;
        if (MayFollow(*move, currentMove.get(), forceExecution))
            return InstantiateMove(currentMove, move);
    }
    return nullptr;
}

/// Whether the fighter has the energy for the move, and all conditions for both fighters are met.
bool MoveSetScript::MayStart(const MoveInfo& move, const MoveInfo* currentMove) const
{
    if (!IsAffordable(move) || !Follows(move, currentMove))
        return false;
    if (ctroScript_->isAirRecovering && ctroScript_->airRecoveryType == AirRecoveryType::CantMove)
        return false;
    const bool isFreeOfConditions
        = !MoveInfo::IsInCancelableFrame(currentMove) && SearchMove(move.moveName, currentMove->frameLinks, /*ignoreConditions=*/true);
    return isFreeOfConditions || MeetsConditions(move, own_->GetCurrentLockTarget(), /*bypassCrouchStance=*/false);
}

/// Whether the move may replace the running one, and the fighter may start another move in the air.
bool MoveSetScript::MayFollow(const MoveInfo& move, const MoveInfo* currentMove, bool forceExecution) const
{
    const bool isAnyTime = forceExecution || Ostrel::config->executionBufferType == Enums::ExecutionBufferType::AnyMove;
    if (!isAnyTime && !MoveInfo::IsInCancelableFrame(currentMove)
        && !SearchMove(move.moveName, currentMove->frameLinks, currentMove->currentFrame))
        return false;
    return !IsInTheAir(ctroScript_->currentState) || totalAirMoves < Info().possibleAirMoves;
}

Ptr<MoveInfo> MoveSetScript::GetNextMove(const Ptr<MoveInfo>& currentMove) const
{
    for (const FrameLink& link : currentMove->frameLinks) {
        if (!link.cancelable && !link.counterCancelable)
            continue;
        for (const std::string& name : link.linkableMoves) {
            const Ptr<MoveInfo> next = GetMove(name);
            if (IsValidMove(next.get()) && (next->buttonExecution.empty() || link.ignoreInputs))
                return InstantiateMove(currentMove, next);
        }
    }
    return nullptr;
}

// Moves started by behaviour trees and other code

bool MoveSetScript::ValidateMoveExecution(const MoveInfo* move, const Ref<StageObject>& opponent) const
{
    const MoveInfo* current = ctroScript_->currentMove.get();
    return CanBeAskedFor(move, opponent) && (MoveInfo::IsInCancelableFrame(current) || SearchMove(move->moveName, current->frameLinks));
}

bool MoveSetScript::ValidateMoveExecutionAI(const MoveInfo* move, const Ref<StageObject>& opponent) const
{
    const MoveInfo* current = ctroScript_->currentMove.get();
    return CanBeAskedFor(move, opponent)
        && (MoveInfo::IsInCancelableFrame(current) || SearchMove(move->moveName, current->frameLinks, current->currentFrame));
}

/// Whether the fighter could perform the move if no other one were running.
bool MoveSetScript::CanBeAskedFor(const MoveInfo* move, const Ref<StageObject>& opponent) const
{
    return move && IsAffordable(*move) && MeetsConditions(*move, opponent, /*bypassCrouchStance=*/true)
        && Follows(*move, ctroScript_->currentMove.get());
}

// Conditions

/// Whether the move isn't disabled or forbidden by a buff, its cooldown is over, and the fighter has enough energy and stored uses.
bool MoveSetScript::IsAffordable(const MoveInfo& move) const
{
    const Buff::BuffValues& buffs = Info().Buffs();
    if (!IsValidMove(move.moveName) || (move.isAttack() && !buffs.canNormalAttack)
        || ((move.isSkill() || move.isDodge()) && !buffs.canUseSkill))
        return false;
    return HasEnoughCD(move.moveName) && HasEnoughGauge(&move) && HasEnoughTimes(move.moveName);
}

/// Whether the running move is one of those that this move must follow, if it must follow any.
bool MoveSetScript::Follows(const MoveInfo& move, const MoveInfo* currentMove) const
{
    return move.previousMoves.empty() || (currentMove && SearchMove(currentMove->moveName, move.previousMoves));
}

/// Whether the move's conditions for the fighter and, if there is one, for its target are met.
bool MoveSetScript::MeetsConditions(const MoveInfo& move, const Ref<StageObject>& target, bool bypassCrouchStance) const
{
    const PlayerConditions &own = move.selfConditions, &others = move.opponentConditions;
    if ((own.requiredTarget && !target) || !ValidadeConditionRequiredMoveInfo(own, &Info()))
        return false;
    if (!ValidateMoveStances(own, *own_, bypassCrouchStance) || !ValidadeBasicMove(own, *own_))
        return false;
    return !target || (ValidateMoveStances(others, *target) && ValidadeBasicMove(others, *target));
}

namespace {

bool IsWithin(float share, int32_t begin, int32_t end) { return share >= float(begin) / 100 && share <= float(end) / 100; }

/// Whether the fighter stands or moves in a way that the condition allows.
bool MovesAs(const PossibleMoveStates& wanted, SubStates state)
{
    return (wanted.standBy || state != SubStates::Resting) && (wanted.movingBack || state != SubStates::MovingBack)
        && (wanted.movingForward || state != SubStates::MovingForward);
}

/// Whether the fighter is in the state that a move requires.
bool IsIn(const PossibleMoveStates& wanted, const StageObject& object, bool bypassCrouchStance)
{
    const PossibleStates state = object.currentState();
    const SubStates subState = object.currentSubState();
    if (wanted.possibleState != state && !(bypassCrouchStance && state == PossibleStates::Stand))
        return false;
    if (!IsWithin(object.NormalizedDistance(), wanted.proximityRangeBegins, wanted.proximityRangeEnds))
        return false;
    const bool isStill = !object.currentMove(); // during a move, the substate Resting doesn't mean standing by
    if (state == PossibleStates::Stand && (isStill || subState != SubStates::Resting) && !MovesAs(wanted, subState))
        return false;
    if (IsInTheAir(state) && !IsWithin(object.NormalizedJumpArc(), wanted.jumpArcBegins, wanted.jumpArcEnds))
        return false;
    if (!wanted.blocking && (subState == SubStates::Blocking || object.isBlocking()))
        return false;
    const bool isDown = wanted.possibleState == PossibleStates::Down || wanted.possibleState == PossibleStates::StandUp;
    return wanted.stunned || isDown || subState != SubStates::Stunned;
}

}

bool MoveSetScript::ValidateMoveStances(const PlayerConditions& conditions, const StageObject& object, bool bypassCrouchStance) const
{
    const auto& wanted = conditions.possibleMoveStates;
    return wanted.empty()
        || std::ranges::any_of(wanted, [&](const PossibleMoveStates& each) { return IsIn(each, object, bypassCrouchStance); });
}

bool MoveSetScript::ValidadeBasicMove(const PlayerConditions& conditions, const StageObject& object) const
{
    const auto& allowed = conditions.basicMoveLimitation;
    return allowed.empty() || std::ranges::find(allowed, object.CurrentBasicMove()) != allowed.end();
}

bool MoveSetScript::ValidadeConditionRequiredMoveInfo(const PlayerConditions& conditions, CharacterInfo* cInfo) const
{
    return std::ranges::all_of(
        conditions.requiredMoveInfo, [&](const PlayerConditionsRequiredMoveInfo& each) { return each.IsValidade(cInfo); });
}

// Links

bool MoveSetScript::SearchMove(std::string_view moveName, const std::vector<FrameLink>& frameLinks, bool ignoreConditions) const
{
    return std::ranges::any_of(frameLinks, [&](const FrameLink& link) {
        return link.cancelable && (!ignoreConditions || link.ignorePlayerConditions) && SearchMove(moveName, link.linkableMoves);
    });
}

bool MoveSetScript::SearchMove(std::string_view moveName, const std::vector<FrameLink>& frameLinks, int32_t currentFrame) const
{
    return std::ranges::any_of(frameLinks, [&](const FrameLink& link) {
        const int32_t begin = link.activeFramesBegin - (link.allowBuffer ? Ostrel::config->executionBufferTime : 0);
        return begin <= currentFrame && currentFrame <= link.activeFramesEnd && SearchMove(moveName, link.linkableMoves);
    });
}

bool MoveSetScript::SearchMove(std::string_view moveName, const std::vector<std::string>& names) const
{
    return IsValidMove(moveName) && std::ranges::find(names, moveName) != names.end();
}

// Energy, cooldowns and buttons

bool MoveSetScript::HasEnoughGauge(const MoveInfo* move) const
{
    if (!move)
        return false;
    const CharacterInfo& info = Info();
    if (!info.fightRoleVo || info.fightRoleVo->IgnoreGauge)
        return true;
    int32_t price = move->gaugeUsage;
    const std::string skill = move->ignoreSqlMp ? "" : move->CurrentDataID1();
    if (const auto* known = skill.empty() ? nullptr : info.fightRoleVo->skills.Find(skill)) {
        if (!(*known)->us)
            return true;
        price = (*known)->us->Cost();
    }
    return info.currentGaugePoints() >= float(info.GetMoveGaugeUsage(price));
}

bool MoveSetScript::HasEnoughCD(std::string_view moveName) const { return std::abs(Info().GetLaveCD(std::string(moveName))) < 1e-6f; }
bool MoveSetScript::HasEnoughTimes(std::string_view moveName) const { return Info().GetCurrentMoveTimes(std::string(moveName)) > 0; }

namespace {

/// Whether a setting, such as HoldButton3, stands for this button. Both enumerations list the buttons 1 to 12 in the same order.
template <class Type>
bool IsButton(Type setting, Type first, ButtonPress button)
{
    const int32_t place = int32_t(button) - int32_t(ButtonPress::Button1);
    return place >= 0 && place < 12 && int32_t(setting) == int32_t(first) + place;
}

}

bool MoveSetScript::CompareBlockButtons(ButtonPress button)
{
    return IsButton(Ostrel::config->blockOptions.blockType, BlockType::HoldButton1, button);
}

bool MoveSetScript::CompareParryButtons(ButtonPress button)
{
    return IsButton(Ostrel::config->blockOptions.parryType, ParryType::TapButton1, button);
}

}
