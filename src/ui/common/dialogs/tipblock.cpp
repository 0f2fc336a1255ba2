#include "ui/common/dialogs/tipblock.h"

#include "platform/world.h"
#include "ui/framework/effects/idlekeys.h"

DESCRIBE(Tip_Block)

namespace {

Ref<Tip_Block> instance;

}

void Tip_Block::Show(Ref<GameObject> parent, Ref<Object> owner)
{
    if (!parent)
        return;
    if (!instance) {
        instance = parent->world.Create("TipBlock", parent)->Add<Tip_Block>();
        instance->at = layout::Anchor::Read("fill");
        instance->touch = Touchable::Off;
        instance->object->Add<IdleKeys>(); // without touches, keys mustn't close anything either
    }
    // The reference to a destroyed owner is null, like that of a block without an owner. `isNamed` distinguishes the two.
    const auto isSame = [&](const Owner& each) { return each.object == owner && each.isNamed == bool(owner); };
    if (std::ranges::none_of(instance->owners_, isSame))
        instance->owners_.push_back({ owner, bool(owner) });
}

void Tip_Block::Hide(Ref<Object> owner)
{
    if (!instance)
        return;
    std::erase_if(instance->owners_, [&](const Owner& each) { return each.object == owner && each.isNamed == bool(owner); });
    if (instance->owners_.empty())
        instance->object->Destroy(When::Now);
}

/// Forgets the owners that were destroyed without calling `Hide`.
void Tip_Block::OnFrame()
{
    std::erase_if(owners_, [](const Owner& each) { return each.isNamed && !each.object; });
    if (owners_.empty())
        object->Destroy();
}
