#pragma once

#include "sdk/sdkconnector.h"

/// Gives the game access to the publisher's SDK for logins, payments, prices and reports. It exists from the first start scene until the
/// end of the program. Without an SDK, most functions do nothing.
class VessikarSDK : public Component, public VessikarSDKCallBackImpl {
public:
    using Result = std::function<void(bool success, const std::string& msg)>;
    using Login
        = std::function<void(const std::string& code, const std::string& openid, const std::string& sessionkey, const std::string& msg)>;

    static Ref<VessikarSDK> Instance();
    static Ref<SDKConnector> SDKConnect();

    static inline bool inited = false; // whether the SDK is ready; the start scene waits for this
    // whether the player has logged out in this run of the program, so that the saved login isn't used again
    static inline bool isLogOut = false;
    static inline bool loadCover = true; // whether a logout outside the start scene leads back there
    static inline bool isLogin = false;
    static inline bool isPaying = false;
    static inline int32_t ChannelID = 1;

    static void SetInit() { Instance()->DoInit(); }
    static void setLoginCallback(Login callBack) { Instance()->loginCallback = std::move(callBack); }
    static void login(const std::string& type);
    /// Logs out. In the start scene, the login then begins again. From elsewhere, the game returns there if `lCover` is true.
    static void logout(bool lCover);

    /// Requests the prices of the products in the player's currency, and writes them into their table rows. Prices that are already known
    /// are written at once.
    static void getSku(Result callBack = {});

    struct Product {
        int32_t id = 0;
        std::string fpid, price, productInfo, productName, property;
        int32_t typePayment = 0, gid = 0, index = 0;
        std::string brings {}; // what the player gets, for the question before the purchase; if it is empty, the name is shown
    };
    /// Buys a product. Where that costs no real money, the player is told so and asked first. `callBack2` is called if there is no SDK;
    /// the game server then handles the order itself.
    static void pay(Product product, Result callBack, std::function<void(bool success, int32_t id)> callBack2 = {});
    /// Searches for purchases that were paid but never credited.
    static void orderCheck(Result callBack);

    /// Reports an event to the publisher's SDK, with data about the player's role. `type` is one of the types in ZephykExtendDataInfo.
    static void submitLogin(const std::string& type, const std::string& purchase_price = "");
    /// Returns the data about the player's role that the SDK's reports and screens need.
    static ZephykExtendDataInfo createExtendData();

    static void showFloatView();
    static void hideFloatView();
    static void showPersonView();
    static void showSwitchView();
    static void showHelpCenter(const std::string& type);
    static void bindAccount();
    static void adjust(const std::string& key, const std::string& price);
    /// Does nothing, because the publisher has no function for sharing pictures.
    static void shareImage(const std::string& /*path*/) { }

    void InitCallback(bool success, const std::string& msg) override;
    void LoginCallback(const std::string& code, const std::string& openid, const std::string& sessionkey, const std::string& msg) override;
    void PurchaseCallback(bool success, const std::string& msg) override;
    void PurchaseCanceledCallback() override;
    void LogoutCallback(bool success, const std::string& msg) override;
    void ExitCallback() override { }
    void SkuCallback(const std::vector<ZephykSkuDetail>& details) override;
    void OrderCheckCallback(bool success, const std::string& msg) override;

private:
    static void WritePrices(const std::vector<ZephykSkuDetail>& details);
    void OnPause();
    void OnFocus();
    void OnCreate() override;
    void DoInit();
    static void Buy(const Product& product, Result callBack, const std::function<void(bool, int32_t)>& callBack2);
    void Order(const Product& product);
    void Ordered(const Product& product, const json::object& order);
    void DelayLoadingHide();
    static void Tell(Result& waiting, bool success, const std::string& msg);

    // Callbacks for each kind of request, so that an answer can't reach the wrong one.
    Result askedSku_, askedPay_, askedOrder_;
    Login loginCallback;
    bool isInPause = false, isInFocus = false;
};
