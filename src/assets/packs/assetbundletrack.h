#pragma once

#include "assets/loading/loadmanager.h"

#include "platform/ui/widgets.h"

#include <set>

/// Connects groups of packs to an object: they are unloaded when the object is destroyed.
class AssetBundleTrack : public Component {
public:
    /// Returns the object's tracker after adding this group. If the object no longer exists, it returns null, and with `autoUnloadIfNull`
    /// the group is unloaded at once. Loads that end late need that.
    static Ref<AssetBundleTrack> GetOrAddBundleTrack(Ref<GameObject> object, std::string_view key, bool autoUnloadIfNull = false);
    static Ref<AssetBundleTrack> GetOrAddTrack(Ref<GameObject> object, const std::vector<std::string>& keys, bool autoUnloadIfNull = false);

    /// Shows a picture from a pack, and loads the pack if necessary. If another picture was requested for the image in the meantime, this
    /// one isn't shown. The callback is called in any case, with null if the image no longer exists.
    static void GetSetImageSprite(
        Ref<Image> image, const std::string& bundle, const std::string& asset, std::function<void(Ref<Image>)> callBack = {});

    /// Returns an asset for an object if its pack is loaded, or else null. In both cases, the callback gets the asset as soon as it is
    /// available.
    template <class T>
    static Ptr<T> GetBundleObject(Ref<GameObject> owner, const std::string& bundle, const std::string& asset,
        std::function<void(Ptr<T>)> callBack = {}, std::string key = "")
    {
        if (key.empty() && owner)
            key = std::to_string(owner->Id());
        if (const Ptr<T> found = LoadManager::GetBundleAsset<T>(bundle, asset, key)) {
            if (!key.empty())
                GetOrAddBundleTrack(owner, key);
            if (callBack)
                callBack(found);
            return found;
        }
        LoadManager::LoadAssetBundle(
            bundle, key,
            [=] {
                if (GetOrAddBundleTrack(owner, key, /*autoUnloadIfNull=*/true) && callBack)
                    callBack(LoadManager::GetBundleAsset<T>(bundle, asset));
            },
            /*runInBackground=*/true);
        return nullptr;
    }

    std::vector<std::string> keys;

private:
    void OnDestroy() override;

    std::string wish_; // the picture that was requested last
};

/// The packs that one component loads, in a group of their own. Use it as a member of the component; its destructor unloads them.
class BundleUser {
public:
    ~BundleUser() { UnloadBundle(); }

    /// Returns the name of the packs' group.
    const std::string& assetID();
    /// Calls back when the pack is loaded, or at once if it already is. If there are several calls with the same `key`, only the last one
    /// calls back.
    void LoadAssetBundle(const std::string& assetBundle, const std::string& key, std::function<void()> callBack);
    /// Shows a picture from a pack, and loads the pack if necessary.
    void SetImageBundleSprite(
        Ref<Image> image, const std::string& bundle, const std::string& asset, std::function<void(Ref<Image>)> callBack = {});
    void UnloadBundle();

private:
    struct Packs {
        std::set<std::string> loading, loaded;
        struct Call {
            std::string pack;
            std::function<void()> call;
        };
        std::map<std::string, Call> waiting; // the key is that of the request
    };
    std::string m_assetID;
    std::shared_ptr<Packs> packs_ = std::make_shared<Packs>();
};

/// A component of a screen's template with the names of the packs that the screen needs: `<BundleReference
/// bundleRef="icon/skill,icon/rune"/>`.
class BundleReference : public Component {
public:
    /// Returns the packs that a template needs, without creating its object.
    static std::vector<std::string> AllBundleRef(std::string_view templateName);

    std::vector<std::string> bundleRef;
};

/// Loads packs under a group and calls back.
struct AppLoad {
    static void LoadAsset(BundleNames assetKeys, std::string cacheKey, OnBundles onComplete)
    {
        LoadManager::LoadAssetBundle(std::move(assetKeys), std::move(cacheKey), std::move(onComplete), /*runInBackground=*/false);
    }
};
