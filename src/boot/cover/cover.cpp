#include "boot/cover/cover.h"

#include "assets/loading/loadprogressui.h"
#include "assets/packs/assetbundlemanager.h"
#include "assets/update/updatapackageview.h"
#include "assets/update/updatetestingui.h"
#include "boot/account/optionssession.h"
#include "boot/cover/coveranimation.h"
#include "boot/cover/coverstage.h"
#include "core/above/town.h"
#include "core/application.h"
#include "core/device/zephykutil.h"
#include "core/display.h"
#include "core/gameconfig.h"
#include "core/globaldata.h"
#include "core/languagecoverdata.h"
#include "core/prefs.h"
#include "core/uservo.h"
#include "data/base/dataport.h"
#include "data/options/gamesetting.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/socketcontroller.h"
#include "net/socketserver.h"
#include "platform/device/device.h"
#include "platform/http/address.h"
#include "platform/media.h"
#include "platform/values/convert.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "sdk/sdk.h"
#include "sdk/vessikarsdk.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(Cover, UICont, mainEff, bgPressed, btnNote, btnChange, rowPublishers, logo, btnEnter, btnSkip, btnApple, coverSdkImage, txtTitle,
    txtAccount, txtVersion, txtState, txtTime, _updataView, inputAccount, inputPassword, dropDownAccount, startServerCell, InitCanPlayGame,
    OnClickToConnectWorld, OnClickAccountLogin, OnClickVisitorLogin, OnClickAccounts, HideAccounts, btnAccounts, btnLogin, btnVisitor,
    onDropDownChanged, OnClickBtnIOSAccount, OnClickAndroidFacebook, onClickOpenGoogle, OnClickSelectServer, OnClickEnterCurrentZone,
    ChangeAccount, OnClickNotice, OnClickSkip, noSelectHero)

namespace {

Ref<Cover> running;
const bool registered = OnFreshStart([] {
    running = nullptr;
    Cover::CanPlay = Cover::isLogoPlayed = Cover::isEnterGame = Cover::isStart = false;
    Cover::txtContent.clear();
});

enum Texts : int32_t { Version = 47, Ok = 94, Back = 95, NoReply = 99 };
std::string Text(int32_t id) { return LanguageCoverData::GetCover(id); }

}

Ref<Cover> Cover::instance() { return running; }

void Cover::OnCreate()
{
    running = *this;
    // the object can't be found by its id, because that is the name of its view
    serverListUI = object->FindAll<ServerListUI>(Look::Everywhere).front();
    timeline_ = mainEff->object->Find<CoverTimelineController>();
    isLogoPlayed = isStart = CanPlay = false;
    SocketController::loginFailed = [] { isStart = false; };
    SocketController::logOut = OptionsSession::logOut;
    SocketController::loginAgain = [self = Ref<Cover>(*this)](const json::object&) {
        if (self)
            self->EndConnect();
    };
    world.Get<Display>().targetFrameRate = Prefs().Get("gameFrameRate", GameConfig::GAME_FRAMERATE);
    btnApple->Shown(AssetBundleManager::GetPlatformName() == "iOS");
    rowPublishers->Shown(false);
    Guard(this, "the publisher's logins", [&] {
        const std::string shown = ZephykUtil::MetaOrNone("ShowFBLogin");
        rowPublishers->Shown(!shown.empty() && values::ParseInt(shown) != 0);
    });
    const bool isFine = Guard(this, "the start of the login screen", [&] {
        if (const std::string image = ZephykUtil::MetaOrNone("CoverSdkImage"); !image.empty())
            GameConfig::coverSdkImage = image;
        M::Settings::GameSetting::SetSceneResolution(M::Settings::GameSetting::ScreenQuality());
        DataPort::Reset();
    });
    if (!isFine)
        SocketServer::ReportErr(lastFailure.cause);
}

void Cover::OnStart()
{
    world.Get<Application>().paused.Add(*this, &Cover::OnPause);
    startServerCell->delegateOnSelect.Add(*this, &Cover::OnClickSelectServer);
    btnNote->Shown(false);
    bgPressed->Shown(false);
    mainEff->Shown(false);
    _updataView->Shown(false);
    ShowPublisher();
    ShowState("");
    FillAccounts();
    above::town->ForgetPlace(); // another player may log in
    ShowVersion(ZephykUtil::GetVersionCode());
    if (txtTime->Shown())
        Start(refreshShowtime());
    InitCanPlayGame();
}

/// Shows the server's time and the account's id every second, as soon as the time is known.
Routine Cover::refreshShowtime()
{
    for (;; co_await Seconds(1))
        if (const int64_t now = Singleton::Instance()->curServerTime(); now >= 100) // otherwise the clock isn't set yet
            txtTime->text = fmt::format("Game Time:{}\n{}", Func::dateFormat("h:m", now - Func::GetServerUnixTimestamp()), UserVO::openid);
}

/// Shows the picture of the program's publisher, if there is one.
void Cover::ShowPublisher()
{
    const std::string picture = fmt::format("icon/loading/{}", GameConfig::coverSdkImage);
    coverSdkImage->src = picture;
    coverSdkImage->Shown(!GameConfig::coverSdkImage.empty() && !media::Find(picture).empty());
}

/// If the player returns from the publisher's login window without having logged in, this lets the player open it again with a tap.
void Cover::OnPause(bool isPaused)
{
    if (!isPaused && !VessikarSDK::isLogin && VessikarSDK::SDKConnect()->IsShowSDKLogin())
        bgPressed->Shown(true);
}

void Cover::ShowVersion(const std::string& version)
{
    txtVersion->text = fmt::format("{}{}({})", Text(Version), version, GlobalData::I()->channelID());
    txtTitle->text = GlobalData::I()->productName;
}

void Cover::setUIShow(bool show)
{
    UICont->alpha = show ? 1 : 0;
    UICont->touch = show ? Touchable::On : Touchable::Through;
}

void Cover::ShowState(const std::string& text)
{
    txtState->text = text;
    txtState->Shown(!text.empty());
}

void Cover::ShowUpdate(const Ptr<DownloadURLResponse>& version)
{
    _updataView->Shown(true);
    _updataView->SetData(version);
}

void Cover::LogoPlaySceneAnim()
{
    mainEff->Shown(true);
    timeline_->Play();
    Start(LockEntry());
    world.tweens.To(*logo, &Widget::alpha, 0.f, 0.6).Then(*logo, [logo = logo] { logo->Shown(false); });
}

/// Keeps the button that enters the game disabled while the cover's timeline plays.
Routine Cover::LockEntry()
{
    btnEnter->touch = Touchable::Through;
    co_await Until([timeline = timeline_] { return !timeline->IsPlaying(); });
    btnEnter->touch = Touchable::On;
}

void Cover::ShowSkip(bool show) { btnSkip->Shown(show); }

void Cover::OnClickSkip()
{
    if (const auto animation = world.Find<CoverAnimation>())
        animation->Skip();
}

void Cover::LogoPlayComplete()
{
    ShowSkip(false);
    UpdateTestingUI::hideLoad = false;
    isLogoPlayed = true;
    txtContent += " lu-s"; // for finding out where a start hangs
    if (!isConnectToWorld)
        Start(WaitForConnection());
}

// ---- Report of the start ----

/// Reports the start of the program, and cancels an earlier attempt.
void Cover::InitCanPlayGame()
{
    IEReqFunc.Stop();
    isShowBtnChange = true;
    IEReqFunc = Start(ReqFunc());
}

std::string Cover::ReportAddress() const
{
    return http::Address(GlobalData::I()->requestEnterURL,
        { { "deviceid", ZephykUtil::GetDeviceId() }, { "SystemHardward", ZephykUtil::GetSystemHardward() },
            { "SystemSoftware", ZephykUtil::GetSystemSoftware() }, { "resolution", ZephykUtil::GetResolution() },
            { "network", ZephykUtil::GetNetwork() }, { "TelcomOper", ZephykUtil::GetTelcomOper() },
            { "clientVersion", ZephykUtil::GetVersionCode() }, { "channelid", std::to_string(GlobalData::I()->channelID()) } });
}

/// Reports the start of the program and waits for the permission to continue, with up to three attempts. A reply that isn't a JSON object
/// counts as none, because hotel networks, for example, reply with their own login pages.
Routine Cover::ReqFunc()
{
    int status = 0;
    for (int tries = 0; tries < 3; ++tries) {
        const auto transfer = world.Get<http::Client>().Send({ .address = ReportAddress(), .seconds = 15 });
        co_await Until([transfer] { return transfer->IsDone(); });
        status = transfer->Answer().status;
        boost::system::error_code error;
        const json::value report = json::parse(transfer->Answer().body, error);
        if (!transfer->Answer().IsGood() || error || !report.is_object())
            continue;
        if (TakeReport(report.as_object()))
            Release();
        co_return;
    }
    AskToReportAgain(status);
}

/// Asks the player whether to try again after the report has failed. `status` is the HTTP status, or 0 if there was no reply.
void Cover::AskToReportAgain(int status)
{
    TipPort::ViewDialogTop({ .content = fmt::format("{}{}", Text(NoReply), status ? fmt::format("Code:{}", status) : ""),
        .isAnswer = true,
        .enterBtnName = Text(Ok),
        .cancelBtnName = Text(Back),
        .onEnter =
            [self = Ref<Cover>(*this)] {
                if (self)
                    self->InitCanPlayGame();
            },
        .onCancel = [] { Application::Quit(); },
        .isClickBackClose = false });
}

/// Reads the reply to the report. Returns false if the service doesn't let players in.
bool Cover::TakeReport(const json::object& report)
{
    const auto text = [&](std::string_view key) { return values::TextIn(report, key); };
    if (report.contains("vr"))
        ShowVersion(text("vr"));
    if (text("code") == "1") { // the service is closed
        TipPort::ViewRetry(text("msg"), {}, Text(Ok), /*isAlwaysShow=*/true);
        return false;
    }
    if (const std::string change = text("accountChg"); !change.empty())
        isShowBtnChange = change == "1";
    GameConfig::isPlayMoney = text("playMoney") == "1";
    if (report.contains("loadTxt")) {
        UpdateTestingUI::showLoad = LoadProgressUI::showLoad = text("loadTxt") != "0";
        TakeLimits(report);
    }
    if (report.contains("skipT"))
        Guard(nullptr, "the setting skipT", [&] { CoverAnimation::skipTime = values::ParsedInt(report.at("skipT")); });
    return true;
}

/// Reads limits for preloading and effects from the reply. An invalid number leaves its setting unchanged.
void Cover::TakeLimits(const json::object& report)
{
    const Ptr<GlobalData> data = GlobalData::I();
    const std::pair<const char*, NumberSetting*> numbers[] { { "bplc", &data->BattlePreLoadCount },
        { "bplhc", &data->BattlePreLoadHitCount }, { "mep", &data->MaxEnemyPreload }, { "eplem", &data->EFF_POOL_LIMIT_EACH_MAX },
        { "ealtm", &data->EFF_ACTIVE_LIMIT_TOTAL_MAX }, { "ealem", &data->EFF_ACTIVE_LIMIT_EACH_MAX } };
    const std::pair<const char*, Setting<bool>*> switches[] { { "up", &data->UsePreLoad }, { "ep", &data->EnemyPool },
        { "np", &data->NetPool }, { "dp", &data->DataPool }, { "uep", &data->UseEffectPool } };
    const auto take = [&](const char* key, auto&& set) {
        if (report.contains(key))
            Guard(nullptr, fmt::format("the setting {}", key), [&] { set(values::ParsedInt(report.at(key))); });
    };
    for (const auto& [key, setting] : numbers)
        take(key, [&](int32_t value) { (*setting)(value); });
    for (const auto& [key, setting] : switches)
        take(key, [&](int32_t value) { (*setting)(value != 0); });
}

/// Lets the animation of the start begin, and starts the publisher's services.
void Cover::Release()
{
    CanPlay = true;
    VessikarSDK::setLoginCallback([self = Ref<Cover>(*this)](const auto& code, const auto& uid, const auto& key, const auto&) {
        if (self)
            self->OnSDKLoginSucceed(code, uid, key);
    });
    VessikarSDK::SetInit();
}
