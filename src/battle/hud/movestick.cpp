#include "battle/hud/movestick.h"

#include "presentation/controls/ingamecharactercontrolmanager.h"

DESCRIBE(M::Battle::MoveStick, base, thumb)

namespace M::Battle {

void MoveStick::OnDown(const Touch& touch)
{
    base->shift = { 0, 0 };
    start_ = touch.at;
    base->shift = touch.at - base->OnScreen().Middle();
    if (InGameCharacterControlManager::IsValid())
        InGameCharacterControlManager::I()->OnMoveStart();
}

void MoveStick::OnUp(const Touch& touch)
{
    if (!touch.isTaken) // otherwise the drag goes on
        Rest();
}

void MoveStick::Push(const Touch& touch)
{
    const float radius = base->Place().w / 2;
    glm::vec2 way = (touch.at - start_) / radius;
    if (const float length = glm::length(way); length > 1)
        way /= length;
    thumb->shift = way * radius * 0.7f;
    if (InGameCharacterControlManager::IsValid())
        InGameCharacterControlManager::I()->OnMove({ way.x, -way.y });
}

void MoveStick::Rest()
{
    base->shift = thumb->shift = { 0, 0 };
    if (InGameCharacterControlManager::IsValid())
        InGameCharacterControlManager::I()->OnMoveEnd();
}

}
