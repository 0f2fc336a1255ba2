#pragma once

#include "assets/loading/loadoperations.h"
#include "assets/packs/packrequest.h"
#include "assets/update/versions.h"

#include "core/action.h"
#include "core/managers.h"

#include <optional>
#include <set>

/// A pack in memory, and how many asked for it.
class LoadedAssetBundle {
public:
    LoadedAssetBundle(std::string name, Ptr<AssetBundle> bundle);

    /// Takes in the references that were counted while it was loading.
    int32_t m_ReferencedCount();
    void m_ReferencedCount(int32_t count) { count_ = count; }

    // References to packs that aren't in memory yet.
    static void AddAssetBundleReferenced(const std::string& name) { ++ReferencedDict[name]; }
    static void RemoveAssetBundleReferenced(const std::string& name) { --ReferencedDict[name]; }
    static inline std::map<std::string, int32_t> ReferencedDict;

    const std::string m_AssetBundleName;
    const Ptr<AssetBundle> m_AssetBundle;
    /// What it needs stays in memory with it, whatever the counts of those packs say.
    std::vector<Ptr<AssetBundle>> needed;
    /// Called once, when it is let go.
    Event<> unload;

private:
    int32_t count_;
};

/// The keeper of all packs in memory: loads them with those that they need, counts who asked, and knows where each one
/// lies and which version it has. The game goes through LoadManager.
class AssetBundleManager : public M::BaseISingleton<AssetBundleManager> {
public:
    enum class LogMode : uint8_t { All, JustErrors };
    enum class LogType : uint8_t { Info, Warning, Error };
    static inline LogMode m_LogMode = LogMode::All;
    static void Log(LogType type, std::string_view text);

    // Loading and letting go.
    static void LoadAssetBundle(const std::string& name, bool loadDependencies = true);
    /// From the content server, through the cache; a battle server's is a folder. The lists must know the pack.
    static std::shared_ptr<PackRequest> Fetch(const std::string& name);
    /// Returns null until the pack, and with `loadDependencies` all that it needs, are there. `error` is set if one has failed.
    static Ptr<LoadedAssetBundle> GetLoadedAssetBundle(std::string_view name, bool loadDependencies, std::string* error = nullptr);
    static bool IsAssetBundleDownloaded(std::string_view name) { return LoadedAssetBundles.contains(name); }
    /// Releases one reference. Returns true if it was the last.
    static bool UnloadAssetBundle(const std::string& name, bool loadDependencies);
    static void Step(std::shared_ptr<AssetBundleLoadOperation> operation);
    /// Clears what is cached about packs. From before the version lists were there, it may be wrong.
    static void ForgetAnswers();
    /// Forgets all packs and lists, for a new start of the update.
    static void ResetAssetBundleManagerInfo();

    static inline std::map<std::string, Ptr<LoadedAssetBundle>, std::less<>> LoadedAssetBundles;
    static inline std::set<std::string, std::less<>> DownloadingBundles;
    static inline std::map<std::string, std::string, std::less<>> DownloadingErrors;
    static inline std::vector<std::shared_ptr<AssetBundleLoadOperation>> InProgressOperations;
    static inline std::optional<AssetBundleManifest> AssetBundleManifestObject;

    // Versions and places.
    static inline AssetInfos assetInfos;
    /// Empty when the lists don't know the pack.
    static std::string GetAssetHash128(std::string_view name);
    /// Whether there is such a pack, loaded or not; one may be asked for in the player's variant.
    static bool HashAssetBundle(std::string_view name, bool remapVariantName);
    static bool GetAssetCaching(const std::string& name);
    static void SetAssetCaching(const std::string& name, bool isCached = true) { assetCachingDict[name] = isCached; }
    /// Direct and indirect ones, in the variants that are loaded.
    static const std::vector<std::string>& GetAssetDependencies(const std::string& name);
    /// What to check a download of it against.
    static PackRequest::Wanted WantedOf(const std::string& name);
    /// Packs that came with the program in the current version need no download.
    static void SetAssetPackLocation(const std::string& name, std::string path, uint64_t offset);

    /// Where packs are fetched: the content server's address, the platform's folder and "/".
    static inline std::string BaseDownloadingURL;
    static void SetSourceAssetBundleURL(const std::string& address);
    /// Single packs may be fetched from elsewhere. Each function returns such an address for a pack, or null; the first address counts.
    static inline std::vector<std::function<std::optional<std::string>(const std::string& name)>> overrideBaseDownloadingURL;
    static std::string GetAssetBundleBaseDownloadingURL(const std::string& name);
    /// The running platform's folder there.
    static std::string_view GetPlatformName();

    // Variants: "lqzlanguages" may stand for "lqzlanguages.en".
    static inline std::vector<std::string> ActiveVariants; // in order of preference
    static void SetAssetVariants(const std::string& name);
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

    size_t next_ = 0; // operation of the pass under way
};
