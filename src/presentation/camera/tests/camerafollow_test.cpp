#include "presentation/camera/camerafollow.h"

#include "platform/stage/set.h"
#include "testing/game.h"

using namespace Quorl2::Walk;

struct CameraFollowTest : GameTest { };

TEST_F(CameraFollowTest, ItStopsAtTheEndOfItsRangeAndTurnsBackAfterwards)
{
    const auto hero = world.Create("hero"), camera = world.Create("camera");
    camera->transform->position = { 0, 6, 14 };
    const Ref<stage::Eye> eye = camera->Add<stage::Eye>();
    const Ref<CameraFollowA> follow = camera->Add<CameraFollowA>();
    follow->targetObject = "hero";
    follow->xrange = { -5, 5 };
    client.Pass(1);
    const auto ahead = [&] { return eye->target - camera->transform->position; };
    EXPECT_NEAR(ahead().x, 0, 0.01f);
    hero->transform->position = { 4, 0, 0 };
    client.Pass(1);
    EXPECT_NEAR(camera->transform->position.x, 5, 0.01f);
    EXPECT_NEAR(camera->transform->position.z, 14.92f, 0.01f);
    EXPECT_NEAR(ahead().x, 0, 0.01f) << "it doesn't turn at the end";
    hero->transform->position = { 2, 0, 0 };
    client.Pass(2);
    EXPECT_NEAR(camera->transform->position.x, 3.4f, 0.01f);
    EXPECT_NEAR(ahead().x / ahead().z, 1.4f / 14.46f, 0.01f) << "it looks at the hero again";
    EXPECT_NEAR(ahead().y, -6, 0.01f) << "it never looks up or down";
}
