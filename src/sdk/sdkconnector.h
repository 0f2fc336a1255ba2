#pragma once

#include "platform/component.h"
#include "sdk/records.h"

/// Receives the answers of the publisher's SDK.
class VessikarSDKCallBackImpl {
public:
    virtual ~VessikarSDKCallBackImpl() = default;
    virtual void InitCallback(bool success, const std::string& msg) = 0;
    /// The code is "0" if the account service has confirmed the login.
    virtual void LoginCallback(const std::string& code, const std::string& openid, const std::string& sessionkey, const std::string& msg)
        = 0;
    virtual void PurchaseCallback(bool success, const std::string& msg) = 0;
    virtual void PurchaseCanceledCallback() = 0;
    virtual void LogoutCallback(bool success, const std::string& msg) = 0;
    virtual void ExitCallback() = 0;
    virtual void SkuCallback(const std::vector<ZephykSkuDetail>& details) = 0;
    virtual void OrderCheckCallback(bool success, const std::string& msg) = 0;
};

/// Calls the publisher's SDK and receives its answers. Without an SDK, it reports at once that it is ready, and that the player must log in
/// with an account of the game.
class SDKConnector : public Component {
public:
    static constexpr auto OK = "0", FAIL = "-1", LOGIN_WITHOUT_SDK = "-2";

    /// Address of the account service that confirms logins with an SDK.
    static inline std::string serverURL;
    /// The current login: that of the SDK, until the account service has sent its own.
    static inline std::string openid, sessionkey;

    void SetCallBack(Ref<VessikarSDKCallBackImpl> receiver) { callback = receiver; }

    void ZephykSDKInit();
    void ZephykSDKLogin(const std::string& type);
    void ZephykSDKLogout();
    void ZephykSDKGetSkuDetail(const std::vector<std::string>& skuids);
    void ZephykSDKPay(const ZephykPayInfo& info);
    void ZephykSDKSubmitExtendData(const ZephykExtendDataInfo& info);
    void ZephykSDKExcuteOther(const std::string& type, const std::string& jsonValue);
    void ZephykSDKShowFloatView() { Ask("showFloatView"); }
    void ZephykSDKHideFloatView() { Ask("hideFloatView"); }
    void ZephykSDKShowExitDialog() { Ask("showExitDialog"); }
    /// Searches for a purchase that was paid but not credited. Without an SDK, the result is that there is none.
    void ZephykSDKCheckOrderSuccess();
    /// Returns data that the SDK provides, or an empty text without an SDK.
    static std::string GetSDKData(const std::string& type, const std::string& jsonValue);
    static int32_t getSubChannelId();

    const std::string& gameName() const { return _gameName; }
    bool IsShowSDKLogin() const { return _isShowSDKLogin; }
    /// Returns the platform, such as "google", "mi", "huawei" or "kkk".
    const std::string& PT() const { return curPT; }
    const std::string& SDKVersion() const { return sdkVersion; }
    const std::vector<ZephykSkuDetail>& Details() const { return _details; }
    bool IsSDK() const { return ACId != "1"; }
    bool NeedCheckOrder() const { return curPT == "google"; }
    /// Returns the publisher's name for the sales channel; "1" without an SDK.
    static std::string ACID();

private:
    void OnCreate() override;

    // Functions that the SDK calls by these names.
    void ZephykSDKInitCallBack(const std::string& text);
    void ZephykSDKLoginCallBack(const std::string& text);
    void ZephykSDKLogoutCallBack(const std::string& text);
    void ZephykSDKPayCallBack(const std::string& text);
    void ZephykSDKPayCancelCallBack(const std::string& text);
    void ZephykSDKDoExitCallBack(const std::string& text);
    void ZephykSDKSkuDetailsCallBack(const std::string& text);
    void ZephykSDKCheckOrderCallBack(const std::string& text);

    void Ask(std::string_view method, const json::array& arguments = {});
    void VerifyLogin();
    void VerifyLogin_t(const std::string& answer);

    std::string _gameName, ACId = "1", curPT, sdkVersion = "v1";
    bool _isShowSDKLogin = false;
    std::vector<ZephykSkuDetail> _details;
    Ref<VessikarSDKCallBackImpl> callback;
};
