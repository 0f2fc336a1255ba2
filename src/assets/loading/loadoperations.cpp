#include "assets/loading/loadoperations.h"

#include "assets/packs/assetbundlemanager.h"

#include <spdlog/spdlog.h>

/// Returns whether the download is still running.
bool AssetBundleDownloadOperation::Update()
{
    if (done || !request->IsDone())
        return !done;
    done = true;
    error = request->Error();
    if (request->File()) {
        try {
            // A host with a later version of the game may use words that this one doesn't know. Players can still do everything else there.
            std::string mistake;
            assetBundle = New<AssetBundle>(assetBundleName, request->File(), &mistake);
            if (!mistake.empty())
                spdlog::warn("{}: {}", assetBundleName, mistake);
        } catch (const std::exception& wrong) { // the program can't read the pack's content
            error = wrong.what();
        }
    }
    return false;
}

/// Checks whether the pack was loaded, and then calls the callbacks. Returns false when the operation has ended.
bool AssetBundleLoadAssetOperationLoadManager::Update()
{
    if (m_AssetBundle)
        return false;
    const Ptr<LoadedAssetBundle> bundle = AssetBundleManager::GetLoadedAssetBundle(assetBundleName, loadDependencies, &DownloadingError);
    if (!bundle && DownloadingError.empty()) {
        progress = GetProgress();
        return true;
    }
    if (bundle) {
        progress = 1;
        m_AssetBundle = bundle->m_AssetBundle;
    } else {
        spdlog::error("Error:::{}", DownloadingError);
    }
    while (!onCompleted.empty()) { // no range loop, because a callback may add another one
        const auto call = std::move(onCompleted.front());
        onCompleted.erase(onCompleted.begin());
        Guard(nullptr, "a loaded asset pack", [&] { call(*this); });
    }
    return false;
}

float AssetBundleLoadAssetOperationLoadManager::GetProgress() const
{
    if (AssetBundleManager::IsAssetBundleDownloaded(assetBundleName))
        return 1;
    for (const auto& operation : AssetBundleManager::InProgressOperations)
        if (const auto* download = dynamic_cast<AssetBundleDownloadOperation*>(operation.get());
            download && download->assetBundleName == assetBundleName && download->request->IsFromWeb())
            return download->request->Progress();
    return -1;
}
