#include "ui/common/widgets/switch.h"

#include "platform/ui/painter.h"
#include "platform/world.h"

DESCRIBE(Switch)

void Switch::OnFrame()
{
    constexpr float seconds = 0.25f;
    const float way = world.clock.RealDelta() / seconds;
    knob_ = std::clamp(knob_ + (On() ? way : -way), 0.f, 1.f);
}

void Switch::Paint(theme::Painter& painter)
{
    const layout::Rect& box = Place();
    const float at = box.x + knob_ * (box.w - box.h);
    painter.DrawFrame(theme::Current().FrameOf("pill"), { box.x, box.y + 3, box.w, box.h - 6 });
    if (knob_ > 0)
        painter.DrawFrame(theme::Current().FrameOf("bar"), { box.x + 2, box.y + 5, at - box.x + box.h - 6, box.h - 10 });
    painter.DrawFrame(theme::Current().FrameOf("medal"), { at, box.y, box.h, box.h });
}
