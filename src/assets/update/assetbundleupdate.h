#pragma once

#include "assets/packs/assetbundlemanager.h"

#include "core/timemanager.h"

#include <deque>

class UpdateTestingUI;

/// What the updater is doing, in the order of its steps.
enum class AssetBundleUpdateState : int32_t {
    None,
    RequestDownloadURL,
    RequestBundleVersion,
    RequestDownloadBundleManifest,
    LoadAssetBundleInfo,
    RequestAssetBundleManagerInitialize,
    LoadBundleList,
    LoadVersionInfoList,
    InitAssetCaching,
    LoadStreamingAssetInfo,
    StartLoad,
    StreamingDownload,
    NetWorkDownload,
    DownloadCaching,
    Finsh
};

/// The reply of the version service.
struct DownloadURLResponse {
    int32_t code = 0; // 0 for success; otherwise `content` is the reason for the player
    std::string url; // address of the content server
    int32_t tipUp = 0; // 1 if the program itself is too old
    std::string title, content, urlUp;
    int32_t ignoreBtn = 1; // 1 if the player may continue with the old program
};

/// Downloads asset packs and loads them into memory. It requests the current version, downloads missing packs, and lets the
/// AssetBundleManager load them.
///
/// The first one belongs to the start scene, and gets the version lists for all later ones. LoadManager creates others when it needs them.
class AssetBundleUpdate : public Component {
public:
    using Names = std::vector<std::string>;
    using RequestEvent = Event<Ref<AssetBundleUpdate>, const Names&, const std::string&>;

    // Requests.
    /// Downloads packs that aren't in the cache, and loads all into memory. Returns the key of the request, which is generated if `key` is
    /// empty. Without `checkCaching`, all packs are passed to OnNetCompletedNewRequest as if they were new. With `isCheckAsset`, `request`
    /// already contains the packs on which the others depend.
    std::string LoadAssets(
        Names request, bool checkCaching = true, std::string key = "", bool loadDependencies = true, bool isCheckAsset = false);
    /// Returns a random name for a request or a group.
    static std::string GetNewRequestGuid();
    /// Returns the packs of a request, which are none after its end.
    const Names& GetRequest(const std::string& key) const;
    /// Repeats the downloads that have failed. A handler of OnDownloadNetWWWsError must also set downloadNetErrorWWWs.
    void DownloadErrorNetWWWs();
    /// Returns a message for the player after failed downloads: the device is full, the network doesn't respond, or some packs couldn't
    /// be downloaded.
    std::string DownloadErrorText() const;
    /// Returns whether the server replied to the failed downloads. Its packs may then be newer than the version lists, which ResetInit
    /// downloads again.
    bool HasReply() const { return hasReply_; }

    struct Sizes {
        int64_t netSize = 0; // number of bytes to download
        int64_t streamingSize = 0; // number of bytes in packs that came with the program; these are read in place
    };
    /// Returns the total size of these packs. With `checkCaching`, only those that must be downloaded count.
    Sizes GetSizeForDown(Names request, bool checkCaching, bool loadDependencies) const;

    // Events of requests. Their arguments are this updater, the names as they were passed, and the key of the request. At the end of a
    // request come OnAutoLoad (with all its packs), OnDownloadCompleted and OnCompleted, or else only OnFailed.
    RequestEvent OnDownloadUpdate, OnAutoLoad, OnDownloadCompleted, OnCompleted, OnFailed;
    /// Sent if the player has refused the download.
    RequestEvent OnNetDownloadCancel;
    /// Sent when some downloads have failed and all others have ended. Without a handler, they are repeated after a while; see `isPatient`.
    Event<Ref<AssetBundleUpdate>> OnDownloadNetWWWsError;
    /// Functions that ask the player before a download; the key is that of the request.
    std::map<std::string, std::function<Routine(Ref<AssetBundleUpdate>)>> OnNetRequestDownloadwork;
    /// Functions that get the requested and the downloaded packs, and return those to load in the end. The key is that of the request.
    std::map<std::string, std::function<Names(Ref<AssetBundleUpdate>, const Names&, const Names&)>> OnNetCompletedNewRequest;

    // Progress.
    AssetBundleUpdateState State() const { return m_State; }
    bool IsDone() const { return m_State == AssetBundleUpdateState::Finsh; }
    const std::string& Error() const { return m_error; }
    /// Returns which part of the packs of all requests is in memory, by their size, from 0 to 1.
    float cacheProgress() const;
    float netProgress = 0;
    int64_t currentNetDownloadSize = 0, totalNetDownloadSize = 0;
    int64_t newDownloadFromNetworkSize = 0; // size in bytes that the question to the player mentions
    int64_t netDownloadSpeed = 0; // bytes per second
    bool isInNetDoloading = false;
    bool networkDownload = false; // whether the last download was allowed

    // Options.
    bool autoDestroy = false; // whether the component is destroyed after its last request
    bool runInBackground = false; // whether it shows neither a question nor a window
    bool isPatient = true; // downloads are tried until they succeed; otherwise the requests fail after a while
    bool useServerMode = false; // for battle servers, which read packs from a local folder
    bool ignoreInitialize = false; // whether requests begin without the version lists
    bool downloadNetworkYes = false; // whether the player has allowed downloads
    bool downloadNetErrorWWWs = false;
    Ref<UpdateTestingUI> testingNetAssetUI; // the window that asks the player and shows the progress

    // Versions.
    /// Unloads all packs and starts again: requests the current version, or takes the packs from `url` if that isn't empty.
    void ResetInit(Names activeVariants, std::string url);
    void CancelAsyncInit() { init_.Stop(); }

    static inline bool IsInitialize = false; // whether the version lists are loaded
    static inline bool IsInInitialize = false;
    static inline bool IsServerMode = false;
    // whether the first packs are loaded, after which unused files may be deleted from the cache
    static inline bool doCachingMakeUsed = false;
    static inline std::string DownLoadURL;
    static inline std::string assetBundleManifestMD5;
    static inline Ptr<DownloadURLResponse> downloadURLURLResponse;
    static inline NewVersionInofList versionInfoList;
    static inline std::vector<Ptr<BundleRequestListScriptableObject>> BundleRequestList;
    static inline int64_t firstNetSize = 0, firstStreamingSize = 0;

    /// Returns the packs in a named list, such as "ununload".
    static Names GetBundleList(std::string_view key);
    /// Replaces the names of packs by those of their active variants.
    static Names CheckAssetBestVariant(Names names);
    /// Returns the packs together with all on which they depend; each follows its own dependencies. Unknown packs are left out.
    static Names CheckAssetDependencies(const Names& names);
    /// Returns the names without repetitions.
    static Names RemoveSameRequest(const Names& names);
    /// Returns the packs that the game needs first. The parameters are those of a callback for OnNetCompletedNewRequest.
    static Names LoadFirstAssets(Ref<AssetBundleUpdate>, const Names&, const Names&);
    /// Returns those packs whose current version isn't on the device yet. Unknown packs are left out.
    static Names CheckAssetBundleVersion(const Names& names);
    /// Does nothing, because the 3D stage compiles its few shaders when it starts.
    static void PreloadedShaders() { }

    // Callbacks for OnNetRequestDownloadwork that allow or refuse a download without asking the player.
    static Routine IEDownloadFromNetYes(Ref<AssetBundleUpdate> update);
    static Routine IEDownloadFromNetNo(Ref<AssetBundleUpdate> update);

    static Ref<AssetBundleUpdate> CreateUpdate(bool dontDestroyOnLoad);
    static void DestroyAssetBundleUpdate(Ref<AssetBundleUpdate> update);
    /// Cancels the cleaning of the cache if it is running.
    static void CancelAsyncInitCheckAsset();
    /// Ends all requests as failed, because the packs are about to be unloaded. Their callbacks are called.
    void GiveUp();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    // Steps of a request. Routines whose name begins with "IE" can take several frames.
    Routine IELoadAssets(std::string key, Names request, bool checkCaching, bool loadDependencies, bool isCheckAsset);
    Routine IERequest(std::string key, Names request, bool checkCaching, bool loadDependencies, bool isCheckAsset);
    Routine IEAsk(std::string key);
    Routine IEDownloadNetworkAssetBundle(std::string key, Names missing);
    Routine IEFetch(std::string key, Names missing);
    Routine IELoad(std::string key, Names request, bool loadDependencies, Ptr<std::string> error);
    void Register(const std::string& key, Names names);
    bool Replace(const std::string& key, Names& request, const Names& fetched);
    bool IsSettled(const std::string& key, bool loadDependencies, std::string& error);
    void Complete(const std::string& key, const Names& request);
    void Refuse(const std::string& key, const Names& request, const Names& missing);
    void Fail(const std::string& key, const Names& request);
    void RemoveRequestDict(const std::string& key);
    Names Release(const std::string& key);
    void ForgetListeners();
    void EndIfIdle();

    // Downloads, shared by the requests of this updater.
    void Queue(const Names& missing);
    Routine IERunDownloads();
    void Fill();
    void Collect();
    void Settle(const std::string& name, const PackRequest& request);
    void MeasureSpeed();
    void SumUp();
    void LeaveDownloads();
    bool IsStalled() const;

    // Versions.
    Routine AsyncInit();
    Routine FindOut();
    static void AddVariants();
    Routine FetchPacksOfVersion(Ptr<Names> version);
    Routine FetchNamedLists(Ptr<Names> version);
    Routine AskVersionService();
    Routine FetchVersion(Ptr<Names> version);
    /// Downloads a version list, which is a text in a pack of its own. `text` stays empty if that fails.
    Routine FetchText(std::string name, std::string asset, Ptr<std::string> text);
    Routine FetchPack(std::string name, Ptr<std::shared_ptr<const PackFile>> pack);
    Routine CleanCache();
    static void TakeInfos(std::string_view text, std::string_view digests);
    static void TakeManifest(std::string_view text);
    static void AddEntry(const std::string& name, std::string_view digests);
    static void TakeInstalledPacks();
    static void TakeLocalPacks();
    /// Sets the error message. `text` is the number of its text; `detail` is added to the message for the support team.
    void SetError(int32_t text, std::string_view log, int64_t detail = 0);

    bool HasFailed() const { return !m_error.empty(); }

    AssetBundleUpdateState m_State = AssetBundleUpdateState::None;
    std::string m_error;
    std::map<std::string, Names> requestDict;
    std::map<std::string, RoutineHandle> running_; // the routines of the requests; the key is that of the request
    RoutineHandle init_, downloading_;
    M::Common::AsyncUploadTimeSlice asyncUploadTimeSlice { 0.05f };

    /// A pack that is waiting, being downloaded or complete, and the number of bytes received so far.
    struct Download {
        int64_t size = 0, received = 0;
        std::shared_ptr<PackRequest> request;
        bool isDone = false;
    };
    std::map<std::string, Download> downloads_;
    std::deque<std::string> waiting_;
    std::map<std::string, std::string> errors_;
    int64_t lastSize_ = 0;
    double lastSizeTime_ = 0, lastSpeedTime_ = 0, pause_ = 0;
    bool hasReply_ = false;
    /// When more packs are added, the shown progress continues from these values instead of going back.
    struct {
        int64_t size = 0;
        float progress = 0;
        size_t count = 0;
    } base_;
    int64_t cacheTotal_ = 0, cacheCurrent_ = 0;

    /// Running downloads of all updaters, so that no pack is downloaded twice at the same time.
    static inline std::map<std::string, std::weak_ptr<PackRequest>> shared_;
};
