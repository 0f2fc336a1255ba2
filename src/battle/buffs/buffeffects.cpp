#include "battle/actors/battlestageobject.h"
#include "battle/buffs/buffcontroller.h"
#include "battle/net/utility.h"
#include "platform/stage/body.h"
#include "presentation/effects/effectmanager.h"

namespace M::Buff {

/// Creates an effect. In a room, only the master does so, and everybody sees it. Fighters who aren't on the field get none.
Ref<GameObject> BaseBuff::CreateEffect(const std::string& effect, Ref<Transform> parent, const EffectAction& created)
{
    if (effect.empty() || !owner() || !owner()->object->ActiveInScene() || !Effect::EffectManager::IsValid()
        || !M_Utility::isNotNetGameOrIsServer())
        return nullptr;
    if (!parent)
        parent = owner()->transform;
    if (!parent->object->ActiveInScene())
        return nullptr;
    const Ref<stage::Body> body = owner()->object->Find<stage::Body>();
    const Ref<GameObject> made = Effect::EffectManager::I()->Create(effect,
        { .at = parent->WorldPosition(),
            .rotation = parent->rotation,
            // the size of a large fighter already applies to the parts of its body
            .scale = body && parent == owner()->transform ? body->look.size : 1,
            .parent = parent,
            .isForAll = true });
    if (created)
        created(*this, made);
    return made;
}

void BaseBuff::CreateEnterEff() { CreateEffect(enterEffect, {}, onEnterEffectCreate); }
void BaseBuff::CreateHitEff(Ref<Transform> parent) { CreateEffect(hitEffect, parent, onHitEffectCreate); }
void BaseBuff::CreateTriggerEff(Ref<Transform> parent) { CreateEffect(triggerEffect, parent, onTriggerEffectCreate); }

/// Shows the effect that lasts as long as the buff, unless it is visible already.
void BaseBuff::CreateUpdateEff()
{
    if (!currentUpdateEffect)
        currentUpdateEffect = CreateEffect(updateEffect, {}, onUpdateEffectCreate);
}

/// Ends the lasting effect and shows the exit effect. If both have the same template, only the end of the lasting one is shown.
void BaseBuff::CreateExitEff()
{
    const Ref<GameObject> shown = std::exchange(currentUpdateEffect, nullptr);
    const bool isSame = shown && exitEffect == updateEffect;
    if (isSame && onExitEffectCreate)
        onExitEffectCreate(*this, shown);
    if (shown)
        Effect::EffectManager::I()->EndEffect(shown);
    if (!isSame)
        CreateEffect(exitEffect, {}, onExitEffectCreate);
}

}
