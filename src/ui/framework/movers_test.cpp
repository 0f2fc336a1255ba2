#include "movers.h"
#include "testing/game.h"

class MoversTest : public GameTest { };

TEST_F(MoversTest, MoveTurnAndEnd)
{
    const auto parent = world.Create("parent"), thing = world.Create("thing");
    thing->transform->Parent(parent, Placement::KeepLocal);
    parent->transform->rotation = glm::angleAxis(glm::radians(90.f), glm::vec3(0, 1, 0));
    const auto mover = thing->Add<Transformer>();
    mover->moveSpeed = { 0, 0, 2 };
    mover->delay = 1;
    mover->life = 3;
    client.Pass(0.5);
    EXPECT_FALSE(thing->Active());
    client.Pass(1.5);
    EXPECT_NEAR(thing->transform->position.z, 2, 0.1);

    const auto lamp = world.Create("lamp");
    lamp->transform->position = { 50, 9, 0 };
    const auto look = thing->Add<LookAt>();
    look->target = lamp;
    look->lockY = true;
    client.Pass(0.1);
    const glm::vec3 front = glm::vec3(thing->transform->Matrix() * glm::vec4(0, 0, 1, 0));
    EXPECT_NEAR(front.x, 1, 0.01) << "whatever way its parent is turned";
    EXPECT_NEAR(front.y, 0, 0.01);
    client.Pass(1.5);
    EXPECT_FALSE(thing);
}
