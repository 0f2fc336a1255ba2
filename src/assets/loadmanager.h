#pragma once

#include "assetbundle.h"
#include "bundlerequest.h"

/// The one entry through which the game loads asset packs, takes assets from them and lets them go again.
///
/// Packs are loaded into groups. A group is a name of the caller's choice, usually the id of the component that
/// needs them; a pack stays loaded until its last group is released.
///
///     LoadManager::LoadAssetBundle("icon/skill", assetId, [me = Keep(this)] { me->Redraw(); }, true);
///     icon->src = LoadManager::GetBundleAsset<Sprite>("icon/skill", "fireball")->src;
///     LoadManager::UnloadAssetBundleGroup(assetId, true);
class LoadManager {
public:
    static bool IsValid() { return true; }

    /// True once packs may be used: the asset update has run.
    static bool IsLoadLoadManagerAsset();

    // Loading. Without a fetch or a load nothing is under way afterwards, and the callbacks have run already. Packs
    // come with those they need. A background request shows no window and asks no question.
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
        return LoadAssetBundle({ .names = std::move(names), .group = std::move(group), .onCompleted = std::move(onCompleted),
            .runInBackground = runInBackground });
    }

    // Assets of loaded packs; none when the pack is not loaded or holds no such asset. With a group the pack joins it.
    template <class T>
    static Ptr<T> GetBundleAsset(std::string_view assetBundle, std::string_view asset, std::string_view group = "")
    {
        const Ptr<AssetBundle> bundle = Loaded(assetBundle, group);
        return bundle ? bundle->Load<T>(asset) : nullptr;
    }
    template <class T>
    static std::vector<Ptr<T>> GetBundleAllAsset(std::string_view assetBundle, std::string_view group = "")
    {
        const Ptr<AssetBundle> bundle = Loaded(assetBundle, group);
        return bundle ? bundle->LoadAll<T>() : std::vector<Ptr<T>>();
    }

    // Groups.
    static bool IsInGroup(std::string_view assetBundle, std::string_view group);
    /// Takes the group off every pack and lets those go that are left without one.
    static void UnloadAssetBundleGroup(BundleNames groups, bool unloadAllLoadedObjects, bool resourcesUnload = false);

private:
    static Ptr<AssetBundle> Loaded(std::string_view name, std::string_view group);
};
