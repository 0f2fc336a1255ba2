#pragma once

#include "assets/loading/loadmanager.h"

#include "platform/ui/widgets.h"

/// Ties groups of packs to an object: they are released when it is destroyed.
class AssetBundleTrack : public Component {
public:
    /// The object's tracker, with this group added. When the object is gone the group is released at once if
    /// `autoUnloadIfNull`, which is how a late load gives back its packs, and the result is none.
    static Ref<AssetBundleTrack> GetOrAddBundleTrack(Ref<GameObject> object, std::string_view key, bool autoUnloadIfNull = false);
    static Ref<AssetBundleTrack> GetOrAddTrack(Ref<GameObject> object, const std::vector<std::string>& keys, bool autoUnloadIfNull = false);

    /// Shows a picture of a pack, which is loaded when it isn't there. The last picture asked for wins; a late one
    /// isn't shown. The callback comes in any case, with none when the image has gone.
    static void GetSetImageSprite(
        Ref<Image> image, const std::string& bundle, const std::string& asset, std::function<void(Ref<Image>)> callBack = {});

    /// An asset for that object: at once if its pack is loaded, else in the callback, which comes in both cases.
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
                if (GetOrAddBundleTrack(owner, key, true) && callBack)
                    callBack(LoadManager::GetBundleAsset<T>(bundle, asset));
            },
            true);
        return nullptr;
    }

    std::vector<std::string> keys;

private:
    void OnDestroy() override;

    std::string wish_; // the picture asked for last
};

/// The packs that one component loads, under a group of its own. Make it a member; it releases them when it dies.
class BundleUser {
public:
    ~BundleUser() { UnloadBundle(); }

    const std::string& assetID();
    /// Calls back when the pack is there: at once if it is. Of several calls for one `key`, only the last is made.
    void LoadAssetBundle(const std::string& assetBundle, const std::string& key, std::function<void()> callBack);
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
        std::map<std::string, Call> waiting; // by request key
    };
    std::string m_assetID;
    std::shared_ptr<Packs> packs_ = std::make_shared<Packs>();
};

/// Stands on a screen's template and names the packs it needs: `<BundleReference bundleRef="icon/skill,icon/rune"/>`.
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
        LoadManager::LoadAssetBundle(std::move(assetKeys), std::move(cacheKey), std::move(onComplete), false);
    }
};
