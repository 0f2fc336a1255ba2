#include "battle/hud/worldpointtorectanglecontroller.h"

#include "platform/stage/set.h"
#include "platform/stage/shown.h"
#include "platform/ui/widget.h"
#include "platform/world.h"

DESCRIBE(M::Common::WorldPointToRectangleController)

namespace M::Common {

Widget& WorldPointToRectangleController::Own() const
{
    if (!own_)
        own_ = object->Find<Widget>();
    return *own_;
}

void WorldPointToRectangleController::SetPosition(const Ref<Widget>& newParent, const glm::vec3& point)
{
    parent = newParent;
    worldTransform = nullptr;
    worldPosition = point;
    hasPosition = true;
    UpdatePosition();
}

void WorldPointToRectangleController::SetPosition(const Ref<Widget>& newParent, const Ref<Transform>& worldTr)
{
    parent = newParent;
    worldTransform = worldTr;
    UpdatePosition();
}

void WorldPointToRectangleController::Reset()
{
    parent = nullptr;
    worldTransform = nullptr;
    hasPosition = false;
}

bool WorldPointToRectangleController::Follow(glm::vec3& point)
{
    if (worldTransform) {
        worldPosition = worldTransform->WorldPosition();
        hasPosition = true;
    }
    point = worldPosition;
    return hasPosition;
}

void WorldPointToRectangleController::UpdatePosition()
{
    if (glm::vec3 point; parent && Follow(point))
        Place(point);
}

void WorldPointToRectangleController::Place(const glm::vec3& point)
{
    const Ref<stage::Set> set = stage::ShownIn(world);
    if (!set)
        return;
    const glm::vec3 at = set->Seen().OnScreen(point);
    const layout::Rect around = parent->OnScreen();
    Widget& own = Own();
    const glm::vec2 size = own.Wanted();
    // A point behind the camera isn't visible, so the widget is moved far off the screen.
    own.shift = at.z <= 0 ? glm::vec2(-10'000) : glm::vec2(at.x - around.x - size.x / 2, at.y - around.y - size.y / 2);
}

}
