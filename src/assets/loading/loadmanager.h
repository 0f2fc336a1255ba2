#pragma once

#include "assets/loading/loadoperations.h"
#include "assets/packs/builtin.h"
#include "assets/packs/bundlerequest.h"
#include "assets/loading/sceneload.h"
#include "assets/packs/builtinresources.h"
#include "assets/loading/iloadmanager.h"

#include "core/managers.h"

class LoadProgressUI;

/// Loads asset packs, gives access to their assets, and unloads them. All code of the game uses this class for that.
///
/// Packs are loaded into groups. A group is a name of the caller's choice, usually the id of the component that needs the packs. A pack
/// stays loaded until it has been removed from its last group.
///
///     LoadManager::LoadAssetBundle("icon/skill", assetId, [me = Ref(*this)] { me->Redraw(); }, true);
///     icon->src = LoadManager::GetBundleAsset<Sprite>("icon/skill", "fireball")->src;
///     LoadManager::UnloadAssetBundleGroup(assetId, true);
///
/// An asset exists as long as there is a pointer to it, even after its pack was unloaded. So `unloadAllLoadedObjects`, which most calls
/// set, has no effect on assets in use. `resourcesUnload` frees assets to which nobody has a pointer.
class LoadManager : public M::BaseISingleton<LoadManager>, public BuiltInResources {
public:
    using Names = std::vector<std::string>;
    using Record = AssetBundleLoadAssetOperationLoadManager;

    /// Whether packs may be used, which is so after the asset update. The start scene sets it.
    static bool IsLoadLoadManagerAsset();
    /// Also reads the game's texts that the packs contain.
    static void IsLoadLoadManagerAsset(bool isAllowed);

    // Loading. If all packs are already in memory, the callbacks run before the call returns, and the result converts to false. Packs are
    // loaded together with those they depend on. A request in the background shows no loading screen and asks the player no questions.
    static BundleLoad LoadAssetBundle(BundleRequest request);
    static BundleLoad LoadAssetBundle(BundleNames names, std::same_as<bool> auto runInBackground)
    {
        return LoadAssetBundle({ .names = std::move(names), .runInBackground = runInBackground });
    }
    static BundleLoad LoadAssetBundle(BundleNames names, OnBundles onCompleted, bool runInBackground)
    {
        return LoadAssetBundle({ .names = std::move(names), .onCompleted = std::move(onCompleted), .runInBackground = runInBackground });
    }
    static BundleLoad LoadAssetBundle(BundleNames names, std::string group, bool runInBackground)
    {
        return LoadAssetBundle({ .names = std::move(names), .group = std::move(group), .runInBackground = runInBackground });
    }
    static BundleLoad LoadAssetBundle(BundleNames names, std::string group, OnBundles onCompleted, bool runInBackground)
    {
        return LoadAssetBundle({ .names = std::move(names),
            .group = std::move(group),
            .onCompleted = std::move(onCompleted),
            .runInBackground = runInBackground });
    }

    // Assets of loaded packs; null if the pack isn't loaded or has no such asset. These functions never load a pack. With a group, the pack
    // and its dependencies are added to it.
    template <class T>
    static Ptr<T> GetBundleAsset(std::string_view assetBundle, std::string_view asset, std::string_view group = "")
    {
        const auto record = FindLoaded(assetBundle, group);
        return record ? record->template GetAsset<T>(asset) : AssetBundle::Survivor<T>(VariantOf(assetBundle), asset);
    }
    template <class T>
    static std::vector<Ptr<T>> GetBundleAllAsset(std::string_view assetBundle, std::string_view group = "")
    {
        const auto record = FindLoaded(assetBundle, group);
        return record ? record->template GetAllAssets<T>() : std::vector<Ptr<T>>();
    }
    /// Returns the same asset as GetBundleAsset, as a request that coroutines can wait for. It converts to false if there is no asset.
    template <class T>
    static AssetBundleRequest<T> GetBundleAssetAsync(std::string_view assetBundle, std::string_view asset, std::string_view group = "")
    {
        return { GetBundleAsset<T>(assetBundle, asset, group) };
    }

    // The same for packs that may not be in memory yet; they are loaded from the cache first. The callback gets null if that fails. A
    // routine can wait for the returned record.
    template <class T>
    static std::shared_ptr<Record> GetBundleAsset(
        std::string_view assetBundle, std::string asset, std::string_view group, std::function<void(Ptr<T>)> onCompleted)
    {
        return WhenLoaded(assetBundle, group, [asset = std::move(asset), call = std::move(onCompleted)](Record& record) {
            if (call)
                call(record.GetAsset<T>(asset));
        });
    }
    template <class T>
    static std::shared_ptr<Record> GetBundleAssetAsync(
        std::string_view assetBundle, std::string asset, std::function<void(Ptr<T>)> onCompleted)
    {
        return GetBundleAsset<T>(assetBundle, std::move(asset), "", std::move(onCompleted));
    }
    template <class T>
    static std::shared_ptr<Record> GetBundleAllAsset(
        std::string_view assetBundle, std::string_view group, std::function<void(std::vector<Ptr<T>>)> onCompleted)
    {
        return WhenLoaded(assetBundle, group, [call = std::move(onCompleted)](Record& record) {
            if (call)
                call(record.GetAllAssets<T>());
        });
    }

    // Unloading.
    static bool IsInGroup(std::string_view assetBundle, std::string_view group);
    /// Removes all packs from these groups. Packs that are then in no group are unloaded, or if they are still loading, when that has
    /// ended.
    static void UnloadAssetBundleGroup(BundleNames groups, bool unloadAllLoadedObjects, bool resourcesUnload = false);
    /// Removes packs from one group, and unloads those that are then in no group.
    static void UnloadAssetBundle(BundleNames names, std::string_view group, bool unloadAllLoadedObjects, bool resourcesUnload = false);
    static void UnloadAllAssetBundle(bool unloadAllLoadedObjects = false, bool resourcesUnload = false);
    /// Unloads packs that belong to no group.
    static void UnloadAllEmptyGroupAssetBundle(bool unloadAllLoadedObjects = false, bool resourcesUnload = false);

    // Scenes. Those without a pack are part of the program. `action` is called when all these loads have ended; if several calls overlap,
    // only the last `action` is called.
    static SceneLoad LoadLevelAsync(std::string level, std::function<void()> action = {}, bool isShowUI = true, float timeForClosingUI = 0);
    static SceneLoad LoadLevelAdditiveAsync(std::string level, std::function<void()> action, bool isShowUI = true);
    static void LoadLevelAdditiveAsync(Names levels, std::function<void()> action, bool isShowUI = true);
    /// Load a scene from a pack; nothing happens if the pack isn't loaded. The loading screen doesn't show their progress.
    static void LoadBundleLevel(std::string_view assetBundle, const std::string& level);
    static void LoadBundleLevelAdditive(std::string_view assetBundle, const std::string& level);
    static SceneLoad LoadBundleLevelAsync(std::string_view assetBundle, std::string level);
    static SceneLoad LoadBundleLevelAdditiveAsync(std::string_view assetBundle, std::string level);
    /// Unloads all scenes except these. The last open scene always stays.
    static Routine UnloadCurrentSceneAsync(Names keepScenes);
    /// Sets a function that is called in each frame with the mean progress of the scenes that are loading.
    static void SetProgress(std::function<void(float)> progress);

    // Loading screens; null in programs without a user interface.
    /// Shows or hides the loading screen for scenes.
    static void SetLoadUISetActive(bool isActive, float progress = -1);
    Ref<LoadProgressUI> LoadSceneUI() const { return loadSceneUI; }
    Ref<LoadProgressUI> LoadResourcesUI() const { return loadResourcesUI; }
    /// Returns another loading screen by the name of its template, and creates it at the first call.
    Ref<LoadProgressUI> GetLoadUI(const std::string& name);

    /// Frees assets to which nobody has a pointer after so many seconds. A later call changes the time.
    static void ResourcesUnloadUnusedAssets(float time);

    /// Returns the functions of this class as an ILoadManager, for code that must not depend on this class.
    static ILoadManager& Interface();

    /// Removes the loading screens, unloads all packs, and resets all static state.
    void Reset();
    /// Cancels all loads, and destroys the manager if there is one.
    static void Destroy();
    /// Resets all static state to that at the start of the program.
    static void Forget();

private:
    class LoadManagerInterface;
    struct Entry {
        bool HasFailed() const { return record->IsDone() && !record->m_AssetBundle; }

        std::shared_ptr<Record> record;
        Names groups;
        bool isReleased = false; // unloaded as soon as it has been loaded
    };
    /// A request whose packs are still being downloaded, so they have no Entry yet.
    struct Pending {
        std::string group;
        Ref<AssetBundleUpdate> update;
        bool isReleased = false;
    };

    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

    static std::string VariantOf(std::string_view assetBundle);
    static Entry* Find(std::string_view assetBundle);
    static bool IsThere(const std::string& name);
    static BundleLoad Fetch(const BundleRequest& request, const Names& wanted);
    static void FollowGood(AssetBundleUpdate& update, const BundleRequest& request, const std::shared_ptr<BundleLoad::State>& state);
    static void FollowBad(AssetBundleUpdate& update, const BundleRequest& request, const std::shared_ptr<BundleLoad::State>& state);
    static std::shared_ptr<Record> FindLoaded(std::string_view assetBundle, std::string_view group);
    static Entry& LoadAssetBundleAsync(const std::string& name, bool loadDependencies, std::string_view group);
    static std::shared_ptr<Record> WhenLoaded(std::string_view assetBundle, std::string_view group, std::function<void(Record&)> call);
    static bool TryAddBundleGroup(Entry& entry, std::string_view group);
    static void TryAddBundleGroupDependencies(Entry& entry, std::string_view group);
    static bool Release(const std::string& name);
    static void ReleaseIfAsked(const std::string& name);
    static void Sweep();
    static bool HasPackOf(std::string_view assetBundle, const std::string& level);
    void Follow(SceneLoad load, bool isShowUI);
    void FollowScenes();
    void MakeScreens();
    Ref<LoadProgressUI> MakeScreen(std::string_view name);

    std::map<std::string, Ref<LoadProgressUI>> LoadUiDic_;

    static std::map<std::string, Entry, std::less<>> AssetOperationLoad;
    static std::vector<std::weak_ptr<Pending>> pending_;
    static bool m_isLoadLoadManagerAsset;
    static std::function<void(float)> ProgressAction;

    std::vector<SceneLoad> loadLevelAsyncOperation;
    std::function<void()> loadLevelAction;
    Ref<LoadProgressUI> loadSceneUI, loadResourcesUI;
    float sweepIn_ = 0; // seconds until unused assets are freed; 0 or less if that isn't planned
};
