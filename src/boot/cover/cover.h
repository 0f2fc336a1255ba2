#pragma once

#include "platform/http/client.h"
#include "platform/ui/widgets.h"
#include "boot/cover/serverlist.h"

class CoverTimelineController;
class Perspective;
class UpdataPackageView;
struct DownloadURLResponse;

/// The login screen. It reports the start of the program, and waits for the logo, the publisher's services and the assets. Then it logs the
/// player in, lets the player select a server, and opens the town, or the screen for creating a role.
class Cover : public Component {
public:
    static inline bool CanPlay = false; // whether the service has accepted the report, so that the animation can begin
    static inline bool isLogoPlayed = false;
    static inline bool isEnterGame = false; // whether a player with a server has already logged in during this run of the program
    static inline bool isStart = false; // whether the game server has accepted the login
    static inline std::string txtContent; // the current step of the start, for finding out where it hangs
    static Ref<Cover> instance();

    void setUIShow(bool show);
    /// Called when the logo's animation is over. The client now connects to the world server, unless it already has.
    void LogoPlayComplete();
    /// Shows the start screen and plays its animation, while the logo fades out.
    void LogoPlaySceneAnim();
    /// Shows or hides the button that skips the logo.
    void ShowSkip(bool show);
    /// Shows a line about the progress of the assets; an empty text hides it.
    void ShowState(const std::string& text);
    /// Tells the player that the program must be updated.
    void ShowUpdate(const Ptr<DownloadURLResponse>& version);
    /// Uses the present login, or requests one from the publisher's SDK.
    void showLogin();
    /// Continues after a login: stores it, and requests the list of servers.
    void GetServers(const std::string& openid, const std::string& sessionkey);
    /// Adds a new account to the history of this device, and logs in with it.
    void EnterNew(const std::string& account, const std::string& password, const std::string& openid, const std::string& sessionkey);
    /// Updates the list of accounts that were used on this device.
    void FillAccounts();
    /// Fills the login form with an account.
    void ShowLogin(const std::string& account, const std::string& password);
    std::string TypedAccount() const { return inputAccount->text; }
    std::string TypedPassword() const { return inputPassword->text; }
    /// Enters the town with an existing role.
    void OnDownloadCompleted();

    /// Store and return when the player last logged in, in seconds of the server's clock; "0" if unknown.
    static void LoginTimeSave();
    static std::string LoginTimeGet();

private:
    void OnCreate() override;
    void OnStart() override;

    // Start of the program.
    void ShowVersion(const std::string& version);
    void InitCanPlayGame();
    Routine ReqFunc();
    std::string ReportAddress() const;
    void AskToReportAgain(int status);
    bool TakeReport(const json::object& report);
    static void TakeLimits(const json::object& report);
    void Release();
    Routine LockEntry();

    // Login.
    Routine WaitForConnection();
    void OnClickToConnectWorld();
    void EndConnect();
    void OnSDKLoginSucceed(const std::string& code, const std::string& uid, const std::string& sessionkey);
    void AskAgain();
    bool HasSavedLogin() const;
    void ShowAccountLogin();
    void OnClickAccountLogin();
    void OnClickVisitorLogin();
    void Refused(const json::object& failure);
    void OnClickAccounts();
    void HideAccounts();
    void FillLogin();
    void onDropDownChanged(int32_t row);
    void OnClickBtnIOSAccount(int32_t index);
    void OnClickAndroidFacebook();
    void onClickOpenGoogle();

    // Selecting a server, and entering the game.
    void TakeServers(const json::object& reply);
    void NoServers();
    void ChooseNotices() const;
    void ViewServers(const json::array& servers);
    void OnSelectServer(const json::object& server);
    void OnClickSelectServer();
    void OnClickEnterCurrentZone();
    void WithWorldServer(void (Cover::*next)());
    void AskForServers();
    void HideNews();
    void AskForZone();
    void ZoneEntered(const json::object& reply);
    void SendRoomSettings() const;
    void OnConnectGameServer();
    void OnLogin(const json::object& reply);
    void noSelectHero();
    void OnRoleMade();
    Routine LeaveCover(bool isNewUser);
    void ChangeAccount();
    void OnPause(bool isPaused);
    void OnClickNotice();
    void OnClickSkip();
    void ShowPublisher();
    Routine refreshShowtime();

    Ref<Widget> UICont, mainEff, bgPressed, btnNote, btnChange, rowPublishers, logo, btnEnter, btnSkip, btnApple, btnAccounts, btnLogin,
        btnVisitor;
    Ref<CoverTimelineController> timeline_;
    Ref<Image> coverSdkImage;
    Ref<Label> txtTitle, txtVersion, txtState;
    Ref<Label> txtAccount; // whose login this is, as several people may play on this device
    Ref<Label> txtTime; // a clock for testers, which is normally hidden
    Ref<UpdataPackageView> _updataView;
    Ref<Input> inputAccount, inputPassword;
    Ref<List> dropDownAccount;
    Ref<CellServer> startServerCell;
    Ref<ServerListUI> serverListUI;

    bool isShowBtnChange = true, isConnectToWorld = false;
    double pause_ = 1; // seconds before a failed login is repeated automatically
    CellServerV2_VO::Roles accounts; // the player's roles on each server
    std::vector<Ptr<CellServerV2_VO>> listServer;
    json::object curServer;
    RoutineHandle IEReqFunc;
};

/// One account that was used on this device, with a cross that removes it from the list.
class AccountCell : public Cell {
public:
    void Show(const Any& data) override;

private:
    void removeAccount();
    Ref<Label> txtName;
};
