#include "data/dungeons/masksport.h"

#include "data/activities/gamerecords.h"
#include "data/base/loads.h"
#include "data/base/recordlist.h"
#include "data/player/port.h"

static const bool registered = DataPort::wulin.Register() && Loads("user_flourish_shop", DataPort::wulin, &Port_WuLing::LoadShop)
    && Loads("user_flourish_mask", DataPort::wulin, &Port_WuLing::LoadProperty)
    && Loads("user_flourish", DataPort::wulin, &Port_WuLing::LoadFlourish);

Port_WuLing::Port_WuLing()
    : listShop(&User_flourish_shop::uid)
    , userProperty(&User_flourish_mask::uid)
{
}

void Port_WuLing::LoadFlourish(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        Refresh(userFlourish, row);
        onValueChangedFlourish();
    });
}

void Port_WuLing::LoadShop(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        listShop.Load(row);
        onValueChangedShop();
    });
}

void Port_WuLing::LoadProperty(const json::value& value)
{
    userProperty.Load(value);
    onValueChangedProperty();
}

Ptr<User_flourish_shop> Port_WuLing::MyShop() const { return listShop.Find(DataPort::user->Uid()); }
Ptr<User_flourish_mask> Port_WuLing::MyProperty() const { return userProperty.Find(DataPort::user->Uid()); }

Property Port_WuLing::Pro(const User_flourish_mask* masks)
{
    Property sum;
    if (!masks)
        return sum;
    sum.hp = masks->hp;
    sum.pAtk = masks->pAtk;
    sum.pDef = masks->pDef;
    sum.mAtk = masks->mAtk;
    sum.mDef = masks->mDef;
    sum.crit = masks->crit;
    sum.tenacity = masks->tenacity;
    return sum;
}
