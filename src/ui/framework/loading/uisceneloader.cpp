#include "ui/framework/loading/uisceneloader.h"

#include "assets/loading/loadmanager.h"
#include "assets/loading/loadprogressui.h"
#include "assets/update/assetbundleupdate.h"
#include "core/above/notices.h"
#include "core/behaviourtrees.h"
#include "core/languagecoverdata.h"
#include "core/log.h"
#include "core/scenes.h"
#include "core/theworld.h"
#include "data/tutorials/teachstepmanage.h"
#include "platform/guid.h"
#include "platform/values/utf8.h"
#include "ui/framework/loading/loadprogress.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(UISceneLoader)

std::vector<std::string> UISceneLoader::currentSceneGroup;

namespace {

Ref<UISceneLoader> newest; // the change that was requested last
const bool registered = OnFreshStart([] { UISceneLoader::UnloadAssetBundleGroup(/*unloadAll=*/true, /*unloadResources=*/true); });

std::string PackOf(const UISceneLoadConfig& config) { return "town/" + values::Lower(config.scene); }

/// Returns the loading screen, or null without a user interface.
Ref<LoadProgressUI> Screen() { return LoadManager::IsValid() ? LoadManager::I()->LoadSceneUI() : nullptr; }

}

void UISceneLoader::CreateWithMain(const std::string& scene, Done onComplete, std::string uiViewName, float weight)
{
    Create({ { scene, /*bundle=*/true, weight }, { "Scene_Main", /*bundle=*/true, weight } }, std::move(onComplete), std::move(uiViewName));
}

void UISceneLoader::Create(std::vector<UISceneLoadConfig> scenes, Done onComplete, std::string uiViewName)
{
    const Ref<GameObject> object = TheWorld().Create("UISceneLoader");
    KeepOnLoad(*object);
    const Ref<UISceneLoader> loader = object->Add<UISceneLoader>();
    loader->scenes = std::move(scenes);
    loader->onComplete = std::move(onComplete);
    loader->uiViewName = std::move(uiViewName);
    newest = loader;
}

void UISceneLoader::UnloadAssetBundleGroup(bool unloadAll, bool unloadResources)
{
    if (const auto groups = std::exchange(currentSceneGroup, {}); !groups.empty() && LoadManager::IsValid())
        LoadManager::UnloadAssetBundleGroup(groups, unloadAll, unloadResources);
}

void UISceneLoader::OnStart() { Start(Load()); }

/// Returns the packs of all scenes, with those of the main screen if it is among them.
std::vector<std::string> UISceneLoader::Packs() const
{
    std::vector<std::string> packs;
    for (const UISceneLoadConfig& config : scenes) {
        if (!config.bundle)
            continue;
        packs.push_back(PackOf(config));
        if (values::Lower(config.scene) == "scene_main")
            std::ranges::copy(AssetBundleUpdate::GetBundleList("main_ui"), std::back_inserter(packs));
    }
    return packs;
}

/// Returns the part of the bar for asset packs. They take nine tenths of each scene's share, and the scene itself takes the rest.
float UISceneLoader::PackSpan() const
{
    float span = 0;
    for (const UISceneLoadConfig& config : scenes)
        span += config.bundle ? 0.9f * config.progress : 0;
    return span;
}

void UISceneLoader::Progress(float value, float to)
{
    if (bar_)
        bar_->SetCustomProgress(value, to, 0.5f);
}

/// Loads the packs and then the scenes, shows the progress, and calls `onComplete`.
Routine UISceneLoader::Load()
{
    if (const auto screen = Screen()) {
        screen->Begin();
        bar_ = screen->AddHandle(LoadingProgressInfo::ProgressType::Custom, {}, {}, 100);
        screen->StartProgress();
    }
    const auto error = New<std::string>();
    co_await LoadPacks(error);
    if (error->empty())
        co_await LoadScenes(error);
    if (IsReplaced())
        co_return GiveWay();
    if (!error->empty())
        co_return Offer(*error);
    if (!uiViewName.empty()) {
        co_await Seconds(0.5); // the main screen, over which this one opens, starts in this time
        MainController::OpenUI(uiViewName);
        co_await NextFrame();
    }
    co_await Until([] { return !M::PreLoadAssetManager::IsValid() || M::PreLoadAssetManager::I()->isAILoad(); });
    if (onComplete)
        Guard(this, "the end of a change of scenes", [&] { onComplete(*this); });
    Progress(100);
    co_await Until([self = Ref<UISceneLoader>(*this)] { return !self->onCompleteWait; });
    End();
}

/// Adds packs with special animations for the first two towns, which new players see during the tutorial.
void UISceneLoader::AddGuideGroups()
{
    for (const UISceneLoadConfig& config : scenes)
        if (TeachStepManage::IsTeach() && (config.scene == "scene_1" || config.scene == "scene_2"))
            sceneGroup.push_back(config.scene + "_animation");
}

/// Loads the packs of all scenes, and shows the progress.
Routine UISceneLoader::LoadPacks(Ptr<std::string> error)
{
    AddGuideGroups();
    const std::string group = sceneGroup.emplace_back(NewGuid());
    const BundleLoad load = LoadManager::LoadAssetBundle({ .names = Packs(), .group = group, .runInBackground = true });
    object->Add<Quorl2::Walk::LoadProgress>()->operation = load;
    while (!load.IsDone()) {
        Progress(0, load.Progress() * PackSpan());
        co_await NextFrame();
    }
    *error = load.Error();
}

/// Loads the scenes in order. If the first one can't be loaded, the old scene stays; a failure of any other is ignored.
Routine UISceneLoader::LoadScenes(Ptr<std::string> error)
{
    float done = PackSpan();
    for (size_t i = 0; i < scenes.size() && !IsReplaced(); ++i) {
        const UISceneLoadConfig& config = scenes[i];
        const SceneLoad load = config.bundle ? (i == 0 ? LoadManager::LoadBundleLevelAsync(PackOf(config), config.scene)
                                                       : LoadManager::LoadBundleLevelAdditiveAsync(PackOf(config), config.scene))
                                             : (i == 0 ? LoadManager::LoadLevelAsync(config.scene, {}, /*isShowUI=*/false)
                                                       : LoadManager::LoadLevelAdditiveAsync(config.scene, {}, /*isShowUI=*/false));
        if (load)
            co_await load;
        if (!load || !load.Error().empty()) {
            spdlog::error("Scene not found: {} {}", config.scene, load.Error());
            if (i == 0)
                co_return void(*error = LanguageCoverData::GetCover(54)); // "The network isn't responding. Check…"
        }
        done += 0.1f * config.progress; // see PackSpan
        Progress(0, done);
    }
}

/// Returns whether another change of scenes was requested after this one, such as by a tap just after the back key. If both added their
/// scenes, the player would see two main screens.
bool UISceneLoader::IsReplaced() const { return newest.Get() != this; }

/// Ends this change without its scenes, as another one has replaced it.
void UISceneLoader::GiveWay()
{
    Progress(100);
    LoadManager::UnloadAssetBundleGroup(sceneGroup, /*unloadAllLoadedObjects=*/false);
    object->Destroy();
}

/// Called when loading has failed. Asks the player whether to try again.
void UISceneLoader::Offer(const std::string& error)
{
    LoadManager::UnloadAssetBundleGroup(sceneGroup, /*unloadAllLoadedObjects=*/true);
    if (const auto screen = Screen())
        screen->EndBegin(), screen->Cancel();
    above::notices->OfferRetry(
        error, [scenes = scenes, onComplete = onComplete, uiViewName = uiViewName] { Create(scenes, onComplete, uiViewName); });
    object->Destroy();
}

/// Closes the loading screen, and releases the packs of the previous scene.
void UISceneLoader::End()
{
    if (const auto screen = Screen())
        screen->EndBegin();
    UnloadAssetBundleGroup(/*unloadAll=*/true, /*unloadResources=*/true);
    currentSceneGroup = sceneGroup;
    object->Destroy();
}
