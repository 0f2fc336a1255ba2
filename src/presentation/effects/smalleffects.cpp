#include "presentation/effects/smalleffects.h"

#include "platform/stage/prop.h"
#include "platform/world.h"

DESCRIBE(BaseMaterial, life, fadeFrom, fadeTo, SelfDelete)
DESCRIBE(WaterCtrl)

void BaseMaterial::OnStart()
{
    prop_ = object->Find<stage::Prop>();
    if (life > 0)
        Later(life, "SelfDelete");
}

void BaseMaterial::OnFrame()
{
    age_ += float(world.clock.Delta());
    if (prop_ && fadeTo > fadeFrom)
        prop_->solid = 1 - std::clamp((age_ - fadeFrom) / (fadeTo - fadeFrom), 0.f, 1.f);
}

void WaterCtrl::Value(float setValue)
{
    world.tweens.Kill(*this);
    if (hasStarted_)
        world.tweens.To(*this, &WaterCtrl::value, setValue, 0.3);
    else
        value = setValue;
}
