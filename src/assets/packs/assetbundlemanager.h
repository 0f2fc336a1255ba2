#pragma once

#include "assets/loading/loadoperations.h"
#include "assets/packs/packrequest.h"
#include "assets/update/versions.h"

#include "core/action.h"
#include "core/managers.h"

#include <optional>
#include <set>

/// A pack in memory, with a count of its references.
class LoadedAssetBundle {
public:
    LoadedAssetBundle(std::string name, Ptr<AssetBundle> bundle);

    /// Returns the number of references, including those that were added while the pack was loading.
    int32_t m_ReferencedCount();
    void m_ReferencedCount(int32_t count) { count_ = count; }

    // Number of references to packs that aren't in memory yet.
    static void AddAssetBundleReferenced(const std::string& name) { ++ReferencedDict[name]; }
    static void RemoveAssetBundleReferenced(const std::string& name) { --ReferencedDict[name]; }
    static inline std::map<std::string, int32_t> ReferencedDict;

    const std::string m_AssetBundleName;
    const Ptr<AssetBundle> m_AssetBundle;
    /// The packs on which this one depends. They stay in memory with it, even if their own counts are 0.
    std::vector<Ptr<AssetBundle>> needed;
    /// Called once when the pack is unloaded.
    Event<> unload;

private:
    int32_t count_;
};

/// Loads and unloads packs together with those they depend on, counts references, and stores the place and the version of each pack. Other
/// code should use LoadManager instead.
class AssetBundleManager : public M::BaseISingleton<AssetBundleManager> {
public:
    enum class LogMode : uint8_t { All, JustErrors };
    enum class LogType : uint8_t { Info, Warning, Error };
    static inline LogMode m_LogMode = LogMode::All;
    static void Log(LogType type, std::string_view text);

    // Loading and unloading.
    static void LoadAssetBundle(const std::string& name, bool loadDependencies = true);
    /// Downloads a pack from the content server to the cache; a battle server reads from a folder instead. The pack must be in the version
    /// lists.
    static std::shared_ptr<PackRequest> Fetch(const std::string& name);
    /// Returns null until the pack, and with `loadDependencies` also all that it depends on, is loaded. `error` is set if one of them has
    /// failed.
    static Ptr<LoadedAssetBundle> GetLoadedAssetBundle(std::string_view name, bool loadDependencies, std::string* error = nullptr);
    static bool IsAssetBundleDownloaded(std::string_view name) { return LoadedAssetBundles.contains(name); }
    /// Releases one reference. Returns true if it was the last.
    static bool UnloadAssetBundle(const std::string& name, bool loadDependencies);
    /// Continues an operation, now and in the next frames until it has ended.
    static void Step(std::shared_ptr<AssetBundleLoadOperation> operation);
    /// Clears cached dependencies and variants. Those from before the version lists arrived can be wrong.
    static void ForgetAnswers();
    /// Clears all packs and lists, so that the update can start again.
    static void ResetAssetBundleManagerInfo();

    static inline std::map<std::string, Ptr<LoadedAssetBundle>, std::less<>> LoadedAssetBundles;
    static inline std::set<std::string, std::less<>> DownloadingBundles;
    static inline std::map<std::string, std::string, std::less<>> DownloadingErrors;
    static inline std::vector<std::shared_ptr<AssetBundleLoadOperation>> InProgressOperations;
    static inline std::optional<AssetBundleManifest> AssetBundleManifestObject;

    // Versions and places.
    static inline AssetInfos assetInfos;
    /// Returns the hash of the pack's current version, or an empty text if the lists don't contain the pack.
    static std::string GetAssetHash128(std::string_view name);
    /// Returns whether the lists contain the pack, loaded or not. With `remapVariantName`, the name is first replaced by that of the
    /// player's variant.
    static bool HashAssetBundle(std::string_view name, bool remapVariantName);
    /// Returns whether the pack's current version is on the device.
    static bool GetAssetCaching(const std::string& name);
    static void SetAssetCaching(const std::string& name, bool isCached = true) { assetCachingDict[name] = isCached; }
    /// Returns all packs on which this one depends directly or indirectly, in the variants to load.
    static const std::vector<std::string>& GetAssetDependencies(const std::string& name);
    /// Returns the version and checksums that a download of the pack must have.
    static PackRequest::Wanted WantedOf(const std::string& name);
    /// Registers a pack that came with the program, so that it needs no download. Its version must be the current one.
    static void SetAssetPackLocation(const std::string& name, std::string path, uint64_t offset);

    /// The address from which packs are downloaded: that of the content server, with the platform's folder and "/".
    static inline std::string BaseDownloadingURL;
    /// Sets the address of the content server, which must end with "/". The folder for this platform is added to it.
    static void SetSourceAssetBundleURL(const std::string& address);
    /// Functions that return another address for single packs, or nothing. The first address that one returns is used.
    static inline std::vector<std::function<std::optional<std::string>(const std::string& name)>> overrideBaseDownloadingURL;
    /// Returns the address from which a pack is downloaded, without the pack's name.
    static std::string GetAssetBundleBaseDownloadingURL(const std::string& name);
    /// Returns the name of the folder for the platform on which the program runs.
    static std::string_view GetPlatformName();

    // Variants of packs, for example for languages: "lqzlanguages" can mean "lqzlanguages.en".
    static inline std::vector<std::string> ActiveVariants; // in the order of preference
    /// Registers a variant of a pack: "ui.en" is the variant "en" of "ui".
    static void SetAssetVariants(const std::string& name);
    /// Returns the name of the pack's active variant, or the same name if the pack has no variants.
    static std::string RemapVariantName(std::string_view name);

    void OnFrame() override;
    void OnDestroy() override;

private:
    struct PackPlace {
        std::string path;
        uint64_t offset = 0;
    };

    static bool LoadAssetBundleInternal(const std::string& name);
    static void Start(const std::string& name, std::shared_ptr<PackRequest> request);
    static void LoadDependencies(const std::string& name);
    static bool UnloadAssetBundleInternal(const std::string& name);
    static void ProcessFinishedOperation(AssetBundleLoadOperation& operation);
    static void ForgetDamaged(const std::string& name);

    static inline std::map<std::string, std::vector<std::string>, std::less<>> Dependencies;
    static inline std::map<std::string, bool> assetCachingDict;
    static inline std::map<std::string, std::vector<std::string>> assetDependenciesDict;
    static inline std::map<std::string, PackPlace> assetPackDownloadDict;
    static inline std::map<std::string, std::map<std::string, std::string>, std::less<>> assetVariantsDict;
    static inline std::map<std::string, std::string, std::less<>> remapVariantNameDict;

    size_t next_ = 0; // index of the operation with which the next frame continues
};
