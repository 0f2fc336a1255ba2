#include "ui/framework/views/uiviewnotouch.h"

#include "core/theworld.h"

DESCRIBE(UIViewNoTouch, Remove)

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
    if (std::exchange(standing->isReadyDelete_, false))
        standing->CancelLater("Remove");
    if (const size_t last = parent->transform->ChildCount() - 1; standing->transform->Index() != last)
        standing->transform->Index(last);
}

void UIViewNoTouch::OnHide()
{
    if (!standing || std::exchange(standing->isReadyDelete_, true))
        return;
    standing->Later(0.005, "Remove");
}
