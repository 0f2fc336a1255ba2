#pragma once

#include "sdk/sdkconnector.h"

/// The game's one way to the publisher's SDK: login, payment, prices, reports. It lives from the first start scene to
/// the end of the run. Without an SDK most of it does nothing.
class VessikarSDK : public Component, public VessikarSDKCallBackImpl {
public:
    using Result = std::function<void(bool success, const std::string& msg)>;
    using Login
        = std::function<void(const std::string& code, const std::string& openid, const std::string& sessionkey, const std::string& msg)>;

    static Ref<VessikarSDK> Instance();
    static Ref<SDKConnector> SDKConnect();

    static inline bool inited = false; // the start scene waits for it
    static inline bool isLogOut = false; // somebody has logged out in this run: a saved login isn't used again
    static inline bool loadCover = true; // logging out leads back to the start scene
    static inline bool isLogin = false;
    static inline bool isPaying = false;
    static inline int32_t ChannelID = 1;

    static void SetInit() { Instance()->DoInit(); }
    static void setLoginCallback(Login callBack) { Instance()->loginCallback = std::move(callBack); }
    static void login(const std::string& type);
    static void logout(bool lCover);

    /// Asks what the products cost in the player's currency, and writes it into their rows. Prices that are known
    /// stand there at once.
    static void getSku(Result callBack = {});

    struct Product {
        int32_t id = 0;
        std::string fpid, price, productInfo, productName, property;
        int32_t typePayment = 0, gid = 0, index = 0;
        std::string brings {}; // as the buyer is asked; without it the name counts
    };
    /// `callBack2` hears when there is no SDK: then the game server takes the order by itself.
    static void pay(Product product, Result callBack, std::function<void(bool success, int32_t id)> callBack2 = {});
    /// Looks for purchases that were paid and never credited.
    static void orderCheck(Result callBack);

    /// Reports an event of ZephykExtendDataInfo.
    static void submitLogin(const std::string& type, const std::string& purchase_price = "");
    static ZephykExtendDataInfo createExtendData();

    static void showFloatView();
    static void hideFloatView();
    static void showPersonView();
    static void showSwitchView();
    static void showHelpCenter(const std::string& type);
    static void bindAccount();
    static void adjust(const std::string& key, const std::string& price);
    /// The publisher shares no pictures.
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

    // One for each question: an answer to one says nothing about another.
    Result askedSku_, askedPay_, askedOrder_;
    Login loginCallback;
    bool isInPause = false, isInFocus = false;
};
