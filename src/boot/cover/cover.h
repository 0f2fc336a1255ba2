#pragma once

#include "platform/http/client.h"
#include "platform/ui/widgets.h"
#include "boot/cover/serverlist.h"

class CoverTimelineController;
class Perspective;
class UpdataPackageView;
struct DownloadURLResponse;

/// The login screen. It reports the start of the program, waits for the logo, the publisher's services and the assets,
/// logs the player in, lets them choose a server and hands them over to the town, or to the making of a role.
class Cover : public Component {
public:
    static inline bool CanPlay = false; // the report was accepted: the cover may begin
    static inline bool isLogoPlayed = false;
    static inline bool isEnterGame = false; // the player has been on a server before
    static inline bool isStart = false; // the game server has answered
    static inline std::string txtContent; // how far the start has come, for whoever looks into one that hangs
    static Ref<Cover> instance();

    void setUIShow(bool show);
    void LogoPlayComplete();
    void LogoPlaySceneAnim();
    /// The button that ends the logo.
    void ShowSkip(bool show);
    /// A line about the assets; an empty one takes it away.
    void ShowState(const std::string& text);
    /// Says that the program must be updated.
    void ShowUpdate(const Ptr<DownloadURLResponse>& version);
    void showLogin();
    /// Goes on with a login: asks for the servers.
    void GetServers(const std::string& openid, const std::string& sessionkey);
    /// A new account joins the history and logs in.
    void EnterNew(const std::string& account, const std::string& password, const std::string& openid, const std::string& sessionkey);
    /// Shows the accounts of this device anew.
    void FillAccounts();
    /// Puts an account into the login form.
    void ShowLogin(const std::string& account, const std::string& password);
    std::string TypedAccount() const { return inputAccount->text; }
    std::string TypedPassword() const { return inputPassword->text; }
    void OnDownloadCompleted();

    /// Stores and returns when the player last logged in, in seconds of the server's clock; "0" when unknown.
    static void LoginTimeSave();
    static std::string LoginTimeGet();

private:
    void OnCreate() override;
    void OnStart() override;
    void OnAfterFrame() override;

    // The start.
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
    void EndConnect(const json::object& result);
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

    // Servers, and into the game.
    void TakeServers(const json::object& reply);
    void NoServers();
    void ChooseNotices() const;
    void ViewServers(const json::array& servers);
    void OnSelectServer(const json::object& server);
    void OnClickSelectServer();
    void OnClickEnterCurrentZone();
    void WithWorldServer(void (Cover::*next)());
    void AskForServers();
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
    Ref<Label> txtTime; // a clock, for whoever tests: normally hidden
    Ref<UpdataPackageView> _updataView;
    Ref<Input> inputAccount, inputPassword;
    Ref<List> dropDownAccount;
    Ref<CellServer> startServerCell;
    Ref<ServerListUI> serverListUI;

    bool isShowBtnChange = true, isConnectToWorld = false, isDoConnectToWorld = false;
    double pause_ = 1; // before a failed login is tried again by itself
    CellServerV2_VO::Roles accounts; // by server
    std::vector<Ptr<CellServerV2_VO>> listServer;
    json::object curServer;
    RoutineHandle IEReqFunc;
};

/// One account of the history, with a cross that forgets it.
class AccountCell : public Cell {
public:
    void Show(const Any& data) override;

private:
    void removeAccount();
    Ref<Label> txtName;
};
