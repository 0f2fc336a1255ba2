#pragma once

#include "data/base/port.h"

#include <set>

struct User_charge_gift;

/// Gifts that are on sale for a limited time.
class Port_LimitGift : public Port {
public:
    using Gifts = std::vector<Ptr<User_charge_gift>>;

    void LoadCGiftSdkKey(const json::value& value);
    /// Loads the ids of gifts that are on sale. These don't count as new any more.
    void LoadOpen(const json::value& value);
    void LoadTime(const json::value& value);
    /// Loads the gifts on sale, and announces new ones.
    void LoadUserData(const json::value& value);

    /// Returns the ids of the gifts in the app store.
    const std::vector<std::string>& CGiftSdkKey() const { return _cGiftSdkKey; }
    /// Returns the gifts in their order in the shop.
    const Gifts& GetListUserChargetGift() const { return _listUserChargeGift; }
    bool IsOpen() const { return isOpen || !_listUserChargeGift.empty(); }
    void SetLoginOpen() { isOpen = false; }
    void Destroy() override;

    Signal<Gifts> OnValueChanged;
    /// Sent when an offer has appeared that wasn't announced in this login.
    Signal<> OnNewChargeCallBack;
    Signal<int32_t> OnEndTimeNew;
    /// When the next offers begin, in server seconds. If there are none at present, the client asks for them then. -1: not known yet;
    /// 9'999'999: never. Each offer has an end of its own.
    int32_t endTime = -1;

private:
    Gifts _listUserChargeGift;
    std::set<int32_t> loginRed; // ids of gifts that were already announced in this login
    std::vector<std::string> _cGiftSdkKey;
    bool isOpen = false;
};
