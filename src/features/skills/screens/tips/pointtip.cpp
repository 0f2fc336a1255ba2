#include "features/skills/screens/tips/pointtip.h"

#include "game/func.h"
#include "platform/ui/templates.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"

DESCRIBE(PointTip, Hide)

namespace {

Ref<PointTip> placed;

/// Hides the tip when another screen opens, as the tip would cover it.
const bool hidesBehindOthers = MainController::OnSwitching([](const std::string&, bool isClosing) {
    if (placed && !isClosing)
        placed->Hide();
});

}

/// Creates a hidden tip above all screens. Returns null if there is no canvas for it.
Ref<GameObject> PointTip::MakeTip(const char* name)
{
    const auto canvas = UIController::CanvasFront();
    if (!canvas)
        return nullptr;
    const auto made = templates.Make(name, *canvas->Find<Widget>());
    made->Active(false);
    return made;
}

void PointTip::Hide() { Shown(false); }

void PointTip::Place(glm::vec2 point, glm::vec2 side, const Widget& title)
{
    constexpr float distance = 60, least = 350, room = 100, border = 20;
    const layout::Rect canvas = Parent()->OnScreen();
    w = std::max(least, const_cast<Widget&>(title).Wanted().x + room);
    const glm::vec2 size = Wanted(), area { canvas.w, canvas.h - border };
    const glm::vec2 middle = point + side * (size / 2.f + distance);
    const glm::vec2 inside = Func::SetCurrTipInfoPosition(area, size, middle - canvas.Middle()) + canvas.Middle() - size / 2.f;
    x = inside.x - canvas.x;
    y = inside.y - canvas.y;
    Shown(true);
    placed = *this;
}
