#include "battle/actors/waves/spawnmanager.h"
#include "battle/flow/battlemusic.h"
#include "battle/flow/gameinfo.h"
#include "battle/states/battlestates.h"
#include "battle/states/preload.h"
#include "core/constutility.h"
#include "core/pools.h"
#include "data/base/rows.h"
#include "data/fights/rows.h"
#include "platform/values/lists.h"
#include "presentation/sound/soundmanager.h"

namespace M::Battle {

/// Loads the stage with the first hero, and everything else while the story's dialogue is shown.
Routine State_InGame_Initialize::LoadAsset()
{
    InGameManager& manager = *Owner();
    Packs packs = StagePacks();
    if (!GameInfo::listRole.empty())
        AddRolePath(packs, *GameInfo::listRole.front());
    co_await Load(packs, 10, 50); // percentages of the progress bar
    co_await LoadScene();
    Progress(80);
    MakeView();
    const Ref<GameObject> chapter = MakeChapter();
    co_await NextFrame(); // the interface and the chapter start their components
    manager.InitBattle();
    co_await CreateHeroes(0, 1); // only the first hero
    if (!HasHero())
        co_return;
    co_await Open();
    co_await manager.StartWaitPlayPlot({}, {});

    InGameSoundManager::I()->bgSound = manager.Music(); // the dialogue before the fight has stopped the music
    M::Common::SoundManager::SendPlayBGSoundEvent(ConstUtility::BGSTYPEBATTLE);
    const FightStartTypeVo& start = GameInfo::Started();
    const std::string& title = start.Type() == FightStartTypeEnum::Campaign ? start.pauseTitle : start.name;
    co_await Show(ConstUtility::MESSAGESSHOWTARTGAMEINFO, { .name = title, .condition = start.conditionInfo });
    const RoutineHandle told = Start(manager.TellAndListen("OnLoadPlot_0")); // a dialogue may be shown while the rest is loaded
    co_await LoadOthers();
    co_await told;
    if (chapter)
        co_await CreateSpawners(chapter);
    co_await PreLoadFighters();
    co_await Show(ConstUtility::MESSAGESSHOWTARTGAMEINFO, { .isShown = false });
    co_await Show(ConstUtility::MESSAGESTARTGAME, {});
    manager.OnStartBattle();
}

/// Loads what is only needed later, while the interface shows the stage's name.
Routine State_InGame_Initialize::LoadOthers()
{
    Packs later { "battle/ui/end", ConstUtility::BUNDLEBUFF };
    for (const Ptr<FightRoleVo>& role : GameInfo::listRole)
        AddRolePath(later, *role);
    for (const Ptr<FightRoleVo>& role : GameInfo::listLieutenantRole)
        AddRolePath(later, *role);
    for (const std::string& tip : ::values::Split(GameInfo::newEnemysTip())) {
        const std::vector<std::string> parts = ::values::SplitAll(tip, '|'); // the spawner and the enemy, such as "3|2101"
        const Ptr<Base_enemy> enemy = parts.size() > 1 ? Rows<Base_enemy>().Find(std::atoi(parts[1].c_str())) : nullptr;
        if (enemy)
            Add(later, "battle/newenemytip/", enemy->urlSwf);
    }
    co_await Load(later, 100, 100);
    co_await CreateHeroes(1, GameInfo::listRole.size());
    if (!GameInfo::listLieutenantRole.empty())
        Owner()->InitLieutenantPlayer(GameInfo::listLieutenantRole.front()->name, GameInfo::listLieutenantRole.front());
}

}
