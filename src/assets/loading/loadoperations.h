#pragma once

#include "assets/packs/assetbundle.h"

class PackRequest;

/// An operation on packs, which the AssetBundleManager continues in every frame. A routine can wait for it: `co_await Until([op] { return
/// op->IsDone(); })`.
class AssetBundleLoadOperation {
public:
    virtual ~AssetBundleLoadOperation() = default;
    /// Continues the operation. Returns false when it has ended.
    virtual bool Update() = 0;
    virtual bool IsDone() const = 0;
};

/// Loads one pack into memory.
class AssetBundleDownloadOperation : public AssetBundleLoadOperation {
public:
    AssetBundleDownloadOperation(std::string assetBundleName, std::shared_ptr<PackRequest> request)
        : assetBundleName(std::move(assetBundleName))
        , request(std::move(request))
    {
    }

    bool Update() override;
    bool IsDone() const override { return done; }

    const std::string assetBundleName;
    const std::shared_ptr<PackRequest> request;
    Ptr<AssetBundle> assetBundle; // null until the pack was loaded successfully
    std::string error;
    bool done = false;
};

/// The load manager's record of a pack, from which its assets can be read as long as the pack is loaded.
class AssetBundleLoadAssetOperationLoadManager : public AssetBundleLoadOperation {
public:
    using Record = AssetBundleLoadAssetOperationLoadManager;

    explicit AssetBundleLoadAssetOperationLoadManager(std::string assetBundleName, bool loadDependencies = true)
        : assetBundleName(std::move(assetBundleName))
        , loadDependencies(loadDependencies)
    {
    }

    bool Update() override;
    /// Returns whether the pack was loaded, or loading it has failed.
    bool IsDone() const override { return m_AssetBundle || !DownloadingError.empty(); }

    template <class T> Ptr<T> GetAsset(std::string_view asset) const { return m_AssetBundle ? m_AssetBundle->Load<T>(asset) : nullptr; }
    template <class T>
    std::vector<Ptr<T>> GetAllAssets() const
    {
        return m_AssetBundle ? m_AssetBundle->LoadAll<T>() : std::vector<Ptr<T>>();
    }
    /// Returns the progress from 0 to 1, or -1 if it is unknown.
    float GetProgress() const;

    const std::string assetBundleName;
    const bool loadDependencies;
    Ptr<AssetBundle> m_AssetBundle;
    std::string DownloadingError;
    float progress = 0;
    /// Called once when the pack was loaded or has failed.
    std::vector<std::function<void(Record&)>> onCompleted;
};
