#include "battle/hud/movestick.h"

#include "battle/flow/ingamemanager.h"

DESCRIBE(M::Battle::MoveStick, base, thumb, GoOn)

namespace M::Battle {

namespace {

Ref<Player> Hero() { return InGameManager::IsValid() ? InGameManager::I()->player : nullptr; }

}

void MoveStick::OnDown(const Touch& touch)
{
    base->shift = { 0, 0 };
    start_ = touch.at;
    base->shift = touch.at - base->OnScreen().Middle();
    CancelLater("GoOn");
    if (const Ref<Player> hero = Hero())
        hero->OpenAutoAI(false);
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
    if (const Ref<Player> hero = Hero())
        hero->horizontalDirection = { way.x, 0, -way.y };
}

void MoveStick::Rest()
{
    base->shift = thumb->shift = { 0, 0 };
    if (const Ref<Player> hero = Hero())
        hero->horizontalDirection = glm::vec3(0);
    CancelLater("GoOn");
    Later(2, "GoOn");
}

/// Nobody steers any more: the hero fights by itself, if its player wants that.
void MoveStick::GoOn()
{
    if (const Ref<Player> hero = Hero())
        hero->OpenAutoAI(true);
}

}
