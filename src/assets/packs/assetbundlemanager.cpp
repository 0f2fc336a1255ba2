#include "assets/packs/assetbundlemanager.h"

#include "assets/packs/bundlecache.h"

#include <fmt/format.h>

DESCRIBE(AssetBundleManager)

namespace {

const bool isResetKnown = OnFreshStart([] {
    AssetBundleManager::ResetAssetBundleManagerInfo();
    AssetBundleManager::assetInfos.clear();
    AssetBundleManager::BaseDownloadingURL.clear();
    AssetBundleManager::overrideBaseDownloadingURL.clear();
});

}

LoadedAssetBundle::LoadedAssetBundle(std::string name, Ptr<AssetBundle> bundle)
    : m_AssetBundleName(std::move(name))
    , m_AssetBundle(std::move(bundle))
    , count_(1) // the load itself counts as the first reference
{
}

int32_t LoadedAssetBundle::m_ReferencedCount()
{
    if (const auto pending = ReferencedDict.extract(m_AssetBundleName))
        count_ += pending.mapped();
    return count_;
}

void AssetBundleManager::LoadAssetBundle(const std::string& name, bool loadDependencies)
{
    if (!AssetBundleManifestObject) { // the error is also stored, for code that waits for the pack
        DownloadingErrors[name] = "Please initialize AssetBundleManifest by calling AssetBundleManager.Initialize()";
        return spdlog::error("{}", DownloadingErrors[name]);
    }
    const bool isKnown = LoadAssetBundleInternal(name);
    if (loadDependencies && !(isKnown && Dependencies.contains(name)))
        LoadDependencies(name);
}

void AssetBundleManager::Log(LogType type, std::string_view text)
{
    if (type == LogType::Error)
        spdlog::error("[AssetBundleManager] {}", text);
    else if (m_LogMode == LogMode::All)
        spdlog::info("[AssetBundleManager] {}", text);
}

/// Begins to load a pack that is on the device, and returns false. If it is loaded or loading already, adds a reference instead and returns
/// true, as it does for unknown packs.
bool AssetBundleManager::LoadAssetBundleInternal(const std::string& name)
{
    if (const auto loaded = LoadedAssetBundles.find(name); loaded != LoadedAssetBundles.end()) {
        loaded->second->m_ReferencedCount(loaded->second->m_ReferencedCount() + 1);
        return true;
    }
    if (DownloadingBundles.contains(name)) {
        LoadedAssetBundle::AddAssetBundleReferenced(name);
        return true;
    }
    if (!assetInfos.contains(name)) {
        DownloadingErrors[name] = fmt::format("no version list knows the asset pack {}", name);
        return true;
    }
    PackRequest::Wanted wanted = WantedOf(name);
    const auto installed = assetPackDownloadDict.find(name);
    if (installed != assetPackDownloadDict.end())
        // without MD5 only the CRC is checked, which is enough for packs that came with the program; a downloaded one could be forged to
        // match it
        wanted.md5.clear();
    const PackPlace place = installed != assetPackDownloadDict.end()
        ? installed->second
        : PackPlace { TheWorld().Get<BundleCache>().PathOf(name, wanted.version), 0 };
    Start(name, PackRequest::FromFile(TheWorld(), place.path, place.offset, wanted));
    return false;
}

std::shared_ptr<PackRequest> AssetBundleManager::Fetch(const std::string& name)
{
    const std::string address = GetAssetBundleBaseDownloadingURL(name) + name;
    return address.starts_with("http") ? PackRequest::FromWeb(TheWorld(), address, WantedOf(name))
                                       : PackRequest::FromFile(TheWorld(), address + ".pack", 0, WantedOf(name));
}

/// Begins to read a pack from its file.
void AssetBundleManager::Start(const std::string& name, std::shared_ptr<PackRequest> request)
{
    DownloadingErrors.erase(name);
    DownloadingBundles.insert(name);
    Step(std::make_shared<AssetBundleDownloadOperation>(name, std::move(request)));
}

/// Begins to load all packs on which this one depends.
void AssetBundleManager::LoadDependencies(const std::string& name)
{
    const std::vector<std::string> needed = GetAssetDependencies(name);
    if (needed.empty())
        return;
    for (const std::string& other : needed)
        LoadAssetBundleInternal(other);
    Dependencies[name] = needed;
}

Ptr<LoadedAssetBundle> AssetBundleManager::GetLoadedAssetBundle(std::string_view name, bool loadDependencies, std::string* error)
{
    const auto fail = [&](std::string_view of) {
        const auto found = DownloadingErrors.find(of);
        if (found != DownloadingErrors.end() && error)
            *error = found->second;
        return found != DownloadingErrors.end();
    };
    const auto loaded = LoadedAssetBundles.find(name);
    if (fail(name) || loaded == LoadedAssetBundles.end())
        return nullptr;
    const auto needed = Dependencies.find(name);
    if (!loadDependencies || needed == Dependencies.end())
        return loaded->second;
    std::vector<Ptr<AssetBundle>> packs;
    for (const std::string& other : needed->second) {
        const auto found = LoadedAssetBundles.find(other);
        if (fail(other) || found == LoadedAssetBundles.end()) // if one has failed, waiting longer would be useless
            return nullptr;
        packs.push_back(found->second->m_AssetBundle);
    }
    loaded->second->needed = std::move(packs);
    return loaded->second;
}

bool AssetBundleManager::UnloadAssetBundle(const std::string& name, bool loadDependencies)
{
    const bool isGone = UnloadAssetBundleInternal(name);
    if (loadDependencies) {
        if (const auto needed = Dependencies.extract(name))
            for (const std::string& other : needed.mapped())
                UnloadAssetBundleInternal(other);
    }
    return isGone;
}

/// Releases one reference, also to a pack whose dependencies failed. Returns true if it was the last.
bool AssetBundleManager::UnloadAssetBundleInternal(const std::string& name)
{
    if (const auto loaded = LoadedAssetBundles.find(name); loaded != LoadedAssetBundles.end()) {
        const Ptr<LoadedAssetBundle> bundle = loaded->second;
        const int32_t count = bundle->m_ReferencedCount();
        bundle->m_ReferencedCount(count - 1);
        if (count != 1)
            return false;
        LoadedAssetBundles.erase(name);
        std::exchange(bundle->unload, {})();
        return true;
    }
    if (DownloadingBundles.contains(name)) // the load itself counts as a reference
        return --LoadedAssetBundle::ReferencedDict[name] < 0;
    const auto pending = LoadedAssetBundle::ReferencedDict.find(name);
    if (pending == LoadedAssetBundle::ReferencedDict.end())
        return false;
    if (--pending->second > 0)
        return false;
    LoadedAssetBundle::ReferencedDict.erase(pending);
    return true;
}

void AssetBundleManager::Step(std::shared_ptr<AssetBundleLoadOperation> operation)
{
    if (operation->Update())
        InProgressOperations.push_back(std::move(operation));
    else
        ProcessFinishedOperation(*operation);
}

/// Registers a pack that was loaded, or the reason why that has failed.
void AssetBundleManager::ProcessFinishedOperation(AssetBundleLoadOperation& operation)
{
    const auto* download = dynamic_cast<AssetBundleDownloadOperation*>(&operation);
    if (!download)
        return;
    const std::string& name = download->assetBundleName;
    DownloadingBundles.erase(name);
    if (download->assetBundle) {
        const auto loaded = New<LoadedAssetBundle>(name, download->assetBundle);
        if (loaded->m_ReferencedCount() > 0) // the pack may have been released while it was loading
            LoadedAssetBundles[name] = loaded;
        return SetAssetCaching(name);
    }
    if (const auto pending = LoadedAssetBundle::ReferencedDict.find(name);
        pending != LoadedAssetBundle::ReferencedDict.end() && pending->second < 0)
        LoadedAssetBundle::ReferencedDict.erase(pending);
    if (BaseDownloadingURL.starts_with("http") && !download->request->IsFromWeb())
        ForgetDamaged(name);
    DownloadingErrors[name] = fmt::format("Failed downloading bundle {} from {}: {}", name, download->request->Address(), download->error);
}

/// Makes sure that the next request downloads the pack again. If the damaged file came with the program, the cached one stays, because that
/// may be good.
void AssetBundleManager::ForgetDamaged(const std::string& name)
{
    if (assetPackDownloadDict.erase(name) == 0)
        TheWorld().Get<BundleCache>().Drop(name, GetAssetHash128(name));
    assetCachingDict.erase(name);
}

/// Continues at most 50 operations per frame; the next frame continues where this one stopped.
void AssetBundleManager::OnFrame()
{
    for (int steps = 50; steps > 0 && next_ < InProgressOperations.size(); --steps) {
        const auto operation = InProgressOperations[next_];
        if (operation->Update()) {
            ++next_;
            continue;
        }
        std::erase(InProgressOperations, operation); // not erased by index, because Update may have changed the list
        ProcessFinishedOperation(*operation);
    }
    if (next_ >= InProgressOperations.size())
        next_ = 0;
}

void AssetBundleManager::ResetAssetBundleManagerInfo()
{
    for (const auto& [name, bundle] : std::exchange(LoadedAssetBundles, {}))
        std::exchange(bundle->unload, {})();
    LoadedAssetBundle::ReferencedDict.clear(); // the loads that they belong to are cancelled here
    DownloadingErrors.clear();
    DownloadingBundles.clear();
    InProgressOperations.clear();
    AssetBundleManifestObject.reset();
    ActiveVariants.clear();
    Dependencies.clear();
    assetPackDownloadDict.clear();
    assetVariantsDict.clear();
    ForgetAnswers();
}

void AssetBundleManager::ForgetAnswers()
{
    assetCachingDict.clear();
    assetDependenciesDict.clear();
    remapVariantNameDict.clear();
}

void AssetBundleManager::OnDestroy()
{
    if (I() == Ref<AssetBundleManager>(*this))
        ResetAssetBundleManagerInfo();
    M::BaseISingleton<AssetBundleManager>::OnDestroy();
}
