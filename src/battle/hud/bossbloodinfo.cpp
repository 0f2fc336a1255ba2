#include "battle/hud/bossbloodinfo.h"

#include "battle/fighter/character.h"
#include "battle/hud/roleinfo.h"
#include "battle/hud/slidervalues.h"
#include "data/fights/fightrolevo.h"
#include "data/texts/language.h"
#include "platform/world.h"

DESCRIBE(M::Battle::Controller::HitRecoverGauge, hitRecover)
DESCRIBE(M::Battle::Controller::BossBloodInfoController, icon, nameImg, hpValueBar, hpText, nameText, recover)

namespace M::Battle::Controller {

void HitRecoverGauge::Show(BattleStageObject& owner)
{
    CharacterInfo& info = *owner.characterInfo;
    const float full = info.HitRecover(), left = info.currentHitRecover(), time = info.HitRecoverTime();
    const bool isBroken = left <= 0 && time > 0;
    const float share = isBroken ? float(world.clock.StepNow() - info.lastHitRecoverTime) / time : full > 0 ? left / full : 0;
    hitRecover->value = std::clamp(share, 0.f, 1.f);
    hitRecover->fill = isBroken ? "recoverbroken" : "recover";
}

/// Assigns the bar to a boss. `hpNum` in its combat data is the number of layers.
void BossBloodInfoController::SetFollowTransform(const Ref<Character>& owner, const Ref<Widget>& newParent, const Ref<Transform>& worldTr)
{
    const Ptr<FightRoleVo> data = owner->fightRoleVo();
    icon->src = Portrait(*owner);
    nameImg->src = NamePicture(*owner);
    nameImg->Shown(!nameImg->src.empty());
    hpValueBar->Init(owner->LifePoints(), data ? data->hpNum : 1);
    Own().alpha = 1;
    BaseBloodInfo::SetFollowTransform(owner, newParent, worldTr);
}

/// Updates name, life and poise. After the boss's death, the bar returns to its pool.
void BossBloodInfoController::UpdatePosition()
{
    if (!_owner || _owner->IsDied()) {
        if (!std::exchange(isDestroy, true))
            Despawn();
        return;
    }
    const Ptr<FightRoleVo> data = _owner->fightRoleVo();
    nameText->text = Escaped(data ? data->nameInfo : Language::DebugGet(_owner->characterInfo->characterName));
    hpValueBar->SetValue(_owner->CurrentLifePoints(), true); // true: lost life stays white for a moment
    hpText->text = fmt::format("{}/{}", int64_t(_owner->CurrentLifePoints()), int64_t(_owner->LifePoints()));
    recover->Show(*_owner);
}

}
