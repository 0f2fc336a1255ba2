#include "data/shop/limitgiftport.h"

#include "core/above/publisher.h"
#include "data/base/loads.h"
#include "data/shop/records.h"

static const bool registered = DataPort::limitGift.Register()
    && Loads("cGift_sdkKey", DataPort::limitGift, &Port_LimitGift::LoadCGiftSdkKey)
    && Loads("cGift_ggid", DataPort::limitGift, &Port_LimitGift::LoadOpen)
    && Loads("cGift_timeEnd", DataPort::limitGift, &Port_LimitGift::LoadTime)
    && Loads("user_charge_gift", DataPort::limitGift, &Port_LimitGift::LoadUserData);

void Port_LimitGift::LoadCGiftSdkKey(const json::value& value)
{
    _cGiftSdkKey.clear();
    if (const json::array* keys = value.if_array())
        std::ranges::transform(*keys, std::back_inserter(_cGiftSdkKey), values::TextForm);
}

void Port_LimitGift::LoadOpen(const json::value& value)
{
    const json::array* gifts = value.if_array();
    isOpen |= !gifts || !gifts->empty();
    if (gifts)
        for (const json::value& ggid : *gifts)
            loginRed.insert(values::ParsedInt(ggid));
}

void Port_LimitGift::LoadTime(const json::value& value)
{
    endTime = values::ParsedInt(value);
    if (endTime != -1) // -1: not known yet
        OnEndTimeNew(endTime);
}

void Port_LimitGift::LoadUserData(const json::value& value)
{
    _listUserChargeGift.clear();
    bool isNew = false;
    ForEachRow(value, [&](const json::object& row) {
        const auto gift = _listUserChargeGift.emplace_back(NewRecord<User_charge_gift>(row));
        isNew |= loginRed.insert(gift->ggid).second;
    });
    if (_listUserChargeGift.empty()) {
        isOpen = false;
        loginRed.clear();
    } else if (isNew) {
        OnNewChargeCallBack();
    }
    std::ranges::stable_sort(_listUserChargeGift, {}, [](const auto& gift) { return gift->sort; });
    above::publisher->AskPrices(); // writes the prices that the store has already sent into the new records
    OnValueChanged(_listUserChargeGift);
}

void Port_LimitGift::Destroy()
{
    _listUserChargeGift.clear();
    OnValueChanged.RemoveAll();
    OnNewChargeCallBack.RemoveAll();
    OnEndTimeNew.RemoveAll();
    endTime = -1;
    isOpen = false;
}
