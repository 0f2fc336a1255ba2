#include "platform/stage/prop.h"

#include "platform/stage/set.h"

#include "platform/world.h"

DESCRIBE(stage::Prop, scenery, flash, solid)

namespace stage {

void Prop::OnEnable() { world.Get<OnStage>().props.push_back(*this); }

void Prop::OnDisable()
{
    std::erase_if(world.Get<OnStage>().props, [this](const Ref<Prop>& prop) { return !prop || prop.Get() == this; });
}

}
