#include "ui/framework/views/uiviewnotouch.h"

#include "core/theworld.h"

DESCRIBE(UIViewNoTouch)

namespace {

Ref<UIViewNoTouch> standing;
const bool known = OnFreshStart([] { standing = nullptr; });

}

void UIViewNoTouch::OnShow(Ref<GameObject> parent)
{
    if (!parent)
        return; // a server has no screen
    if (standing && (standing->object->IsEnding() || standing->transform->Parent() != parent)) {
        standing->object->Destroy();
        standing = nullptr;
    }
    if (!standing) {
        standing = parent->world.Create("UIViewNoTouch", parent)->Add<UIViewNoTouch>();
        standing->at = layout::Anchor::Read("fill");
        standing->touch = Touchable::Off;
    }
    standing->removal_.Stop();
    if (const size_t last = parent->transform->ChildCount() - 1; standing->transform->Index() != last)
        standing->transform->Index(last);
}

void UIViewNoTouch::OnHide()
{
    if (standing && !standing->removal_.Running())
        standing->removal_ = standing->Start(standing->Remove());
}

/// In real time: a paused battle asks questions, too.
Routine UIViewNoTouch::Remove()
{
    co_await RealSeconds(0.005);
    object->Destroy();
}
