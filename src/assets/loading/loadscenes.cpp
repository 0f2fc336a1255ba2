#include "assets/loading/loadmanager.h"
#include "assets/loading/loadprogressui.h"
#include "assets/update/assetbundleupdate.h"

#include "platform/ui/templates.h"

// The functions of LoadManager for scenes and loading screens.

namespace {

enum class Mode : uint8_t { Single, Additive };

/// Loads a scene, beginning in the next frame, so that the caller can return first.
SceneLoad Begin(const std::string& level, Mode mode)
{
    const auto state = std::make_shared<SceneLoad::State>();
    TheWorld().routines.Start([](std::shared_ptr<SceneLoad::State> state, std::string level, Mode mode) -> Routine {
        co_await NextFrame();
        state->progress = 0.5f;
        co_await NextFrame(); // gives the loading screen a frame to show the progress
        try {
            Scenes& scenes = TheWorld().Get<Scenes>();
            mode == Mode::Single ? scenes.Load(level) : scenes.Add(level);
        } catch (const std::exception& error) {
            state->error = error.what();
            spdlog::error("{}", error.what());
        }
        state->progress = 1;
        state->isDone = true;
    }(state, level, mode));
    return SceneLoad(state);
}

}

/// Adds a scene load to those whose progress is reported, and with `isShowUI` to the loading screen.
void LoadManager::Follow(SceneLoad load, bool isShowUI)
{
    loadLevelAsyncOperation.push_back(load);
    if (isShowUI && loadSceneUI)
        loadSceneUI->AddHandle(LoadProgressUI::ProgressType::Level)->levelAsync = load;
}

SceneLoad LoadManager::LoadLevelAsync(std::string level, std::function<void()> action, bool isShowUI, float timeForClosingUI)
{
    const auto manager = CreateInstance(/*dontDestroyOnLoad=*/true);
    const SceneLoad load = Begin(level, Mode::Single);
    manager->Follow(load, isShowUI);
    if (manager->loadSceneUI)
        manager->loadSceneUI->timeForClosingUI = timeForClosingUI;
    if (isShowUI && manager->loadSceneUI)
        manager->loadSceneUI->StartProgress();
    manager->loadLevelAction = std::move(action);
    return load;
}

SceneLoad LoadManager::LoadLevelAdditiveAsync(std::string level, std::function<void()> action, bool isShowUI)
{
    LoadLevelAdditiveAsync(Names { std::move(level) }, std::move(action), isShowUI);
    return I()->loadLevelAsyncOperation.back();
}

void LoadManager::LoadLevelAdditiveAsync(Names levels, std::function<void()> action, bool isShowUI)
{
    const auto manager = CreateInstance(/*dontDestroyOnLoad=*/true);
    for (const std::string& level : levels)
        manager->Follow(Begin(level, Mode::Additive), isShowUI);
    if (isShowUI && manager->loadSceneUI)
        manager->loadSceneUI->StartProgress();
    manager->loadLevelAction = std::move(action);
}

/// Reports the mean progress of the scenes that are loading, and calls the action when all have been loaded.
void LoadManager::FollowScenes()
{
    if (loadLevelAsyncOperation.empty())
        return;
    float sum = 0;
    for (const SceneLoad& load : loadLevelAsyncOperation)
        sum += load.progress();
    if (ProgressAction)
        ProgressAction(sum / float(loadLevelAsyncOperation.size()));
    if (!std::ranges::all_of(loadLevelAsyncOperation, &SceneLoad::isDone))
        return;
    loadLevelAsyncOperation.clear();
    if (const auto action = std::exchange(loadLevelAction, nullptr)) // exchange, because the action may begin another load
        action();
}

/// Returns whether the pack of a scene is loaded.
bool LoadManager::HasPackOf(std::string_view assetBundle, const std::string& level)
{
    if (Find(assetBundle))
        return true;
    spdlog::error("There is no load scene with name \"{}\" in {}", level, assetBundle);
    return false;
}

void LoadManager::LoadBundleLevel(std::string_view assetBundle, const std::string& level)
{
    if (HasPackOf(assetBundle, level))
        TheWorld().Get<Scenes>().Load(level);
}

void LoadManager::LoadBundleLevelAdditive(std::string_view assetBundle, const std::string& level)
{
    if (HasPackOf(assetBundle, level))
        TheWorld().Get<Scenes>().Add(level);
}

SceneLoad LoadManager::LoadBundleLevelAsync(std::string_view assetBundle, std::string level)
{
    return HasPackOf(assetBundle, level) ? Begin(level, Mode::Single) : SceneLoad();
}

SceneLoad LoadManager::LoadBundleLevelAdditiveAsync(std::string_view assetBundle, std::string level)
{
    return HasPackOf(assetBundle, level) ? Begin(level, Mode::Additive) : SceneLoad();
}

Routine LoadManager::UnloadCurrentSceneAsync(Names keepScenes)
{
    for (const std::string& name : TheWorld().Get<Scenes>().Open()) {
        if (std::ranges::find(keepScenes, name) != keepScenes.end())
            continue;
        TheWorld().Get<Scenes>().Unload(name); // does nothing for the last scene
        co_await NextFrame();
    }
    Sweep();
}

/// Creates a loading screen and hides it. It has been active before, so its widgets can be filled at once.
Ref<LoadProgressUI> LoadManager::MakeScreen(std::string_view name)
{
    const auto canvas = world.FindTagged("CanvasFront");
    if (canvas.empty() || AssetBundleUpdate::IsServerMode)
        return nullptr; // a battle server has no user interface
    if (!templates.Has(name)) {
        spdlog::error("the loading screen {} is not there", name);
        return nullptr;
    }
    const auto screen = templates.Make(name, world, canvas.front());
    screen->Active(false);
    KeepOnLoad(*screen);
    return screen->Find<LoadProgressUI>();
}

Ref<LoadProgressUI> LoadManager::GetLoadUI(const std::string& name)
{
    Ref<LoadProgressUI>& screen = LoadUiDic_[name];
    if (!screen)
        screen = MakeScreen(name);
    return screen;
}

/// Creates the loading screens for scenes and for packs.
void LoadManager::MakeScreens()
{
    loadSceneUI = MakeScreen("LoadScene");
    loadResourcesUI = MakeScreen("LoadResources");
}

void LoadManager::SetLoadUISetActive(bool isActive, float progress)
{
    if (const auto screen = CreateInstance(/*dontDestroyOnLoad=*/true)->loadSceneUI)
        screen->SetActive(isActive, progress);
}
