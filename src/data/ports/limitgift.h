#pragma once

#include "data/ports/port.h"

#include <set>

struct User_charge_gift;

/// Gifts that can be bought for a while.
class Port_LimitGift : public Port {
public:
    using Gifts = std::vector<Ptr<User_charge_gift>>;

    void LoadCGiftSdkKey(const json::value& value);
    void LoadOpen(const json::value& value);
    void LoadTime(const json::value& value);
    void LoadUserData(const json::value& value);

    /// The store's ids of the gifts.
    const std::vector<std::string>& CGiftSdkKey() const { return _cGiftSdkKey; }
    /// Returns the gifts in their order in the shop.
    const Gifts& GetListUserChargetGift() const { return _listUserChargeGift; }
    bool IsOpen() const { return isOpen || !_listUserChargeGift.empty(); }
    void SetLoginOpen() { isOpen = false; }
    void Destroy() override;

    Signal<Gifts> OnValueChanged;
    Signal<> OnNewChargeCallBack;
    Signal<int32_t> OnEndTimeNew;
    /// When the offers end, in server seconds; -1 when they don't.
    int32_t endTime = -1;

private:
    Gifts _listUserChargeGift;
    std::set<int32_t> loginRed; // gifts that this login knows already
    std::vector<std::string> _cGiftSdkKey;
    bool isOpen = false;
};
