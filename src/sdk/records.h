#pragma once

#include "platform/data.h"

#include <optional>

// Data that the game and the publisher's SDK exchange. The SDK gets these records as JSON, with the members in this order. A text that was
// never set is null in the JSON.

/// A text that is null in the JSON until it is set.
struct SdkText {
    SdkText() = default;
    template <class Text>
        requires std::convertible_to<Text, std::string>
    SdkText(Text&& text)
        : text(std::string(std::forward<Text>(text)))
    {
    }

    static SdkText Read(std::string_view text) { return std::string(text); }
    json::value Write() const { return text ? json::value(*text) : json::value(); }

    std::optional<std::string> text;
};

/// The data of a purchase.
struct ZephykPayInfo {
    SdkText cporderid, price, fpid, openid, productName, productInfo, paytype;
    SdkText userId, userName, userLv, userVipLv, userPartyName, userSpar;
    std::string userServerId = "0", userServerName;
    SdkText userCreateT;
    std::string extra, sparName = "钻石", property;
    int32_t isTestServer = 0;
};

/// Data about the player's role, for the SDK's reports and screens.
struct ZephykExtendDataInfo {
    std::string type, openid, userId, userName = "无", userLv, userServerId, userServerName;
    SdkText userSpar, userCreateT;
    std::string userVipLv = "0";
    int32_t userPartyId = 0;
    std::string userPartyName = "无";
    int32_t power = 0;
    std::string sparName = "无", gender = "无";
    int32_t professionid = 0;
    std::string profession = "无";
    int32_t partyroleid = 0;
    std::string partyrolename = "无", friendlist = "无", purchase_price;
    int32_t isTestServer = 0;

    /// Returns the record as JSON. It begins with the names of all events, followed by the members.
    json::object Json() const;

    static constexpr auto Type_FirstOpen = "Type_FirstOpen";
    static constexpr auto Type_SignUp = "Type_SignUp";
    static constexpr auto Type_CreateRole = "Type_CreateRole";
    static constexpr auto Type_EnterGame = "Type_EnterGame";
    static constexpr auto Type_LvUp = "Type_LvUp";
    static constexpr auto Type_Tutorial = "Type_Tutorial";
    static constexpr auto Type_Purchase = "Type_Purchase";
    static constexpr auto Type_OpenCharge = "Type_OpenCharge";
    static constexpr auto Type_CheckoutStart = "Type_CheckoutStart";
    static constexpr auto Type_Share = "Type_Share";
};

/// The price of a product in the app store.
struct ZephykSkuDetail {
    /// Reads the details; missing members stay empty.
    void setData(const json::value& detail);

    std::string fpid, price_info, price, currency;
};

/// The result of looking up an order.
struct ZephykCheckOrderInfo {
    std::string cporderid;
    SdkText status;
};

/// Ways to log in with the SDK.
namespace ZephykSDKLoginType {
inline constexpr auto LoginType_None = "LoginType_None", LoginType_GameCenter = "LoginType_GameCenter",
                      LoginType_Facebook = "LoginType_Facebook", LoginType_Google = "LoginType_Google",
                      LoginType_Twitter = "LoginType_Twitter", LoginType_Line = "LoginType_Line",
                      LoginType_AppleSign = "LoginType_AppleSign", LoginType_Guest = "LoginType_Guest";
}
