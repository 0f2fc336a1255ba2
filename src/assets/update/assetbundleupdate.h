#pragma once

#include "assets/packs/assetbundlemanager.h"

#include "core/timemanager.h"

#include <deque>

class UpdateTestingUI;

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

/// What the version service says.
struct DownloadURLResponse {
    int32_t code = 0; // 0 for success; else `content` says why not
    std::string url; // of the content server
    int32_t tipUp = 0; // 1: the program itself is too old
    std::string title, content, urlUp;
    int32_t ignoreBtn = 1; // 1: the player may go on with the old program
};

/// Brings asset packs onto the device and into memory: asks which version there is, downloads what is missing, and has
/// the bundle manager load it.
///
/// The first one, on the start scene, finds out about versions, for all that come later. LoadManager makes others as it
/// needs them.
class AssetBundleUpdate : public Component {
public:
    using Names = std::vector<std::string>;
    using RequestEvent = Event<Ref<AssetBundleUpdate>, const Names&, const std::string&>;

    // Requests. They give the request's key; a missing one is made.
    /// Only what the cache doesn't have is downloaded. Without `checkCaching`, OnNetCompletedNewRequest hears of all packs as if they had
    /// just come.
    std::string LoadAssets(
        Names request, bool checkCaching = true, std::string key = "", bool loadDependencies = true, bool isCheckAsset = false);
    static std::string GetNewRequestGuid();
    const Names& GetRequest(const std::string& key) const;
    /// Asks again for what failed. With a handler of OnDownloadNetWWWsError set downloadNetErrorWWWs, too.
    void DownloadErrorNetWWWs();
    /// What to tell the player when downloads failed: the network did not answer, the device is full, or the server has other packs.
    std::string DownloadErrorText() const;
    /// Returns whether the server replied to failed downloads. Its packs may be newer than the lists, which ResetInit fetches anew.
    bool HasReply() const { return hasReply_; }

    struct Sizes {
        int64_t netSize = 0; // bytes to download
        int64_t streamingSize = 0; // bytes to copy from the program's own packs: these are read where they lie
    };
    Sizes GetSizeForDown(Names request, bool checkCaching, bool loadDependencies) const;

    // Each request tells its updater, its names as given, and its key. The end of a request comes as OnAutoLoad (with
    // all packs that belong to it), OnDownloadCompleted and OnCompleted, or as OnFailed.
    RequestEvent OnDownloadUpdate, OnAutoLoad, OnDownloadCompleted, OnCompleted, OnFailed;
    /// The player refused the download.
    RequestEvent OnNetDownloadCancel;
    /// Some downloads failed, and nothing else is left to do. Without a handler they are tried again after a while; see `isPatient`.
    Event<Ref<AssetBundleUpdate>> OnDownloadNetWWWsError;
    /// Asks the player before the download of that request.
    std::map<std::string, std::function<Routine(Ref<AssetBundleUpdate>)>> OnNetRequestDownloadwork;
    /// Given the request and what was downloaded, names what is to be loaded in the end.
    std::map<std::string, std::function<Names(Ref<AssetBundleUpdate>, const Names&, const Names&)>> OnNetCompletedNewRequest;

    // How it goes.
    AssetBundleUpdateState State() const { return m_State; }
    bool IsDone() const { return m_State == AssetBundleUpdateState::Finsh; }
    const std::string& Error() const { return m_error; }
    /// Of packs on their way from the disk into memory, 0 to 1.
    float cacheProgress() const;
    float netProgress = 0;
    int64_t currentNetDownloadSize = 0, totalNetDownloadSize = 0;
    int64_t newDownloadFromNetworkSize = 0; // what the player is asked about
    int64_t netDownloadSpeed = 0; // bytes a second
    bool isInNetDoloading = false;
    bool networkDownload = false; // the last download was allowed

    // How it shall go.
    bool autoDestroy = false; // goes when its last request has ended
    bool runInBackground = false; // no question, no window
    bool isPatient = true; // downloads are tried until they succeed; otherwise the requests fail after a while
    bool useServerMode = false; // a battle server: packs in a local folder
    bool ignoreInitialize = false; // doesn't wait for the versions
    bool downloadNetworkYes = false; // the player agreed
    bool downloadNetErrorWWWs = false;
    Ref<UpdateTestingUI> testingNetAssetUI; // the window that asks and shows the download

    // Versions.
    /// Starts anew: asks the version service, or takes the packs from `url` if it isn't empty.
    void ResetInit(Names activeVariants, std::string url);
    void CancelAsyncInit() { init_.Stop(); }

    static inline bool IsInitialize = false; // versions and lists are known
    static inline bool IsInInitialize = false;
    static inline bool IsServerMode = false;
    static inline bool doCachingMakeUsed = false; // the first packs are in: the cache may be cleaned
    static inline std::string DownLoadURL;
    static inline std::string assetBundleManifestMD5;
    static inline Ptr<DownloadURLResponse> downloadURLURLResponse;
    static inline NewVersionInofList versionInfoList;
    static inline std::vector<Ptr<BundleRequestListScriptableObject>> BundleRequestList;
    static inline int64_t firstNetSize = 0, firstStreamingSize = 0;

    /// The packs of a named list, such as "ununload".
    static Names GetBundleList(std::string_view key);
    static Names CheckAssetBestVariant(Names names);
    /// Returns the packs with all that they depend on, each after its own dependencies. Unknown ones are left out.
    static Names CheckAssetDependencies(const Names& names);
    static Names RemoveSameRequest(const Names& names);
    /// Returns the packs that the game needs first. Has the signature of a callback for OnNetCompletedNewRequest.
    static Names LoadFirstAssets(Ref<AssetBundleUpdate>, const Names&, const Names&);
    /// Returns the packs that the cache doesn't have.
    static Names CheckAssetBundleVersion(const Names& names);
    /// There is nothing to warm up: the stage compiles its few shaders when it starts.
    static void PreloadedShaders() { }

    // Answers to the question of a download, for OnNetRequestDownloadwork.
    static Routine IEDownloadFromNetYes(Ref<AssetBundleUpdate> update);
    static Routine IEDownloadFromNetNo(Ref<AssetBundleUpdate> update);

    static Ref<AssetBundleUpdate> CreateUpdate(bool dontDestroyOnLoad);
    static void DestroyAssetBundleUpdate(Ref<AssetBundleUpdate> update);
    /// Cancels the cleaning of the cache if it is running.
    static void CancelAsyncInitCheckAsset();
    /// All packs are let go, so its requests come to nothing; those who wait for them hear so.
    void GiveUp();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    // The way of a request.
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
    /// A list is a pack with one text in it.
    Routine FetchText(std::string name, std::string asset, Ptr<std::string> text);
    Routine FetchPack(std::string name, Ptr<std::shared_ptr<const PackFile>> pack);
    Routine CleanCache();
    static void TakeInfos(std::string_view text, std::string_view digests);
    static void TakeManifest(std::string_view text);
    static void AddEntry(const std::string& name, std::string_view digests);
    static void TakeInstalledPacks();
    static void TakeLocalPacks();
    /// `detail` tells support more about the failure: it stands behind the number of the state.
    void Fail(int32_t text, std::string_view log, int64_t detail = 0);

    bool HasFailed() const { return !m_error.empty(); }

    AssetBundleUpdateState m_State = AssetBundleUpdateState::None;
    std::string m_error;
    std::map<std::string, Names> requestDict;
    std::map<std::string, RoutineHandle> running_; // the routines of the requests
    RoutineHandle init_, downloading_;
    M::Common::AsyncUploadTimeSlice asyncUploadTimeSlice { 0.05f };

    /// What is queued, under way or done in this run, with the bytes that came.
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
    /// The shown progress goes on from here when more is added.
    struct {
        int64_t size = 0;
        float progress = 0;
        size_t count = 0;
    } base_;
    int64_t cacheTotal_ = 0, cacheCurrent_ = 0;

    /// Packs that any updater fetches, so that none is fetched twice at a time.
    static inline std::map<std::string, std::weak_ptr<PackRequest>> shared_;
};
