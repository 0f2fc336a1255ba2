#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "data/fights/property.h"

struct User_flourish;
struct User_flourish_mask;
struct User_flourish_shop;

/// The challenge of masks: its map, its shop, and the attributes that masks add to the main role.
class Port_WuLing : public Port {
public:
    Port_WuLing();

    void LoadFlourish(const json::value& value);
    void LoadShop(const json::value& value);
    void LoadProperty(const json::value& value);

    Ptr<User_flourish_shop> MyShop() const;
    const Ptr<User_flourish>& MyFlourish() const { return userFlourish; }
    Ptr<User_flourish_mask> MyProperty() const;
    /// Returns the attributes that masks add to the main role; none for null.
    static Property Pro(const User_flourish_mask* masks);

    Signal<> onValueChangedShop, onValueChangedFlourish, onValueChangedProperty;
    RecordList<User_flourish_shop> listShop; // the key is the player's uid
    Ptr<User_flourish> userFlourish;
    RecordList<User_flourish_mask> userProperty;
};
