#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"

#include "core/scenes.h"
#include "testing/players.h"

using M::Battle::GameInfo, M::Battle::InGameManager;

TEST(Battle, AStageIsFoughtToItsEnd)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    const std::string town = run.TheClient().world.Get<Scenes>().Active();
    run.Do({ "battle", "stage", "101" });
    for (int i = 0; i < 60 && !GameInfo::isFightEnd(); ++i) {
        run.Do({ "fight", "1" });
        if (InGameManager::IsValid())
            run.Do({ "hurt", "enemies", "40" });
    }
    run.Do({ "won", "10" });
    EXPECT_TRUE(run.TheClient().PassUntil([&] { return run.TheClient().world.Get<Scenes>().Active() == town; }));
    EXPECT_FALSE(GameInfo::isLoadFight());
}
