#include "battle/hud/selecttargetinfo.h"

#include "battle/fighter/character.h"
#include "battle/flow/gameinfo.h"
#include "battle/hud/slidervalues.h"
#include "core/constutility.h"
#include "core/delayedactions.h"
#include "data/fights/fightrolevo.h"

DESCRIBE(M::Battle::Controller::SelectInfo, hpValueBar, hpText, recover)
DESCRIBE(M::Battle::Controller::SelectTargetInfoController, duration, nameText, normal, lieutenantGeneral, boss)

using M::Common::DelayActionManager;

namespace M::Battle::Controller {

void SelectInfo::ShowTarget(BattleStageObject& target)
{
    if (target_ == Ref<BattleStageObject>(target) && fullLife_ == target.LifePoints())
        return;
    target_ = target;
    fullLife_ = target.LifePoints();
    const Ptr<FightRoleVo> data = target.fightRoleVo();
    hpValueBar->Init(fullLife_, data ? data->hpNum : 5); // number of layers
}

void SelectInfo::ShowValues(BattleStageObject& target)
{
    hpValueBar->SetValue(target.CurrentLifePoints(), true); // true: lost life stays white for a moment
    hpText->text = fmt::format("{}/{}", int64_t(target.CurrentLifePoints()), int64_t(target.LifePoints()));
    const bool isLeader = target.object->tag == ConstUtility::TagBoss || !target.characterInfo->militaryRank.empty();
    const bool hasGauge = isLeader && target.characterInfo->HitRecover() > 0;
    recover->object->Active(hasGauge);
    if (hasGauge)
        recover->Show(target);
}

/// Sets the hero whose target the panel shows. The panel has a fixed place, so it ignores the other parameters.
void SelectTargetInfoController::SetFollowTransform(
    const Ref<Character>& owner, const Ref<Widget>& /*parent*/, const Ref<Transform>& /*worldTr*/)
{
    _owner = owner;
    isShow = true;
}

void SelectTargetInfoController::targetStateObject(const Ref<BattleStageObject>& target)
{
    if (target) {
        isShow = true;
        isDestroy = false;
        DelayActionManager::I()->RemoveDelayAction(DelayId, /*unscaledTime=*/false);
    }
    m_targetStateObject = target;
}

/// Hides the panel. Called some seconds after the last hit.
void SelectTargetInfoController::Forget()
{
    m_targetStateObject = nullptr;
    Own().alpha = 0;
}

/// Shows only this design of the panel.
void SelectTargetInfoController::ShowLook(const Ref<SelectInfo>& look)
{
    for (const Ref<SelectInfo>& each : { normal, lieutenantGeneral, boss })
        each->object->Active(each == look);
}

/// Returns the target's name.
std::string SelectTargetInfoController::Caption() const
{
    const Ptr<FightRoleVo> data = m_targetStateObject->fightRoleVo();
    return data ? data->nameInfo : m_targetStateObject->characterInfo->characterName;
}

namespace {

/// Whether the target's life is always visible elsewhere, on a panel or in a large bar.
bool AlwaysShowsLife(const BattleStageObject& target)
{
    using enum FightStartTypeEnum;
    const auto* fighter = dynamic_cast<const Character*>(&target);
    const Ptr<FightStartType>& mode = GameInfo::fightSType;
    return (fighter && PlaceOfLife(*fighter) != LifePlace::OverHead)
        || (mode && (mode->Is(Arena) || mode->Is(Ladder) || mode->Is(Rank))); // in these modes, each opponent has a panel
}

}

/// Shows name and life of the player's target for a while, in a layout that depends on its rank. `isDestroy` is true once the timer has
/// been started that hides the panel.
void SelectTargetInfoController::UpdatePosition()
{
    const Ref<BattleStageObject> target = m_targetStateObject;
    if (!target || !target->characterInfo || AlwaysShowsLife(*target)) {
        Own().alpha = 0;
        isDestroy = true;
        return;
    }
    const bool isBoss = target->object->tag == ConstUtility::TagBoss;
    const Ref<SelectInfo> look = isBoss ? boss : target->characterInfo->militaryRank.empty() ? normal : lieutenantGeneral;
    look->ShowTarget(*target);
    ShowLook(look);
    nameText->text = Escaped(Caption());
    look->ShowValues(*target);
    if (std::exchange(isShow, false))
        Own().alpha = 1;
    if (!_owner || target->IsDied())
        Own().alpha = 0;
    else if (!isDestroy)
        DelayActionManager::I()->DelayAction(DelayId, { *this, &SelectTargetInfoController::Forget }, duration, /*unscaledTime=*/false);
    isDestroy = true;
}

void SelectTargetInfoController::OnDestroy()
{
    if (DelayActionManager::IsValid())
        DelayActionManager::I()->RemoveDelayAction(DelayId, /*unscaledTime=*/false);
}

}
