#include "battle/flow/ingamemanager.h"

#include "assets/loading/loadmanager.h"
#include "assets/loading/loadprogressui.h"
#include "boot/loading/uisceneloader.h"
#include "core/constutility.h"
#include "core/scenes.h"
#include "data/ports/dataport.h"
#include "data/ports/titlerecevie.h"
#include "data/tables/language.h"
#include "data/tables/languagecoverdata.h"
#include "battle/flow/gameinfo.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

namespace M::Battle {

namespace {

constexpr auto pack = "battle/ingamemanager";

Ptr<LoadingProgressInfo> BeginProgress(LoadProgressUI& screen)
{
    screen.Begin();
    const auto bar = screen.AddHandle(LoadingProgressInfo::ProgressType::Custom, {}, {}, 100);
    screen.StartProgress({}, [](Ref<LoadProgressUI>) { UISceneLoader::UnloadAssetBundleGroup(true, true); }, -1);
    return bar;
}

/// The player stays in town, or comes back there when this was to follow another battle.
void GiveUp(const std::string& loadError)
{
    spdlog::error("the battle {} can't begin: {}", GameInfo::fightSType->fightStartType->name,
        loadError.empty() ? "there is no battle manager" : loadError);
    TipPort::ViewSys(loadError.empty() ? M::Language::DebugGet(9) : LanguageCoverData::GetCover(54));
    GameInfo::CloseBattleScene(bool(MainController::instance()));
    DataPort::titleRecevie->Open();
}

/// The first tenth of the loading bar; the rest is the manager's. The town stays untouched until there is one.
Routine LoadInGameManager(Ptr<FightStartType> battle)
{
    const Ref<LoadProgressUI> screen = LoadManager::CreateInstance(true)->LoadSceneUI(); // none on a battle server
    const Ptr<LoadingProgressInfo> bar = screen ? BeginProgress(*screen) : New<LoadingProgressInfo>();
    const BundleLoad load
        = LoadManager::LoadAssetBundle({ .names = pack, .group = ConstUtility::BUNDLEKEY_BATTLEASSET, .runInBackground = true });
    do {
        bar->SetCustomProgress(10 * load.Progress());
        co_await NextFrame();
    } while (!load.IsDone());
    const bool isWanted = battle == GameInfo::fightSType; // the player may have left meanwhile
    const auto manager = LoadManager::GetBundleAsset<Template>(pack, "InGameManager");
    if (isWanted && manager)
        co_return KeepOnLoad(*manager->Make(TheWorld()));
    if (isWanted)
        GiveUp(load.Error());
    if (screen) {
        screen->EndBegin();
        screen->Cancel();
    }
}

}

void InGameManager::LoadBattleScene()
{
    LoadManager::UnloadAllEmptyGroupAssetBundle(true, true);
    TheWorld().routines.Start(LoadInGameManager(GameInfo::fightSType));
}

}
