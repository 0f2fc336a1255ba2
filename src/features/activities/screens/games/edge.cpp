#include "features/activities/screens/games/edge.h"

#include "core/theworld.h"
#include "platform/gameobject.h"
#include "platform/world.h"

DESCRIBE(Edge, blackImg, startDelay, endDelay)

Ref<Edge> Edge::Instance()
{
    const Ref<GameObject> edge = TheWorld().Find("edge");
    return edge ? edge->Find<Edge>() : nullptr;
}

void Edge::setActiveObj(bool isShown) { blackImg->Active(isShown); }
void Edge::startDelay() { Later(0.1, "endDelay"); }
