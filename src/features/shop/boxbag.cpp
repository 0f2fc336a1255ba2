#include "boxbag.h"

#include "data/ports/loads.h"
#include "data/records/shop.h"

static const bool known = DataPort::box.Register()
    && Loads("user_box", DataPort::box, &BoxBag::Load)
    && Loads("user_box_pump", DataPort::box, &BoxBag::LoadTW)
    && Loads("user_box_show", DataPort::box, &BoxBag::LoadBoxShowTW)
    && Loads("user_box_points", DataPort::box, &BoxBag::LoadPointsTW)
    && Loads("user_box_points_shop", DataPort::box, &BoxBag::LoadPointsShopTW)
    && Loads("user_box_free", DataPort::box, &BoxBag::LoadFree);

void BoxBag::Load(const json::value& value)
{
    Refresh(userBox, value);
    onValueChanged();
}

void BoxBag::LoadTW(const json::value& value)
{
    Refresh(userBoxPump, value);
    onValueChangedPump();
}

void BoxBag::LoadBoxShowTW(const json::value& value)
{
    queueShow.Load(value);
    onValueChangedShow();
}

void BoxBag::LoadPointsTW(const json::value& value)
{
    Refresh(userBoxPoints, value);
    onValueChangedPoints();
}

void BoxBag::LoadPointsShopTW(const json::value& value)
{
    Refresh(userBoxPointsShop, value);
    onValueChangedPointsShop();
}

void BoxBag::LoadFree(const json::value& value)
{
    Refresh(user_Box_Free, value);
    onValueChangedFree();
}
