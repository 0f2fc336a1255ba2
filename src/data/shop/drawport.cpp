#include "data/shop/drawport.h"

#include "core/above/notices.h"
#include "data/base/dbhandle.h"
#include "data/base/loads.h"
#include "data/dots/redmessage.h"
#include "data/gems-items/rows.h"
#include "data/shop/marketport.h"
#include "data/shop/records.h"
#include "data/shop/rows.h"
#include "data/shop/tipbuyvo.h"
#include "data/things/commoncelldata.h"
#include "game/singleton.h"

#include <fmt/format.h>

static const bool registered = DataPort::box.Register() && Loads("base_box", DataPort::box, &BoxBag::LoadBaseBox)
    && Loads("user_box_free", DataPort::box, &BoxBag::LoadFree) && Loads("user_box", DataPort::box, &BoxBag::Load)
    && Loads("user_box_pump", DataPort::box, &BoxBag::LoadTW) && Loads("user_box_show", DataPort::box, &BoxBag::LoadBoxShowTW)
    && Loads("user_box_points", DataPort::box, &BoxBag::LoadPointsTW)
    && Loads("user_box_points_shop", DataPort::box, &BoxBag::LoadPointsShopTW);

void BoxBag::LoadBaseBox(const json::value& value)
{
    const json::object& row = RowOf(value);
    for (const auto& [key, award] : { std::pair("onepetstar_get", &onepetstar_get), std::pair("tenpetstar_get", &tenpetstar_get),
             std::pair("oneequip_get", &oneequip_get), std::pair("tenequip_get", &tenequip_get) }) {
        if (const json::value* text = row.if_contains(key))
            *award = values::TextForm(*text);
    }
}

void BoxBag::LoadFree(const json::value& value)
{
    Refresh(user_Box_Free, value);
    onValueChangedFree();
}

void BoxBag::Load(const json::value& value)
{
    const bool isFirst = !userBoxData;
    Refresh(userBoxData, value);
    if (!isFirst)
        onValueChanged(userBoxData);
    CountDown("DrawHeroCard", userBoxData, &User_box::oneET, &BoxBag::isHeroFree_, "card/hero");
    CountDown("DrawEquipCard", userBoxData, &User_box::equipOneET, &BoxBag::isEquipFree_, "card/equip");
    CountDown("DrawPokedexCard", userBoxData, &User_box::pokedexET, &BoxBag::isDrawFree_, "card/draw");
}

void BoxBag::LoadTW(const json::value& value)
{
    const bool isFirst = !userBoxDataTW;
    Refresh(userBoxDataTW, value);
    if (!isFirst)
        onValueChangedTW(userBoxDataTW);
    CountDown("DrawHeroCardTW", userBoxDataTW, &User_box_pump::oneET, &BoxBag::isHeroFreeTW_, "card/hero");
}

/// Restarts the countdown with the seconds in the record. At the end, the draw is free.
template <class Record>
void BoxBag::CountDown(const std::string& timer, const Ptr<Record>& record, int32_t Record::* left, bool BoxBag::* isFree, const char* mark)
{
    const auto end = [port = Ref<BoxBag>(this), isFree, mark] {
        if (!port)
            return;
        (*port).*isFree = true;
        DataPort::redMessage->UpdateMessageByName(mark);
        DataPort::redMessage->UpdateMessageByName("card");
    };
    const Ref<GlobalTimer> timers = Singleton::Instance()->globalTimer();
    timers->CancelTimer(timer);
    (*record).*left = std::max(0, (*record).*left);
    this->*isFree = false;
    if ((*record).*left == 0)
        return end();
    timers->AddTimer(timer, static_cast<float>((*record).*left), [weak = record.Weak(), left](float seconds, const std::string&) {
        if (const auto counted = weak.lock())
            (*counted).*left = static_cast<int32_t>(seconds);
    });
    timers->GetTimer(timer)->TimeEndEvent.Add([end](TimerClass&) { end(); });
}

void BoxBag::LoadBoxShowTW(const json::value& value)
{
    if (value.is_null())
        return;
    userBoxShowTWList.Load(value);
    onValueChangedShowTW();
}

void BoxBag::LoadPointsTW(const json::value& value)
{
    if (value.is_null())
        return;
    Refresh(boxPointsTW, value);
    onValueChangedPointTW();
}

void BoxBag::LoadPointsShopTW(const json::value& value)
{
    if (value.is_null())
        return;
    Refresh(boxPointsShopTW, value);
    onValueChangedPointShopTW();
}

void BoxBag::ClickBuyPump(int32_t iid)
{
    const auto item = DBH().SelectFirstDB<Base_item>("base_item", fmt::format("id={}", iid));
    const auto goods = DataPort::exchange->GetBuyAwardID(fmt::format("i_{}", iid));
    if (!item || !goods)
        return;
    const auto offer = New<TipBuyVo>();
    offer->baseId = goods->id;
    offer->moneyType = goods->payType;
    offer->price = static_cast<float>(goods->price);
    offer->name = item->name;
    offer->info = item->info;
    offer->originData = New<CommonCellData>(item);
    above::notices->Offer(offer);
}
