#include "battle/hud/attackbutton.h"

#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/player.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/input/ingamecharactercontrolmanager.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/effects/circleimage.h"

DESCRIBE(M::Battle::AttackButton, slot, moveName, attackStr, useCd, useMoveIcon, checkCanUse, defaultTexture, scaleValue, ring, picture,
    face, ringBox, mpBg, cd_over, effects, icon, bg2, bg3, cd, cdTime, tip, charges, HideEffects)

namespace M::Battle {

void AttackButton::OnCreate()
{
    ringBox->frame = ring;
    icon->size = picture;
    if (icon->src.empty()) // a picture may have been set before the button was created
        SetTexture("");
}

void AttackButton::SetTexture(const std::string& picture) { icon->src = picture.empty() ? defaultTexture : picture; }

void AttackButton::SetUseless(bool isUseless, const std::string& text)
{
    face->grey = isUseless;
    const bool hasText = isUseless && !text.empty();
    tip->text = text;
    tip->Shown(hasText);
    icon->alpha = hasText ? 0.3f : 1; // the text lies on the picture
}

void AttackButton::SetOverlays(const std::string& back, const std::string& front)
{
    bg2->src = back;
    bg2->Shown(!back.empty());
    bg3->src = front;
    bg3->Shown(!front.empty());
}

void AttackButton::ShowCd(float share, const std::string& text)
{
    cd->Shown(true);
    cd->fillPercent = std::clamp(share, 0.f, 1.f);
    cdTime->Shown(!text.empty());
    cdTime->text = text;
}

void AttackButton::HideCd()
{
    cd->Shown(false);
    cdTime->Shown(false);
}

void AttackButton::EndCd()
{
    if (cd->object->Active()) { // a flash shows that the move is ready again
        cd_over->Shown(true);
        cd_over->alpha = 1;
        cd_over->scale = glm::vec2(0.8f);
        world.tweens.To(*cd_over, &Widget::alpha, 0, 0.4);
        world.tweens.To(*cd_over, &Widget::scale, glm::vec2(1.4f), 0.4);
    }
    HideCd();
}

void AttackButton::ShowCharges(int32_t number)
{
    charges->Shown(true);
    charges->text = std::to_string(number);
}

void AttackButton::ShowEffects()
{
    effects->Shown(true);
    CancelLater("HideEffects");
    Later(2, "HideEffects");
}

void AttackButton::HideEffects() { effects->Shown(false); }

/// Makes the button smaller while it is pressed.
void AttackButton::ButtonUpdate()
{
    world.tweens.Kill(*this, "press");
    world.tweens.To(*this, &Widget::scale, glm::vec2(IsDown ? scaleValue : 1), 0.08).Real().Id("press");
}

void AttackButton::AttackDown()
{
    IsDown = true;
    ButtonUpdate();
    if (!InGameCharacterControlManager::IsValid() || !InGameManager::IsValid() || InGameManager::IsDecided())
        return;
    if (!tipInfo.empty())
        TipPort::ViewSys(tipInfo);
    if (attackStr.empty())
        return;
    if (checkCanUse && !(InGameUIManager::IsValid() && InGameUIManager::I()->CanUseMove(moveName)))
        return;
    InGameCharacterControlManager::I()->InvokeAttack(attackStr, moveName, true);
}

void AttackButton::AttackUp()
{
    IsDown = false;
    ButtonUpdate();
    if (InGameCharacterControlManager::IsValid())
        InGameCharacterControlManager::I()->InvokeAttack(attackStr, moveName, false);
}

/// Returns whether the point is within the round frame of the button. The corners don't react to touches, as the rectangles of neighbouring
/// buttons overlap.
bool AttackButton::Covers(glm::vec2 point) const
{
    const layout::Rect box = Place();
    return glm::distance(point, box.Middle()) <= std::min(box.w, box.h) / 2;
}

/// Called when a finger presses the button, which it holds from now on.
void AttackButton::OnDown(const Touch& touch)
{
    if (InGameCharacterControlManager::IsValid())
        InGameCharacterControlManager::I()->Hold(touch.finger, *this);
}

void AttackButton::OnUp(const Touch& touch)
{
    if (InGameCharacterControlManager::IsValid())
        InGameCharacterControlManager::I()->LetGo(touch.finger);
}

/// Returns the enabled button at this point of the screen that isn't pressed, or null.
static Ref<AttackButton> ButtonAt(glm::vec2 point)
{
    if (!InGameUIManager::IsValid())
        return nullptr;
    for (const Ref<AttackButton>& button : InGameUIManager::I()->object->FindAll<AttackButton>()) {
        const layout::Rect ring = button->OnScreen();
        if (button->isEnabled && !button->IsDown && glm::distance(point, ring.Middle()) <= std::min(ring.w, ring.h) / 2)
            return button;
    }
    return nullptr;
}

/// A finger that slides from one button to another presses the other one. Between buttons, it still holds the last one. Does nothing if the
/// finger didn't press a button at first.
void AttackButton::OnDrag(const Touch& touch)
{
    if (!InGameCharacterControlManager::IsValid() || !InGameCharacterControlManager::I()->Holds(touch.finger))
        return;
    if (const Ref<AttackButton> other = ButtonAt(touch.at))
        InGameCharacterControlManager::I()->Hold(touch.finger, other);
}

}
