#include "boot/cover/logoscript.h"

#include "assets/loading/loadmanager.h"
#include "assets/loading/loadprogressui.h"
#include "assets/packs/bundlecache.h"
#include "assets/packs/sourcepacks.h"
#include "assets/update/assetbundleupdate.h"
#include "assets/update/updatapackageview.h"
#include "assets/update/updatetestingui.h"
#include "boot/cover/cover.h"
#include "core/application.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "core/languagecoverdata.h"
#include "core/messagebus.h"
#include "data/base/dbhandle.h"
#include "data/base/dbmanager.h"
#include "platform/device/device.h"
#include "sdk/vessikarsdk.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(LogoScript, NewUserLoad, downLoad, dontDownLoad)

namespace {

Ref<LogoScript> running;

std::string Text(int32_t id) { return LanguageCoverData::GetCover(id); }

constexpr auto baseGroup = "BundleKeyUNUnload", spriteGroup = "BundleKey_Sprite";
constexpr float longPreparation = 60; // seconds after which a message tells the player that the preparation takes long
constexpr double Megabytes(int64_t bytes) { return double(bytes) / 1024 / 1024; }

}

Ref<LogoScript> LogoScript::instance() { return running; }

Signal<>& LogoScript::OnDownloadCompleted()
{
    static Signal<> completed;
    return completed;
}

void LogoScript::OnCreate() { running = *this; }

void LogoScript::OnDestroy()
{
    if (updateTesting)
        AssetBundleUpdate::DestroyAssetBundleUpdate(updateTesting);
}

/// Prepares the update, unless the game runs with the packs of the source tree.
void LogoScript::OnStart()
{
    MessageBus::SendMessage(ConstUtility::MESSAGEAPPLICATIONRESET);
    if (sourcepacks::InUse()) {
        isOK = checkUpdate = true;
        return OnDownloadCompleted()();
    }
    updateTesting = AssetBundleUpdate::CreateUpdate(/*dontDestroyOnLoad=*/true);
    if (Cover::isEnterGame) // the player comes back from the game, so there may be newer assets
        updateTesting->ResetInit(AssetBundleManager::ActiveVariants, "");
    updateTestingKey = AssetBundleUpdate::GetNewRequestGuid();
    updateTesting->OnNetDownloadCancel.Add({ *this, &LogoScript::Cancelled });
    updateTesting->OnNetCompletedNewRequest[updateTestingKey]
        = [](auto, const auto&, const auto&) { return AssetBundleUpdate::GetBundleList("0"); }; // the packs that every start needs
    updateTesting->OnDownloadCompleted.Add({ *this, &LogoScript::Downloaded });
    updateTesting->OnDownloadNetWWWsError.Add({ *this, &LogoScript::TryDownloadError });
}

/// Continues the update in each frame after the logo's animation. Until then, CoverAnimation does so.
void LogoScript::OnAfterFrame()
{
    if (VessikarSDK::inited && Cover::isLogoPlayed)
        DoUpdate(/*showError=*/true);
}

void LogoScript::Cancelled(Ref<AssetBundleUpdate>, const std::vector<std::string>&, const std::string& key)
{
    if (key == updateTestingKey)
        Application::Quit();
}

void LogoScript::DoUpdate(bool showError)
{
    if (isOK || !updateTesting)
        return;
    if (!checkUpdate && AssetBundleUpdate::IsInitialize) {
        BuildList();
    } else if (!checkUpdate && showError && updateTesting->State() == AssetBundleUpdateState::InitAssetCaching) {
        currentShowTipTime += world.clock.Delta();
        if (currentShowTipTime >= longPreparation)
            ShowConnectionTip(101); // "Preparing the game…"
    }
    if (showError)
        ShowError();
}

// ---- Required packs ----

/// Lists the packs that the login needs, and begins to load them unless the player must be asked first.
void LogoScript::BuildList()
{
    checkUpdate = true;
    HideConnectionTip();
    std::vector<std::string> lists { "0", "sprites", "ununload" };
    if (LoadProgressUI::showLoad)
        lists.insert(lists.end(), { "main_ui", "1", "battleasset", "dress", "mount", "plot" });
    reques.clear();
    for (const std::string& list : lists)
        std::ranges::copy(AssetBundleUpdate::GetBundleList(list), std::back_inserter(reques));
    if (LoadProgressUI::showLoad)
        std::ranges::copy(AssetBundleUpdate::versionInfoList.newVersionList, std::back_inserter(reques));
    reques = AssetBundleUpdate::CheckAssetDependencies(reques);
    const auto sizes = updateTesting->GetSizeForDown(reques, /*checkCaching=*/true, /*loadDependencies=*/true);
    AssetBundleUpdate::firstNetSize = sizes.netSize;
    AssetBundleUpdate::firstStreamingSize = sizes.streamingSize;
    if (!AsksFirst())
        EndAssetUpdateCheck();
}

/// Asks the player before a download of more than ten megabytes over mobile data, which may cost money. Returns whether it has asked.
bool LogoScript::AsksFirst() const
{
    const double size = Megabytes(AssetBundleUpdate::firstNetSize);
    if (device::Network() != "mobile" || size <= 10)
        return false;
    TipPort::ViewDialog({ .content = LanguageCoverData::GetCover(114, { size }), // "An update is ready ({0:0.0} MB). Wi-Fi is…"
        .isAnswer = true,
        .cancelBtnName = Text(95), // "Back", as the question calls this button
        .onEnter =
            [self = Ref<LogoScript>(const_cast<LogoScript&>(*this))] {
                if (self)
                    self->EndAssetUpdateCheck();
            },
        .onCancel = [] { Application::Quit(); } });
    return true;
}

/// Begins to download and load the packs.
void LogoScript::EndAssetUpdateCheck()
{
    if (AssetBundleUpdate::firstNetSize + AssetBundleUpdate::firstStreamingSize > 0) {
        updateTesting->testingNetAssetUI = UpdateTestingUI::CreateTestingStreamingAssetUI();
        updateTesting->downloadNetworkYes = true;
        if (Cover::instance())
            Cover::instance()->setUIShow(false);
    }
    updateTesting->LoadAssets(reques, /*checkCaching=*/true, updateTestingKey);
}

/// Loads the packs without showing the progress, because a new player watches the opening meanwhile.
void LogoScript::NewUserLoad()
{
    updateTesting->testingNetAssetUI = nullptr;
    updateTesting->downloadNetworkYes = true;
    updateTesting->LoadAssets(reques, /*checkCaching=*/true, updateTestingKey);
}

void LogoScript::downLoad() { updateTesting->LoadAssets(reques, /*checkCaching=*/false, updateTestingKey); }
void LogoScript::dontDownLoad() { Application::Quit(); }

// ---- Errors ----

/// Shows each error once until the player tries again. The message that the program is too old is shown once for each answer of the version
/// service.
void LogoScript::ShowError()
{
    const auto version = AssetBundleUpdate::downloadURLURLResponse;
    // `tipUp` 1 means that the program itself must be updated.
    const bool isTooOld = version && version->tipUp == 1 && version != shownVersion_;
    const std::string text = updateTesting->Error().empty() ? ""
        : UpdateTestingUI::showLoad                         ? updateTesting->Error()
                                                            : Text(54); // "The network isn't…"
    if ((text.empty() || text == Error) && !isTooOld)
        return;
    Error = text;
    HideConnectionTip();
    if (isTooOld) {
        shownVersion_ = version;
        if (Cover::instance())
            Cover::instance()->ShowUpdate(version);
    }
    if (!Error.empty())
        TipPort::ViewRetry(Error, [self = Ref<LogoScript>(*this)] {
            if (!self)
                return;
            self->ShowConnectionTip(100);
            self->ReConnect();
        });
}

/// Called when downloads have failed. If the server has replied, it may have newer packs, and the same downloads would fail again. So the
/// version lists are downloaded again as well.
void LogoScript::TryDownloadError(Ref<AssetBundleUpdate> update)
{
    TipPort::ViewRetry(
        update->DownloadErrorText(),
        [self = Ref<LogoScript>(*this), update] {
            if (!update || !self)
                return;
            if (update->HasReply())
                return self->ReConnect();
            update->DownloadErrorNetWWWs();
            update->downloadNetErrorWWWs = true;
        },
        Text(94)); // "OK"
}

void LogoScript::ReConnect()
{
    Error.clear();
    checkUpdate = false;
    updateTesting->ResetInit(AssetBundleManager::ActiveVariants, "");
}

void LogoScript::ShowReConnectAnswer(const std::string& content)
{
    HideConnectionTip();
    updateTesting->CancelAsyncInit();
    const auto again = [self = Ref<LogoScript>(*this)] {
        if (self)
            self->ReConnect();
    };
    TipPort::ViewAnswer(content, again, [] { Application::Quit(); }, again);
}

void LogoScript::ShowConnectionTip(int32_t text)
{
    showConnectionTip = true;
    if (Cover::instance())
        Cover::instance()->ShowState(Text(text));
}

void LogoScript::HideConnectionTip()
{
    if (std::exchange(showConnectionTip, false) && Cover::instance())
        Cover::instance()->ShowState("");
}

// ---- After the download ----

/// Called when a download has ended. If it was the one that this class has started, the services begin.
void LogoScript::Downloaded(Ref<AssetBundleUpdate>, const std::vector<std::string>&, const std::string& key)
{
    if (Cover::instance())
        Cover::instance()->setUIShow(true);
    if (key == updateTestingKey)
        BeginServices();
    OnDownloadCompleted()();
}

/// Starts the services that everything after the login needs: packs, tables and texts.
void LogoScript::BeginServices()
{
    AssetBundleUpdate::doCachingMakeUsed = true;
    AssetBundleUpdate::PreloadedShaders();
    LoadManager::IsLoadLoadManagerAsset(true);
    LoadManager::CreateInstance(/*dontDestroyOnLoad=*/true);
    LoadBaseGroups();
}

/// Loads the packs that always stay in memory, and then the tables.
void LogoScript::LoadBaseGroups()
{
    std::vector<std::string> base = AssetBundleUpdate::GetBundleList("0");
    std::ranges::copy(AssetBundleUpdate::GetBundleList("ununload"), std::back_inserter(base));
    LoadManager::LoadAssetBundle({ .names = base,
        .group = baseGroup,
        .onCompleted =
            [self = Ref<LogoScript>(*this)] {
                GlobalData::ChangeBundleData();
                if (self)
                    self->OpenTables();
            },
        .onFailed =
            [self = Ref<LogoScript>(*this)](const std::string& error) {
                const auto again = [self] {
                    if (self)
                        self->LoadBaseGroups();
                };
                TipPort::ViewRetry(error, again, Text(94)); // "OK"
            },
        .runInBackground = true });
    LoadManager::LoadAssetBundle(
        { .names = AssetBundleUpdate::GetBundleList("sprites"), .loadDependencies = false, .group = spriteGroup, .runInBackground = true });
}

/// Opens the database of tables again, because there may be a newer one after a logout. It is copied from its pack, which fails if the
/// device is full.
void LogoScript::OpenTables()
{
    isOK = Guard(this, "the tables", [] {
        const auto manager = DB::DBManager::CreateInstance(/*dontDestroyOnLoad=*/true);
        manager->ResetData();
        manager->InitDB();
    });
    Cover::txtContent += isOK ? " ls.s-s" : ""; // for finding out where a start hangs
    if (isOK)
        return;
    const std::string full = NoRoom(AssetBundleManager::assetInfos["db"].size);
    TipPort::ViewRetry(
        full.empty() ? LanguageCoverData::GetCover(112, { int64_t(updateTesting->State()) }) : full, // "A file can't be loaded. ({0})"
        [self = Ref<LogoScript>(*this)] {
            if (self)
                self->OpenTables();
        },
        Text(94)); // "OK"
}
