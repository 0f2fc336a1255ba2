/*
 * Shows pictures from asset packs and ties the packs' groups to the life of whoever needs them.
 * AssetBundleTrack collects group keys on an object and unloads those groups when the object is
 * destroyed. BundleUser instead loads under one generated group ID and keeps its own record of
 * loading, loaded and waiting packs. In both, loading ends in a callback that first checks whether
 * its owner still exists and whether the request is still the current one.
 */
#include "assets/packs/assetbundletrack.h"

#include "assets/update/assetbundleupdate.h"

#include "platform/ui/templates.h"

DESCRIBE(AssetBundleTrack, keys)
DESCRIBE(BundleReference, bundleRef)

Ref<AssetBundleTrack> AssetBundleTrack::GetOrAddBundleTrack(Ref<GameObject> object, std::string_view key, bool autoUnloadIfNull)
{
    return GetOrAddTrack(object, key.empty() ? std::vector<std::string>() : std::vector { std::string(key) }, autoUnloadIfNull);
}

// An object has one tracker, which collects the keys of several groups. A key that is already in
// the list isn't added again, so OnDestroy passes it once.
Ref<AssetBundleTrack> AssetBundleTrack::GetOrAddTrack(Ref<GameObject> object, const std::vector<std::string>& keys, bool autoUnloadIfNull)
{
    if (!object) {
        if (autoUnloadIfNull && !keys.empty())
            LoadManager::UnloadAssetBundleGroup(keys, /*unloadAllLoadedObjects=*/true);
        return nullptr;
    }
    const auto found = object->Find<AssetBundleTrack>();
    const auto track = found ? found : object->Add<AssetBundleTrack>();
    for (const std::string& key : keys)
        if (std::ranges::find(track->keys, key) == track->keys.end())
            track->keys.push_back(key);
    return track;
}

/// Unloads the groups.
void AssetBundleTrack::OnDestroy()
{
    if (!keys.empty())
        LoadManager::UnloadAssetBundleGroup(keys, /*unloadAllLoadedObjects=*/true);
}

void AssetBundleTrack::GetSetImageSprite(
    Ref<Image> image, const std::string& bundle, const std::string& asset, std::function<void(Ref<Image>)> callBack)
{
    const auto tell = [callBack](Ref<Image> to) {
        if (callBack)
            callBack(to);
    };
    if (!image)
        return tell(image);
    const std::string key = std::to_string(image->object->Id()), wish = bundle + '/' + asset;
    const auto track = GetOrAddBundleTrack(image->object, key);
    // Set before the pack is looked up, so that even a picture that is ready at once outdates an
    // earlier load. If "a/1" is requested and then "b/2", the end of the first load finds "b/2"
    // here and leaves the image alone.
    track->wish_ = wish;
    if (const auto sprite = LoadManager::GetBundleAsset<Sprite>(bundle, asset, key)) {
        image->src = sprite->src;
        return tell(image);
    }
    LoadManager::LoadAssetBundle(
        bundle, key,
        [=, object = image->object] {
            // If the object was destroyed during the load, its OnDestroy came too early for this
            // pack, so the group is unloaded here.
            const auto late = GetOrAddBundleTrack(object, key, /*autoUnloadIfNull=*/true);
            const auto sprite = LoadManager::GetBundleAsset<Sprite>(bundle, asset);
            if (late && late->wish_ == wish && sprite && image)
                image->src = sprite->src;
            tell(image);
        },
        /*runInBackground=*/true);
}

const std::string& BundleUser::assetID()
{
    if (m_assetID.empty())
        m_assetID = AssetBundleUpdate::GetNewRequestGuid();
    return m_assetID;
}

void BundleUser::LoadAssetBundle(const std::string& assetBundle, const std::string& key, std::function<void()> callBack)
{
    // Comes before the check for loaded packs. Otherwise an older request with this key could end
    // later and replace the newer result.
    packs_->waiting.erase(key);
    if (packs_->loaded.contains(assetBundle))
        return callBack();
    packs_->waiting[key] = { assetBundle, std::move(callBack) };
    // If the pack is already loading, the end of that load also serves this request.
    if (!packs_->loading.insert(assetBundle).second)
        return;
    const std::weak_ptr<Packs> packs = packs_; // weak, because the callback must not run after the owner was destroyed
    LoadManager::LoadAssetBundle({ .names = assetBundle,
        .group = assetID(),
        .onCompleted =
            [packs, assetBundle] {
                const auto here = packs.lock();
                if (!here)
                    return;
                here->loading.erase(assetBundle);
                here->loaded.insert(assetBundle);
                // The calls are collected first and run after the loop, because a call may request
                // another pack and so change `waiting`.
                std::vector<std::function<void()>> calls;
                std::erase_if(here->waiting, [&](auto& each) {
                    const bool isMeant = each.second.pack == assetBundle;
                    if (isMeant)
                        calls.push_back(each.second.call);
                    return isMeant;
                });
                for (const auto& call : calls)
                    Guard(nullptr, "a loaded asset pack", call);
            },
        .onFailed =
            [packs, assetBundle](const std::string&) {
                if (const auto here = packs.lock())
                    here->loading.erase(assetBundle); // the next request for this pack tries again
            },
        .runInBackground = true });
}

void BundleUser::SetImageBundleSprite(
    Ref<Image> image, const std::string& bundle, const std::string& asset, std::function<void(Ref<Image>)> callBack)
{
    // A newer picture for the same image replaces the waiting request, whose callBack then isn't
    // called.
    LoadAssetBundle(bundle, std::to_string(image ? image->Id() : 0), [=] {
        if (const auto sprite = LoadManager::GetBundleAsset<Sprite>(bundle, asset); image && sprite)
            image->src = sprite->src;
        if (callBack)
            callBack(image);
    });
}

void BundleUser::UnloadBundle()
{
    if (m_assetID.empty())
        return;
    LoadManager::UnloadAssetBundleGroup(std::exchange(m_assetID, ""), /*unloadAllLoadedObjects=*/true);
    // Pending loads hold only weak pointers to the old record, so their callbacks find nothing and
    // end. The next load starts with a new group ID.
    packs_ = std::make_shared<Packs>();
}

std::vector<std::string> BundleReference::AllBundleRef(std::string_view templateName)
{
    const auto* named = templates.Setting<std::vector<std::string>>(templateName, Class::Of<BundleReference>(), "bundleRef");
    return named ? AssetBundleUpdate::RemoveSameRequest(*named) : std::vector<std::string>();
}
