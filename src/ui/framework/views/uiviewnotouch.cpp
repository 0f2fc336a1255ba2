#include "ui/framework/views/uiviewnotouch.h"

#include "platform/world.h"

DESCRIBE(UIViewNoTouch)

namespace {

Ref<UIViewNoTouch> standing;

}

void UIViewNoTouch::OnShow(Ref<GameObject> parent)
{
    if (!parent)
        return; // battle servers have no screen
    if (standing && (standing->object->IsEnding() || standing->transform->Parent() != parent)) {
        standing->object->Destroy();
        standing = nullptr;
    }
    if (!standing) {
        standing = parent->world.Create("UIViewNoTouch", parent)->Add<UIViewNoTouch>();
        standing->at = layout::Anchor::Read("fill");
        standing->touch = Touchable::Off;
    }
    standing->isReadyDelete_ = false;
    if (const size_t last = parent->transform->ChildCount() - 1; standing->transform->Index() != last)
        standing->transform->Index(last);
}

void UIViewNoTouch::OnHide()
{
    if (!standing || std::exchange(standing->isReadyDelete_, true))
        return;
    standing->end_ = standing->world.clock.RealNow() + 0.005; // so in the next frame, unless touches are blocked again before
}

/// Uses real time, as screens also open while the game is paused.
void UIViewNoTouch::OnFrame()
{
    if (isReadyDelete_ && world.clock.RealNow() >= end_)
        object->Destroy();
}
