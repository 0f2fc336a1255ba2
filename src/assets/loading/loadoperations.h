#pragma once

#include "assets/packs/assetbundle.h"

class PackRequest;

/// Work on packs that the bundle manager steps every frame. A routine may wait for it: `co_await Until([op] { return op->IsDone(); })`.
class AssetBundleLoadOperation {
public:
    virtual ~AssetBundleLoadOperation() = default;
    /// False when it needs no more steps.
    virtual bool Update() = 0;
    virtual bool IsDone() const = 0;
};

/// Brings one pack into memory.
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
    Ptr<AssetBundle> assetBundle; // null until it succeeded
    std::string error;
    bool done = false;
};

/// The load manager's record of a pack. It answers requests for assets for as long as the manager keeps it.
class AssetBundleLoadAssetOperationLoadManager : public AssetBundleLoadOperation {
public:
    using Record = AssetBundleLoadAssetOperationLoadManager;

    explicit AssetBundleLoadAssetOperationLoadManager(std::string assetBundleName, bool loadDependencies = true)
        : assetBundleName(std::move(assetBundleName))
        , loadDependencies(loadDependencies)
    {
    }

    bool Update() override;
    /// Its pack is there, or failed.
    bool IsDone() const override { return m_AssetBundle || !DownloadingError.empty(); }

    template <class T> Ptr<T> GetAsset(std::string_view asset) const { return m_AssetBundle ? m_AssetBundle->Load<T>(asset) : nullptr; }
    template <class T>
    std::vector<Ptr<T>> GetAllAssets() const
    {
        return m_AssetBundle ? m_AssetBundle->LoadAll<T>() : std::vector<Ptr<T>>();
    }
    /// 0 to 1, or -1 while nobody knows.
    float GetProgress() const;

    const std::string assetBundleName;
    const bool loadDependencies;
    Ptr<AssetBundle> m_AssetBundle;
    std::string DownloadingError;
    float progress = 0;
    /// Called once, with this record, when the pack is there or has failed.
    std::vector<std::function<void(Record&)>> onCompleted;
};
