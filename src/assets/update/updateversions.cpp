#include "assets/update/assetbundleupdate.h"

#include "assets/packs/bundlecache.h"
#include "assets/loading/loadmanager.h"
#include "assets/packs/programfiles.h"
#include "assets/update/updatetestingui.h"

#include "core/device/zephykutil.h"
#include "core/globaldata.h"
#include "core/languagecoverdata.h"
#include "core/messagebus.h"
#include "core/theworld.h"
#include "platform/digest/digest.h"
#include "platform/http/address.h"
#include "platform/room/remote.h"
#include "platform/store/folder.h"
#include "platform/values/numbers.h"
#include "platform/workers.h"

#include <fmt/format.h>

#include <atomic>

DESCRIBE(DownloadURLResponse, code, url, tipUp, title, content, urlUp, ignoreBtn)

// Finds out the current version, and downloads its lists of packs. Packs can't be loaded before that.

namespace {

using State = AssetBundleUpdateState;

constexpr int tries = 2; // how often a request is sent at most
constexpr int32_t unreachable = 102; // number of the text that is shown without a network connection
constexpr auto unreadable = "?->-_-<-?"; // shown if the version service's reply can't be understood

const bool isResetKnown = OnFreshStart([] {
    AssetBundleUpdate::IsInitialize = AssetBundleUpdate::IsInInitialize = AssetBundleUpdate::IsServerMode = false;
    AssetBundleUpdate::doCachingMakeUsed = false;
    AssetBundleUpdate::DownLoadURL.clear();
    AssetBundleUpdate::assetBundleManifestMD5.clear();
    AssetBundleUpdate::downloadURLURLResponse = nullptr;
    AssetBundleUpdate::versionInfoList = {};
    AssetBundleUpdate::BundleRequestList.clear();
    AssetBundleUpdate::firstNetSize = AssetBundleUpdate::firstStreamingSize = 0;
});

/// Returns the platform as the version service names it.
std::string PlatformCode()
{
    const std::string_view name = AssetBundleManager::GetPlatformName();
    return name == "Android" ? "1" : name == "iOS" ? "2" : name == "Windows" ? "3" : std::string(name);
}

/// Returns the ending of the packs with texts in the player's language.
std::string LanguageName()
{
    switch (GlobalData::I()->currentLanguage()) {
    case GlobalData::LanguageType::zh_CN: return "zh_cn";
    case GlobalData::LanguageType::zh_TW: return "zh_tw";
    case GlobalData::LanguageType::en: return "en";
    case GlobalData::LanguageType::ko: return "ko";
    case GlobalData::LanguageType::ja: return "ja";
    case GlobalData::LanguageType::vi: return "vi";
    default: return "none";
    }
}

/// Sets the number of the sales channel, if the app store has written one into this build.
void TakeChannel()
{
    if (const auto number = values::FindNumber<int32_t>(ZephykUtil::MetaOrNone("TVKR_CHANNELID")))
        GlobalData::I()->channelID(*number);
}

/// Splits "hash|crc" from the version file.
std::pair<std::string, uint32_t> ReadDigests(std::string_view text)
{
    const size_t bar = text.find('|');
    if (bar == text.npos)
        throw std::invalid_argument(fmt::format("'{}' is no hash with a checksum", text));
    return { std::string(text.substr(0, bar)), uint32_t(ReadWhole(json::value(text.substr(bar + 1)), 0, UINT32_MAX)) };
}

}

void AssetBundleUpdate::ResetInit(Names activeVariants, std::string url)
{
    GiveUp();
    UpdateTestingUI::hideLoad = false;
    DownLoadURL = std::move(url);
    IsInitialize = IsInInitialize = false;
    m_error.clear();
    assetBundleManifestMD5.clear();
    TakeChannel();
    MessageBus::SendMessage(ConstUtility::MESSAGEAPPLICATIONRESET);
    LoadManager::Destroy();
    AssetBundleManager::CreateInstance(/*dontDestroyOnLoad=*/true);
    AssetBundleManager::ResetAssetBundleManagerInfo();
    AssetBundleManager::ActiveVariants = std::move(activeVariants);
    CancelAsyncInit();
    CancelAsyncInitCheckAsset(); // the cleaning uses the old lists
    init_ = Start(AsyncInit());
}

void AssetBundleUpdate::SetError(int32_t text, std::string_view log, int64_t detail)
{
    if (HasFailed())
        return; // only the first error is shown, since later ones follow from it
    if (m_State > AssetBundleUpdateState::RequestBundleVersion) // earlier steps write no files, so a full disk can't be the cause
        m_error = NoRoom(1 << 20);
    if (m_error.empty())
        m_error = LanguageCoverData::GetCover(text, { int64_t(m_State), detail });
    if (m_error.empty()) // if the text is missing, its number is shown instead
        m_error = fmt::format("{} ({})", text, int(m_State));
    spdlog::error("{} {}", m_error, log);
}

/// Gets the version and the lists. Every exception becomes an error message, because nothing works without them.
Routine AssetBundleUpdate::AsyncInit()
{
    IsInitialize = false;
    IsInInitialize = true;
    try {
        co_await FindOut();
    } catch (const std::exception& error) {
        SetError(112, error.what()); // "A file can't be loaded. ({0})"
    }
    if (IsInitialize && !IsServerMode)
        co_await CleanCache();
}

/// Finds out which packs the current version has, and which of them came with the program.
Routine AssetBundleUpdate::FindOut()
{
    IsServerMode = useServerMode;
    AddVariants();
    if (IsServerMode)
        DownLoadURL = world.Get<ProgramFiles>().folder.parent_path() / "AssetBundles/";
    else if (DownLoadURL.empty())
        co_await AskVersionService();
    if (DownLoadURL.empty())
        co_return; // the service refused, the request failed, or the program is too old
    AssetBundleManager::SetSourceAssetBundleURL(DownLoadURL);
    const auto version = New<Names>();
    co_await FetchVersion(version);
    if (!HasFailed())
        co_await FetchPacksOfVersion(version);
    if (!HasFailed())
        co_await FetchNamedLists(version);
    if (HasFailed())
        co_return;
    m_State = State::LoadStreamingAssetInfo;
    if (IsServerMode)
        TakeLocalPacks();
    else
        Guard(this, "the packs that came with the program", TakeInstalledPacks); // if this fails, all packs are downloaded
    co_await NextFrame();
    IsInitialize = true;
    IsInInitialize = false;
}

/// Adds the variants of packs for this language and kind of program to those that are loaded.
void AssetBundleUpdate::AddVariants()
{
    auto& all = AssetBundleManager::ActiveVariants;
    for (const std::string& variant : { LanguageName(), std::string("normal"), std::string(IsServerMode ? "server" : "client") })
        if (std::ranges::find(all, variant) == all.end())
            all.push_back(variant);
}

/// Downloads the sizes, checksums and dependencies of all packs. `version` contains what FetchVersion has read: entry 1 is for the list of
/// packs.
Routine AssetBundleUpdate::FetchPacksOfVersion(Ptr<Names> version)
{
    m_State = State::LoadAssetBundleInfo;
    const auto text = New<std::string>();
    AssetBundleManager::assetInfos.clear();
    AddEntry("assetbundleinfo", version->at(1));
    co_await FetchText("assetbundleinfo", "assetbundleinfo", text);
    if (text->empty() || !Guard(this, "the list of packs", [&] { TakeInfos(*text, version->at(1)); }))
        co_return SetError(107, "assetbundleinfo"); // "The size list is wrong. ({0})"

    m_State = State::RequestAssetBundleManagerInitialize;
    const std::string manifest(AssetBundleManager::GetPlatformName());
    AddEntry(manifest, digest::Md5(assetBundleManifestMD5) + "|0");
    AssetBundleManager::assetInfos[manifest].md5 = assetBundleManifestMD5;
    co_await FetchText(manifest, "AssetBundleManifest", text);
    if (text->empty() || !Guard(this, "the manifest", [&] { TakeManifest(*text); }))
        SetError(105, "the manifest"); // "A download can't be read. Please contact support. ({0}-{1})"
}

/// Downloads named lists of packs such as "ununload", and the list of packs that are new in this version.
Routine AssetBundleUpdate::FetchNamedLists(Ptr<Names> version)
{
    m_State = State::LoadBundleList;
    const auto pack = New<std::shared_ptr<const PackFile>>();
    co_await FetchPack("bundlerequestlist", pack);
    if (!*pack)
        co_return SetError(106, "bundlerequestlist", /*detail=*/1); // "A download can't be loaded. Please contact support. ({0}-{1})"
    BundleRequestList = AssetBundle("bundlerequestlist", *pack).LoadAll<BundleRequestListScriptableObject>();

    m_State = State::LoadVersionInfoList;
    const auto text = New<std::string>();
    AddEntry("newversionlist", version->at(2));
    co_await FetchText("newversionlist", "newversionlist", text);
    if (text->empty() || !Guard(this, "the list of new packs", [&] { FromJson(versionInfoList, json::parse(*text)); }))
        SetError(108, "newversionlist"); // "The update list is wrong. ({0})"
}

/// Asks the version service for the address of the packs. It can also refuse, or say that the program itself is too old.
Routine AssetBundleUpdate::AskVersionService()
{
    m_State = State::RequestDownloadURL;
    const auto data = GlobalData::I();
    const std::string address = http::Address(data->requestDownloadURL,
        { { "channelid", std::to_string(data->channelID()) }, { "version", ZephykUtil::GetVersionCode() }, { "type", "1" },
            { "build", std::to_string(room::RemoteCall::Checksum()) },
            { "lang", std::to_string(std::max(0, int(data->currentLanguage()))) },
            { "time", std::to_string(int64_t(world.clock.WallNow())) }, { "platform", PlatformCode() } });
    http::Reply reply;
    for (int i = 0; i < tries && (i == 0 || !reply.IsGood()); ++i) {
        const auto transfer = world.Get<http::Client>().Send({ .address = address, .connectSeconds = 2, .seconds = 3 });
        while (!transfer->IsDone())
            co_await NextFrame();
        reply = transfer->Answer();
        spdlog::info("asked {}: {}", http::WithoutValues(address), reply.status);
    }
    if (!reply.IsGood()) {
        SetError(unreachable, reply.error);
        m_error += reply.status == 0 ? "REQ NULL" : fmt::format("code:{}", reply.status);
        co_return;
    }
    const auto response = New<DownloadURLResponse>();
    if (!Guard(this, "the version service's reply", [&] { FromJson(*response, json::parse(reply.body)); })) {
        m_error = unreadable;
        co_return;
    }
    downloadURLURLResponse = response;
    const bool isTooOld = response->code == 0 && response->tipUp != 0;
    if (response->code != 0)
        m_error = response->content;
    else if (!isTooOld)
        DownLoadURL = response->url;
    if (!isTooOld && !HasFailed() && DownLoadURL.empty())
        m_error = unreadable; // the reply was a refusal without a reason, or contained no address
}

/// Downloads version.txt, which contains the digests of the manifest, of the list of packs and of the list of new packs, in this order.
Routine AssetBundleUpdate::FetchVersion(Ptr<Names> version)
{
    m_State = State::RequestBundleVersion;
    const std::string address = AssetBundleManager::BaseDownloadingURL + "version.txt";
    int32_t status = 0;
    for (int i = 0; i < tries && version->empty(); ++i) {
        std::string text;
        if (IsServerMode) {
            text = store::ReadAll(address);
        } else {
            const auto transfer = world.Get<http::Client>().Send({ .address = address });
            while (!transfer->IsDone())
                co_await NextFrame();
            status = transfer->Answer().status;
            if (transfer->Answer().IsGood())
                text = transfer->Answer().body;
        }
        const auto read = [&] {
            FromJson(*version, json::parse(text));
            ReadDigests(version->at(1));
            ReadDigests(version->at(2));
        };
        if (!text.empty() && !Guard(this, "version.txt", read))
            version->clear();
    }
    if (version->empty())
        // 103: "The version list is missing. Please contact support. ({0}-{1})"
        SetError(status == 0 && !IsServerMode ? unreachable : 103, http::WithoutValues(address), status);
    else
        assetBundleManifestMD5 = version->front();
}

/// Downloads a pack that contains a version list. `pack` stays null if that fails.
Routine AssetBundleUpdate::FetchPack(std::string name, Ptr<std::shared_ptr<const PackFile>> pack)
{
    pack->reset();
    for (int i = 0; i < tries && !*pack; ++i) {
        const auto request = AssetBundleManager::Fetch(name);
        while (!request->IsDone())
            co_await NextFrame();
        *pack = request->File();
        if (!*pack)
            spdlog::error("{}: {}", request->Address(), request->Error());
        if (!*pack && i == tries - 1 && request->IsFromWeb() && !request->HasReply())
            SetError(unreachable, request->Address()); // without a connection, the message needs no number for the support team
    }
    if (*pack && !IsServerMode)
        world.Get<BundleCache>().DropOtherVersions(name, AssetBundleManager::WantedOf(name).version);
}

Routine AssetBundleUpdate::FetchText(std::string name, std::string asset, Ptr<std::string> text)
{
    text->clear();
    const auto pack = New<std::shared_ptr<const PackFile>>();
    co_await FetchPack(name, pack);
    if (!*pack)
        co_return;
    const auto [begin, end] = (*pack)->Named(asset);
    if (begin != end)
        *text = begin->bytes;
}

/// Registers a version list itself as a pack, because no list contains it.
void AssetBundleUpdate::AddEntry(const std::string& name, std::string_view digests)
{
    const auto [hash, crc] = ReadDigests(digests);
    AssetBundleManager::assetInfos[name] = { 0, hash, crc, "" };
}

/// Reads the list of packs. Names that aren't safe paths are left out, and so are packs beyond a total of 4 GB: players visit servers of
/// strangers, which must not fill their disks.
void AssetBundleUpdate::TakeInfos(std::string_view text, std::string_view digests)
{
    constexpr int64_t mostOfAll = int64_t(4) << 30;
    int64_t all = 0;
    AssetInfos infos;
    const json::value list = json::parse(text);
    for (const auto& [name, info] : list.as_object()) {
        AssetInfo read;
        FromJson(read, info);
        // The name becomes a path in the cache, and the size is used on the disk.
        if (!IsSafeBundleName(name) || read.size <= 0 || read.size > mostOfAll - all) {
            spdlog::error("The list of packs names '{}' with {} bytes, which can't be one", std::string_view(name), read.size);
            continue;
        }
        infos[std::string(name)] = read;
        all += read.size;
    }
    AssetBundleManager::assetInfos = std::move(infos);
    AddEntry("assetbundleinfo", digests);
}

/// Reads the manifest, which lists the packs of this version and on which others each depends.
void AssetBundleUpdate::TakeManifest(std::string_view text)
{
    AssetBundleManifest manifest;
    const json::value all = json::parse(text);
    for (const auto& [name, entry] : all.as_object())
        if (IsSafeBundleName(name))
            FromJson(manifest.bundles[std::string(name)], entry);
    for (const std::string& name : manifest.GetAllAssetBundlesWithVariant())
        AssetBundleManager::SetAssetVariants(name);
    AssetBundleManager::AssetBundleManifestObject = std::move(manifest);
    AssetBundleManager::ForgetAnswers();
}

/// Registers packs that came with the program and are still current. They are read in place.
void AssetBundleUpdate::TakeInstalledPacks()
{
    const ProgramFiles& files = TheWorld().Get<ProgramFiles>();
    const auto installed = files.Installed();
    if (!installed)
        return;
    const auto placeOf = [&](const std::string& name) -> std::optional<uint64_t> {
        const auto [begin, end] = installed->Named("assetpack/AssetBundles/" + name);
        return begin == end ? std::nullopt : std::optional<uint64_t>(begin->bytes.data() - installed->Bytes().data());
    };
    const auto list = placeOf("bundleinfo");
    if (!list)
        return;
    AssetBundle info("bundleinfo", PackFile::Open(files.InstalledPath(), *list));
    StreamingAssetBundleInfo bundles;
    FromJson(bundles, json::parse(info.Load<TextAsset>("StreamingAssetsBundleInfo")->text));
    for (const StreamingAssetBundle& bundle : bundles.bundles) {
        const auto current = AssetBundleManager::assetInfos.find(bundle.name);
        const auto place = placeOf(bundle.name);
        if (place && current != AssetBundleManager::assetInfos.end() && current->second.crc == bundle.crc)
            AssetBundleManager::SetAssetPackLocation(bundle.name, files.InstalledPath(), *place);
    }
}

/// Registers the packs of a battle server, which are all in a local folder.
void AssetBundleUpdate::TakeLocalPacks()
{
    for (const std::string& name : AssetBundleManager::AssetBundleManifestObject->GetAllAssetBundles())
        AssetBundleManager::SetAssetPackLocation(name, AssetBundleManager::BaseDownloadingURL + name + ".pack", 0);
}

namespace {

/// The cleaning of the cache, which runs on another thread. It is cancelled at the latest when the world ends.
class Cleaning {
public:
    /// Creates the Workers first. They are destroyed later than this object, and then wait until the cancelled cleaning has ended.
    explicit Cleaning(World& world) { world.Get<Workers>(); }
    ~Cleaning() { Begin(); }

    /// Cancels the previous cleaning. Returns the flag that cancels the next one.
    std::shared_ptr<std::atomic<bool>> Begin()
    {
        if (isCancelled_)
            *isCancelled_ = true;
        return isCancelled_ = std::make_shared<std::atomic<bool>>(false);
    }

private:
    std::shared_ptr<std::atomic<bool>> isCancelled_;
};

}

void AssetBundleUpdate::CancelAsyncInitCheckAsset() { TheWorld().Get<Cleaning>().Begin(); }

/// Deletes old versions of packs. It waits until the first packs are loaded, in order not to slow down their download.
Routine AssetBundleUpdate::CleanCache()
{
    while (!doCachingMakeUsed)
        co_await NextFrame();
    const BundleCache& cache = world.Get<BundleCache>();
    std::map<std::string, std::string, std::less<>> wanted;
    std::set<std::filesystem::path> unfinished;
    for (auto& [name, info] : AssetBundleManager::assetInfos) {
        wanted[name] = info.NewHash128();
        unfinished.insert(cache.Unfinished(name, wanted[name]));
    }
    world.Get<Workers>().Run(
        [folder = cache.Folder(), wanted, unfinished, isCancelled = world.Get<Cleaning>().Begin()] {
            if (!*isCancelled && !unfinished.empty())
                CleanUnfinished(unfinished.begin()->parent_path(), unfinished);
            CleanBundles(folder, wanted, *isCancelled);
            if (!*isCancelled)
                LogSpace(folder);
        },
        [] {});
}
