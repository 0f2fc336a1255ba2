#include "boot/role/testperspective.h"

#include "core/log.h"
#include "boot/role/perspective.h"
#include "platform/ui/widgets.h"
#include "platform/values/numbers.h"
#include "platform/world.h"

#include <fmt/format.h>

DESCRIBE(TestPerspective, txtDis, txtTShort, txtTLong, txtPosX_, txtPosX, txtPosY_, txtPosY, txtXMin, txtXMax, txtYMin, txtYMax, txtXRMin,
    txtXRMax, txtYRMin, txtYRMax, togMouse, gobjMouse, UpdateD, UpdateMouse, Move)

void TestPerspective::OnStart()
{
    pers = world.Find<Perspective>();
    if (!pers) {
        spdlog::error("the scene has no Perspective");
        object->Active(false);
        return;
    }
    const auto show = [](const Ref<Input>& input, float value) { input->text = fmt::format("{:g}", value); };
    show(txtDis, pers->smoothing.dis), show(txtTShort, pers->smoothing.timeShort), show(txtTLong, pers->smoothing.timeLong);
    show(txtPosX_, pers->basePosX.x), show(txtPosX, pers->basePosX.y), show(txtPosY_, pers->basePosY.x), show(txtPosY, pers->basePosY.y);
    show(txtXMin, -pers->rangePosX.x), show(txtXMax, pers->rangePosX.y), show(txtYMin, -pers->rangePosY.x),
        show(txtYMax, pers->rangePosY.y);
    show(txtXRMin, -pers->rangeRotX.x), show(txtXRMax, pers->rangeRotX.y), show(txtYRMin, pers->rangeRotY.x),
        show(txtYRMax, -pers->rangeRotY.y);
    UpdateMouse();
}

void TestPerspective::OnFrame()
{
    if (!pers)
        object->Active(false); // the start screen was closed
}

void TestPerspective::UpdateD()
{
    const auto pair = [](const Ref<Input>& first, const Ref<Input>& second) {
        return glm::vec2(values::ParseFloat(first->text), values::ParseFloat(second->text));
    };
    const glm::vec2 baseX = pair(txtPosX_, txtPosX), baseY = pair(txtPosY_, txtPosY), wayX = pair(txtXMin, txtXMax),
                    wayY = pair(txtYMin, txtYMax);
    const glm::vec2 turnX = pair(txtXRMin, txtXRMax), turnY = pair(txtYRMin, txtYRMax);
    const glm::vec2 times = pair(txtTShort, txtTLong);
    if (baseX.x == baseX.y || baseY.x == baseY.y || times.x <= 0 || times.y <= 0)
        throw std::invalid_argument("the device needs some way, and the picture some time");
    pers->smoothing = { values::ParseFloat(txtDis->text), times.x, times.y };
    pers->basePosX = baseX;
    pers->basePosY = baseY;
    pers->rangePosX = { -wayX.x, wayX.y };
    pers->rangePosY = { -wayY.x, wayY.y };
    pers->rangeRotX = { -turnX.x, turnX.y };
    pers->rangeRotY = { turnY.x, -turnY.y };
}

void TestPerspective::UpdateMouse()
{
    gobjMouse->Shown(togMouse->On());
    if (pers)
        pers->isInput = !togMouse->On();
}

void TestPerspective::Move(const Touch& touch)
{
    const layout::Rect pad = gobjMouse->OnScreen();
    const glm::vec2 share = glm::clamp((touch.at - glm::vec2(pad.x, pad.y)) / glm::vec2(pad.w, pad.h), 0.f, 1.f);
    pers->acceleration
        = { glm::mix(pers->basePosX.x, pers->basePosX.y, share.x), glm::mix(pers->basePosY.y, pers->basePosY.x, share.y), 0 };
}
