#pragma once

#include "assets/loading/loadoperations.h"
#include "assets/packs/builtin.h"
#include "assets/packs/bundlerequest.h"
#include "assets/loading/sceneload.h"
#include "assets/packs/builtinresources.h"
#include "assets/loading/iloadmanager.h"

#include "core/managers.h"

class LoadProgressUI;

/// The one entry through which the game loads asset packs, takes assets from them and lets them go again.
///
/// Packs are loaded into groups. A group is a name of the caller's choice, usually the id of the component that
/// needs them; a pack stays loaded until its last group is released.
///
///     LoadManager::LoadAssetBundle("icon/skill", assetId, [me = Ref(*this)] { me->Redraw(); }, true);
///     icon->src = LoadManager::GetBundleAsset<Sprite>("icon/skill", "fireball")->src;
///     LoadManager::UnloadAssetBundleGroup(assetId, true);
///
/// An asset lives for as long as somebody holds it, also when its pack is let go. So `unloadAllLoadedObjects`, which
/// most releases pass, destroys nothing that is in use; `resourcesUnload` lets go of what nobody holds.
class LoadManager : public M::BaseISingleton<LoadManager>, public BuiltInResources {
public:
    using Names = std::vector<std::string>;
    using Record = AssetBundleLoadAssetOperationLoadManager;

    /// True once packs may be used: the asset update has run. The start scene says so.
    static bool IsLoadLoadManagerAsset();
    /// Also takes the texts that came with the packs.
    static void IsLoadLoadManagerAsset(bool isAllowed);

    // Loading. When everything is there already, the callbacks run before the call returns, and the result reads as
    // false. Packs come with those they need. A background request shows no window and asks no question.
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

    // Assets of loaded packs; null when the pack is not loaded or holds no such asset. Nothing is loaded for it. With a
    // group, the pack and those it needs join it.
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
    /// The same as something to wait for; reads as none as above.
    template <class T>
    static AssetBundleRequest<T> GetBundleAssetAsync(std::string_view assetBundle, std::string_view asset, std::string_view group = "")
    {
        return { GetBundleAsset<T>(assetBundle, asset, group) };
    }

    // The same for packs that may have to be loaded from the cache first. A pack that fails gives none. A routine may
    // wait for the record that is given back.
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

    // Letting go.
    static bool IsInGroup(std::string_view assetBundle, std::string_view group);
    /// Takes the groups off all packs and lets those go that are left without one, as soon as they have arrived.
    static void UnloadAssetBundleGroup(BundleNames groups, bool unloadAllLoadedObjects, bool resourcesUnload = false);
    /// Takes a pack out of one group; without a group it goes only if it is in none.
    static void UnloadAssetBundle(BundleNames names, std::string_view group, bool unloadAllLoadedObjects, bool resourcesUnload = false);
    static void UnloadAllAssetBundle(bool unloadAllLoadedObjects = false, bool resourcesUnload = false);
    /// Packs that belong to no group.
    static void UnloadAllEmptyGroupAssetBundle(bool unloadAllLoadedObjects = false, bool resourcesUnload = false);

    // Scenes. The ones without a pack come with the program. `action` runs when all loads that are followed have ended;
    // only that of the last one does.
    static SceneLoad LoadLevelAsync(std::string level, std::function<void()> action = {}, bool isShowUI = true, float timeForClosingUI = 0);
    static SceneLoad LoadLevelAdditiveAsync(std::string level, std::function<void()> action, bool isShowUI = true);
    static void LoadLevelAdditiveAsync(Names levels, std::function<void()> action, bool isShowUI = true);
    /// From a pack that the manager has; none without it. These are not followed.
    static void LoadBundleLevel(std::string_view assetBundle, const std::string& level);
    static void LoadBundleLevelAdditive(std::string_view assetBundle, const std::string& level);
    static SceneLoad LoadBundleLevelAsync(std::string_view assetBundle, std::string level);
    static SceneLoad LoadBundleLevelAdditiveAsync(std::string_view assetBundle, std::string level);
    /// Unloads all scenes but these, and never the last one.
    static Routine UnloadCurrentSceneAsync(Names keepScenes);
    /// Hears the mean progress of the loads that are followed.
    static void SetProgress(std::function<void(float)> progress);

    // Loading screens; none without an interface.
    static void SetLoadUISetActive(bool isActive, float progress = -1);
    Ref<LoadProgressUI> LoadSceneUI() const { return loadSceneUI; }
    Ref<LoadProgressUI> LoadResourcesUI() const { return loadResourcesUI; }
    /// Another one by its template, made when it is first asked for.
    Ref<LoadProgressUI> GetLoadUI(const std::string& name);

    /// Lets go of assets that nobody holds, after so many seconds; a later call moves the time.
    static void ResourcesUnloadUnusedAssets(float time);

    /// Returns the same functions as an interface.
    static ILoadManager& Interface();

    void Reset();
    /// Ends all loads, resets it and takes it away, if there is one.
    static void Destroy();
    /// Everything is as at the program's start.
    static void Forget();

private:
    class LoadManagerInterface;
    struct Entry {
        bool HasFailed() const { return record->IsDone() && !record->m_AssetBundle; }

        std::shared_ptr<Record> record;
        Names groups;
        bool isReleased = false; // goes as soon as it has arrived
    };
    /// A request whose packs are still on their way to the tables.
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
    float sweepIn_ = 0;
};
