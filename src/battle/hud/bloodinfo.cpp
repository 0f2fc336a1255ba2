#include "battle/hud/bloodinfo.h"

#include "battle/fighter/character.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/delayedactions.h"
#include "core/pools.h"
#include "data/fights/fightrolevo.h"
#include "data/texts/language.h"
#include "platform/stage/body.h"
#include "platform/ui/widgets.h"
#include "platform/world.h"
#include "presentation/effects/transparenteffect.h"

DESCRIBE(M::Battle::Common::BaseBloodInfo)
DESCRIBE(M::Battle::Controller::BloodInfoController, fadeInTime, fadeOutTime, duration, alwaysShow, hpSlider)
DESCRIBE(M::Battle::Controller::LieutenantGeneralBloodInfoController, textName)
DESCRIBE(M::Battle::Controller::FighterNameController, nameText)

using M::Common::DelayActionManager;

namespace M::Battle::Common {

Ref<BattleStageObject> BaseBloodInfo::Owner() const { return _owner; }

/// Returns the bar to its pool, or destroys it if there is none.
void BaseBloodInfo::Despawn()
{
    const Ref<Hatchpen> pool = Hatchpen::Find(ConstUtility::POOLINGAMEPOOL);
    if (!pool || !pool->Despawn(object))
        object->Destroy();
}

void BaseBloodInfo::SetFollowTransform(const Ref<Character>& owner, const Ref<Widget>& newParent, const Ref<Transform>& worldTr)
{
    Release();
    _owner = owner;
    isDestroy = false;
    owner->ControlsScript()->OnGetHit.Add({ *this, &BaseBloodInfo::OnGetHit });
    SetPosition(newParent, worldTr);
}

/// Shows the bar at its next update, as the fighter has just been hit.
void BaseBloodInfo::OnGetHit(CharacterInfo& /*from*/, CharacterInfo& /*to*/) { isShow = true; }

void BaseBloodInfo::Release()
{
    if (_owner && _owner->ControlsScript())
        _owner->ControlsScript()->OnGetHit.Remove({ *this, &BaseBloodInfo::OnGetHit });
    if (_owner && _owner->bloodInfo == Ref<Component>(*this))
        _owner->bloodInfo = nullptr; // the fighter then requests a new bar in its next life
    _owner = nullptr;
    if (const Ref<BaseBloodInfo> own = std::exchange(name, nullptr))
        own->Despawn();
}

/// Returns the point above the fighter's head, unless the bar was told to follow another object.
bool BaseBloodInfo::Follow(glm::vec3& point)
{
    const Ref<stage::Body> body = _owner && !worldTransform ? _owner->object->Find<stage::Body>() : nullptr;
    if (!body)
        return WorldPointToRectangleController::Follow(point);
    worldPosition = point = body->Top() + glm::vec3(0, 0.3f, 0);
    return hasPosition = true;
}

/// Resets a bar that has returned to its pool.
void BaseBloodInfo::OnDisable()
{
    if (object->Active())
        return; // only a parent object has been disabled
    Release();
    Reset();
    overrideOwnerName.clear();
    isShow = false;
}

}

namespace M::Battle::Controller {

/// Assigns the bar to a fighter. It stays hidden until the first hit, unless `alwaysShow` is set.
void BloodInfoController::SetFollowTransform(const Ref<Character>& owner, const Ref<Widget>& newParent, const Ref<Transform>& worldTr)
{
    isInShow_ = false;
    showTime_ = 0;
    isShow = isShow || alwaysShow;
    world.tweens.Kill(Own());
    world.tweens.Kill(Faded());
    Own().alpha = 1;
    Faded().alpha = 0;
    hpSlider->Shown(false);
    BaseBloodInfo::SetFollowTransform(owner, newParent, worldTr);
}

/// Follows the fighter. After its death, the bar fades out.
void BloodInfoController::UpdatePosition()
{
    WorldPointToRectangleController::UpdatePosition();
    if (_owner && !_owner->IsDied())
        return UpdateOwner();
    if (std::exchange(isDestroy, true))
        return;
    world.tweens.To(Own(), &Widget::alpha, 0, fadeOutTime).Real();
    DelayActionManager::I()->DelayAction({ *this, &BloodInfoController::Return }, fadeOutTime);
}

/// Shows the bar for some seconds after each hit, or always if `alwaysShow` is set.
void BloodInfoController::UpdateOwner()
{
    const float share = _owner->ShownLife();
    // In a room, this machine isn't notified of hits on other players' fighters, so it watches their life.
    if (M_Utility::isNetGame && std::abs(hpSlider->value - share) > 1e-6f)
        isShow = true;
    hpSlider->value = share;
    UpdateName();
    if (std::exchange(isShow, false)) {
        if (!std::exchange(isInShow_, true)) {
            hpSlider->Shown(true);
            ShowUI();
        }
        showTime_ = world.clock.Now();
    }
    const bool isQuiet = world.clock.Now() - showTime_ > duration && !alwaysShow;
    if (isInShow_ && (isQuiet || !_owner->object->Active()))
        EndPhase();
}

/// Fades the bar out, and hides it afterwards.
void BloodInfoController::EndPhase()
{
    isInShow_ = false;
    HideUI();
    DelayActionManager::I()->DelayAction({ *this, &BloodInfoController::Hide }, fadeOutTime);
}

/// Called when the bar has faded out. Does nothing if a new hit has shown it again meanwhile.
void BloodInfoController::Hide()
{
    if (!isDestroy && !isInShow_)
        hpSlider->Shown(false);
}

/// Called when the bar of a dead fighter has faded out. Returns it to its pool, unless it belongs to another fighter by now.
void BloodInfoController::Return()
{
    if (isDestroy)
        Despawn();
}

void BloodInfoController::FadeTo(float alpha, float seconds)
{
    world.tweens.Kill(Faded()); // the bar may still be fading out
    world.tweens.To(Faded(), &Widget::alpha, alpha, seconds).Real();
}

void BloodInfoController::ShowUI() { FadeTo(1, fadeInTime); }
void BloodInfoController::HideUI() { FadeTo(0, fadeOutTime); }

/// Shows the fighter's name, and a shield beside those of friends. Both are as transparent as the fighter.
void LieutenantGeneralBloodInfoController::UpdateName()
{
    const Ptr<FightRoleVo> data = _owner->fightRoleVo();
    const std::string name = !overrideOwnerName.empty() ? overrideOwnerName : data ? data->nameInfo : _owner->characterInfo->characterName;
    textName->text = (_owner->Tag() == BaseClass::StageObjectTag::Friend ? "<sprite name=battle/friendmark>" : "") + Escaped(name);
    if (const auto effect = _owner->object->Find<Effect::CharacterTransparentEffect>())
        textName->alpha = effect->CurrentAlphaValue();
}

/// Only the bar fades in and out; the name stays visible.
Widget& LieutenantGeneralBloodInfoController::Faded() const { return *hpSlider; }

/// Shows the name over the fighter's head, except where it would overlap with the large life bars.
void FighterNameController::UpdatePosition()
{
    if (!_owner)
        return;
    WorldPointToRectangleController::UpdatePosition();
    const Ptr<FightRoleVo> data = _owner->fightRoleVo();
    nameText->text = Escaped(data ? data->nameInfo : Language::DebugGet(_owner->characterInfo->characterName));
    constexpr float underBars = 150; // distance from the top of the screen. Above it are the large life bars, which show the name already
    Own().alpha = _owner->IsNameUiActive() && Own().shift.y > underBars ? 1 : 0;
}

}
