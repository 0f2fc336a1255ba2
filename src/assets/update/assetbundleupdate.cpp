#include "assets/update/assetbundleupdate.h"

#include "assets/update/updatetestingui.h"
#include "core/languagecoverdata.h"

#include <fmt/format.h>

DESCRIBE(AssetBundleUpdate, useServerMode, autoDestroy, runInBackground)

// The steps of a request, from the names of packs until they are in memory.

namespace {

/// Returns a random identifier such as "0a1b2c3d-4e5f-6071-8293-a4b5c6d7e8f9".
std::string NewGuid()
{
    static std::random_device device;
    std::string digits;
    for (int i = 0; i < 4; ++i)
        digits += fmt::format("{:08x}", device());
    for (const size_t place : { 8, 13, 18, 23 })
        digits.insert(place, "-");
    return digits;
}

/// Returns the packs in the active variants, if `loadDependencies` together with those on which they depend.
AssetBundleUpdate::Names WholeRequest(const AssetBundleUpdate::Names& request, bool loadDependencies)
{
    return loadDependencies ? AssetBundleUpdate::CheckAssetDependencies(request)
                            : AssetBundleUpdate::CheckAssetBestVariant(AssetBundleUpdate::RemoveSameRequest(request));
}

}

std::string AssetBundleUpdate::GetNewRequestGuid() { return NewGuid(); }

std::string AssetBundleUpdate::LoadAssets(Names request, bool checkCaching, std::string key, bool loadDependencies, bool isCheckAsset)
{
    if (key.empty())
        key = GetNewRequestGuid();
    running_[key] = Start(IELoadAssets(key, std::move(request), checkCaching, loadDependencies, isCheckAsset));
    return key;
}

const AssetBundleUpdate::Names& AssetBundleUpdate::GetRequest(const std::string& key) const
{
    static const Names none;
    const auto found = requestDict.find(key);
    return found == requestDict.end() ? none : found->second;
}

/// Loads the packs of a request. An exception becomes a failure of the request, so that its callbacks are called.
Routine AssetBundleUpdate::IELoadAssets(std::string key, Names request, bool checkCaching, bool loadDependencies, bool isCheckAsset)
{
    try {
        co_await IERequest(key, request, checkCaching, loadDependencies, isCheckAsset);
    } catch (const std::exception& error) {
        SetError(112, error.what()); // "A file can't be loaded. ({0})"
        Fail(key, request);
    }
}

/// Downloads the missing packs and loads all that were requested. Packs that turn out to be damaged are downloaded once more.
Routine AssetBundleUpdate::IERequest(std::string key, Names request, bool checkCaching, bool loadDependencies, bool isCheckAsset)
{
    if (m_State == AssetBundleUpdateState::None || IsDone())
        m_State = AssetBundleUpdateState::StartLoad;
    while (!IsInitialize && !ignoreInitialize)
        co_await NextFrame();
    if (requestDict.empty())
        m_error.clear(); // the error belongs to an earlier request
    if (!request.empty() || !Replace(key, request, request)) // a request without names gets them from the caller's function
        Register(key, isCheckAsset ? request : WholeRequest(request, loadDependencies));
    for (bool isFirst = true;; isFirst = false) {
        const Names missing = CheckAssetBundleVersion(GetRequest(key)), fetched = checkCaching || !isFirst ? missing : GetRequest(key);
        if (!missing.empty())
            co_await IEFetch(key, missing);
        if (!missing.empty() && !downloadNetworkYes)
            co_return Refuse(key, request, missing);
        if (HasFailed())
            co_return Fail(key, request);
        Replace(key, request, fetched);
        const auto error = New<std::string>();
        co_await IELoad(key, request, loadDependencies, error);
        if (error->empty())
            co_return Complete(key, request);
        if (!isFirst || CheckAssetBundleVersion(GetRequest(key)).empty()) {
            SetError(112, *error); // "A file can't be loaded. ({0})"
            co_return Fail(key, request);
        }
        Register(key, Release(key)); // some packs on the device were damaged, so the loop downloads them
    }
}

/// Downloads packs if the player allows it.
Routine AssetBundleUpdate::IEFetch(std::string key, Names missing)
{
    Queue(missing);
    co_await IEAsk(key);
    networkDownload = downloadNetworkYes;
    if (downloadNetworkYes)
        co_await IEDownloadNetworkAssetBundle(key, missing);
}

/// Adds references to the packs of a request, so that they stay in memory while it runs.
void AssetBundleUpdate::Register(const std::string& key, Names names)
{
    for (const std::string& name : names)
        LoadedAssetBundle::AddAssetBundleReferenced(name);
    requestDict[key] = std::move(names);
}

/// Tells the caller which packs were downloaded, so that it can request others instead. Returns whether the caller has such a function.
bool AssetBundleUpdate::Replace(const std::string& key, Names& request, const Names& fetched)
{
    const auto other = OnNetCompletedNewRequest.extract(key);
    if (!other)
        return false;
    for (const std::string& name : GetRequest(key))
        LoadedAssetBundle::RemoveAssetBundleReferenced(name);
    request = CheckAssetBestVariant(other.mapped()(*this, request, fetched));
    Register(key, CheckAssetDependencies(request));
    return true;
}

/// Asks the player before a download. The window covers the game, so it is shown only for large downloads; over a wireless network it only
/// shows the progress.
Routine AssetBundleUpdate::IEAsk(std::string key)
{
    if (IsServerMode || runInBackground)
        downloadNetworkYes = true;
    const auto ask = OnNetRequestDownloadwork.find(key);
    if (!downloadNetworkYes && ask != OnNetRequestDownloadwork.end()) {
        co_await ask->second(*this);
    } else if (!downloadNetworkYes) {
        if (!testingNetAssetUI && UpdateTestingUI::IsLarge(newDownloadFromNetworkSize))
            testingNetAssetUI = UpdateTestingUI::CreateTestingNetAssetUI();
        if (testingNetAssetUI)
            co_await testingNetAssetUI->WaitClick(*this);
        else
            downloadNetworkYes = true;
    }
    if (downloadNetworkYes && testingNetAssetUI)
        Start(testingNetAssetUI->DownloadNetAsset(*this));
}

/// Waits until all packs of the request are loaded or have failed. `error` is set to the reason of a failure.
Routine AssetBundleUpdate::IELoad(std::string key, Names request, bool loadDependencies, Ptr<std::string> error)
{
    m_State = AssetBundleUpdateState::DownloadCaching;
    asyncUploadTimeSlice.UpdateTimeSlice();
    const Names names = GetRequest(key); // a copy, because callbacks may change the list
    for (const std::string& name : names) {
        if (!AssetBundleManager::GetAssetHash128(name).empty())
            AssetBundleManager::LoadAssetBundle(name, loadDependencies);
        if (asyncUploadTimeSlice.waite())
            co_await NextFrame();
    }
    for (bool isSettled = false; !isSettled;) {
        isSettled = IsSettled(key, loadDependencies, *error);
        OnDownloadUpdate(*this, request, key);
        if (!isSettled)
            co_await NextFrame();
    }
}

/// Returns whether each pack of the request is loaded or has failed. Also sums up the progress of all requests.
bool AssetBundleUpdate::IsSettled(const std::string& key, bool loadDependencies, std::string& error)
{
    cacheTotal_ = cacheCurrent_ = 0;
    bool isSettled = true;
    for (const auto& [each, names] : requestDict) {
        for (const std::string& name : names) {
            const auto info = AssetBundleManager::assetInfos.find(name);
            if (info == AssetBundleManager::assetInfos.end())
                continue;
            std::string why;
            const bool isThere = bool(AssetBundleManager::GetLoadedAssetBundle(name, loadDependencies, &why));
            cacheTotal_ += info->second.size;
            cacheCurrent_ += isThere ? info->second.size : 0;
            if (each != key)
                continue;
            isSettled &= isThere || !why.empty();
            if (!why.empty())
                error = why;
        }
    }
    return isSettled;
}

float AssetBundleUpdate::cacheProgress() const { return cacheTotal_ > 0 ? float(cacheCurrent_) / float(cacheTotal_) : IsDone() ? 1 : 0; }

/// Ends a request whose packs are all loaded.
void AssetBundleUpdate::Complete(const std::string& key, const Names& request)
{
    OnAutoLoad(*this, Names(GetRequest(key)), key);
    OnDownloadCompleted(*this, request, key);
    RemoveRequestDict(key);
    OnCompleted(*this, request, key);
    if (requestDict.empty())
        ForgetListeners();
    EndIfIdle();
}

/// Ends a request whose download the player has refused.
void AssetBundleUpdate::Refuse(const std::string& key, const Names& request, const Names& missing)
{
    RemoveRequestDict(key);
    for (const std::string& name : missing) { // packs that other requests need are still downloaded
        const bool isWanted = std::ranges::any_of(
            requestDict, [&](const auto& other) { return std::ranges::find(other.second, name) != other.second.end(); });
        if (!isWanted && downloads_.erase(name))
            std::erase(waiting_, name);
    }
    OnNetDownloadCancel(*this, request, key);
    EndIfIdle();
}

/// Ends a request that has failed.
void AssetBundleUpdate::Fail(const std::string& key, const Names& request)
{
    RemoveRequestDict(key);
    OnFailed(*this, request, key);
    EndIfIdle();
}

void AssetBundleUpdate::GiveUp()
{
    downloading_.Stop();
    LeaveDownloads();
    m_error = "the update begins anew";
    for (const auto& [key, names] : std::map(requestDict)) {
        running_[key].Stop();
        Fail(key, names);
    }
}

/// Removes a request, and releases its packs.
void AssetBundleUpdate::RemoveRequestDict(const std::string& key)
{
    if (!requestDict.contains(key))
        return;
    Release(key);
    if (requestDict.empty())
        m_State = AssetBundleUpdateState::Finsh;
}

/// Releases the packs that the request kept in memory, and returns their names.
AssetBundleUpdate::Names AssetBundleUpdate::Release(const std::string& key)
{
    const Names names = requestDict.extract(key).mapped();
    for (const std::string& name : names) {
        LoadedAssetBundle::RemoveAssetBundleReferenced(name);
        AssetBundleManager::UnloadAssetBundle(name, /*loadDependencies=*/true);
    }
    return names;
}

/// Removes all handlers after a success. After a failure they stay, because the caller may try again.
void AssetBundleUpdate::ForgetListeners()
{
    for (RequestEvent* event : { &OnAutoLoad, &OnDownloadCompleted, &OnDownloadUpdate, &OnNetDownloadCancel, &OnFailed })
        event->Clear();
    OnDownloadNetWWWsError.Clear();
    OnNetRequestDownloadwork.clear();
    OnNetCompletedNewRequest.clear();
}

/// Ends the work of this updater if it has no other request. With `autoDestroy`, the updater is destroyed.
void AssetBundleUpdate::EndIfIdle()
{
    if (!requestDict.empty())
        return;
    m_State = AssetBundleUpdateState::Finsh;
    if (autoDestroy)
        DestroyAssetBundleUpdate(*this);
}

Routine AssetBundleUpdate::IEDownloadFromNetYes(Ref<AssetBundleUpdate> update)
{
    update->downloadNetworkYes = true;
    co_await EndOfFrame();
}

Routine AssetBundleUpdate::IEDownloadFromNetNo(Ref<AssetBundleUpdate> update)
{
    update->downloadNetworkYes = false;
    co_await EndOfFrame();
}

Ref<AssetBundleUpdate> AssetBundleUpdate::CreateUpdate(bool dontDestroyOnLoad)
{
    const auto object = TheWorld().Create("AssetBundleUpdate");
    if (dontDestroyOnLoad)
        KeepOnLoad(*object);
    return object->Add<AssetBundleUpdate>();
}

void AssetBundleUpdate::DestroyAssetBundleUpdate(Ref<AssetBundleUpdate> update)
{
    if (update)
        update->object->Destroy();
}

/// The first updater also downloads the version lists.
void AssetBundleUpdate::OnCreate()
{
    if (!IsInitialize && !IsInInitialize)
        ResetInit(AssetBundleManager::ActiveVariants, "");
}

AssetBundleUpdate::Names AssetBundleUpdate::LoadFirstAssets(Ref<AssetBundleUpdate>, const Names&, const Names&)
{
    return CheckAssetDependencies({ "loadmanager/resources", "db", "shadervariant" });
}

/// Restarts all requests that were interrupted when the component was disabled.
void AssetBundleUpdate::OnEnable()
{
    for (const auto& [key, names] : std::exchange(requestDict, {})) {
        for (const std::string& name : names)
            LoadedAssetBundle::RemoveAssetBundleReferenced(name);
        LoadAssets(names, /*checkCaching=*/true, key);
    }
}

/// Stops the downloads. `OnEnable` begins them again.
void AssetBundleUpdate::OnDisable()
{
    LeaveDownloads();
    CancelAsyncInit();
}
