#pragma once

#include "assets/packs/asset.h"
#include "assets/packs/bundlerequest.h"
#include "assets/loading/sceneload.h"

#include <typeinfo>

/// An interface to the load manager, for code that must not depend on its class.
class ILoadManager {
public:
    virtual ~ILoadManager() = default;

    virtual bool I_IsValid() const = 0;
    virtual void I_UnloadAssetBundleGroup(BundleNames groups, bool unloadAllLoadedObjects, bool resourcesUnload) = 0;
    /// Returns an asset of a loaded pack, or null. With `key`, the pack is added to the group with that name, so that it stays loaded.
    template <std::derived_from<Asset> T>
    Ptr<T> I_GetBundleAsset(std::string_view assetBundle, std::string_view name, std::string_view key = "")
    {
        return std::static_pointer_cast<T>(FindAsset(assetBundle, name, key, typeid(T)));
    }
    virtual BundleLoad I_LoadAssetBundle(BundleNames assetBundle, std::string assetID, OnBundles onCompleted, bool runInBackground) = 0;
    virtual SceneLoad I_LoadLevelAsync(std::string level, std::function<void()> action) = 0;
    virtual bool I_IsLoadLoadManagerAsset() const = 0;
    virtual void I_IsLoadLoadManagerAsset(bool isAllowed) = 0;
    virtual void I_CreateInstance(bool dontDestroyOnLoad) = 0;
    virtual void I_Destroy() = 0;

protected:
    virtual Ptr<Asset> FindAsset(std::string_view assetBundle, std::string_view name, std::string_view key, const std::type_info& type) = 0;
};
