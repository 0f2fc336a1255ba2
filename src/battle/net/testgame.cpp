#include "battle/net/testgame.h"

#include "core/application.h"
#include "platform/world.h"

DESCRIBE(M::MasterServer::Test::TestGame)

void M::MasterServer::Test::TestGame::OnFrame()
{
    constexpr double longest = 10;
    passed_ += world.clock.RealDelta();
    if (passed_ >= longest)
        Application::Quit();
}
