#include "core/gameconfig.h"
#include "data/base/dataport.h"
#include "data/dots/redlooks.h"
#include "data/dots/redmessage.h"
#include "data/dots/redmessagev2.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/cardport.h"
#include "data/shop/drawport.h"
#include "data/shop/records.h"
#include "data/shop/vipport.h"
#include "data/unlocks/btnfunccelltype.h"
#include "game/singleton.h"

// The conditions under which the red dots of shops, draws, recharges and VIP levels are shown.

using namespace RedMessage;

namespace {

constexpr int32_t equipDrawToken = 1218, heroDrawToken = 1219;

bool HasItem(int32_t iid) { return DataPort::item->CountInBag(iid) > 0; }

/// Returns whether the player has bought a card (such as the monthly card) and can claim its daily award.
bool IsCardWaiting()
{
    const auto& card = DataPort::chargeCard->userChargeCard;
    return card && ((card->isBuy && !card->isGet) || (card->isBuyExtreme && !card->isGetExtreme));
}

/// Returns whether to show the red dot that advertises these cards. It appears once a day for players without one.
bool IsCardOffered()
{
    const auto& card = DataPort::chargeCard->userChargeCard;
    return GameConfig::canCharge() && card && card->daysNum <= 0 && !card->isBuyExtreme && IsDueToday("chargeLook");
}

/// Returns whether the player has reached the node's VIP level, but hasn't claimed its prize.
bool IsVipAwardWaiting(const Node_Red& node)
{
    const auto& power = DataPort::vip->userVipPower;
    const int32_t lv = node.Id(), reached = DataPort::user->data->vip;
    return power && lv <= reached && reached <= std::ssize(power->isGet) && power->isGet[lv - 1] == "0";
}

/// Returns whether the player hasn't claimed today's VIP prize. Every player has one, and it is lost at midnight. The red dots lead there
/// through the screen for purchases, so there are none on servers without purchases.
bool IsDailyVipPrizeWaiting(const Node_Red&)
{
    const auto& power = DataPort::vip->userVipPower;
    return GameConfig::canCharge() && power && !power->dailyGet;
}

template <TypeShopRefresh Shop>
bool HasNewGoods(const Node_Red&)
{
    return DataPort::redV2->GetShopRefreshData(Shop) > 0;
}

const bool nodes = CheckNode("Node_CardHeroCanGet", { c抽将星, [](auto&) { return HasItem(heroDrawToken); } })
    && CheckNode("Node_CardEquipCanGet", { c抽装备, [](auto&) { return HasItem(equipDrawToken); } })
    && CheckNode("Node_FirstRechargeGetPrize",
        { s首充, [](auto&) { return DataPort::user->data->totalCharge > 0 && !DataPort::user->data->getFirst; } })
    && CheckNode("Node_MonthCanGetPrize", { c充值, [](auto&) { return IsCardWaiting(); } })
    && CheckNode("Node_ChargeIsCost", { c充值, [](auto&) { return IsCardOffered(); } })
    && CheckNode("Node_VipGetAward", { c充值, IsVipAwardWaiting }) && CheckNode("Node_VipDaily", { c充值, IsDailyVipPrizeWaiting })
    && CheckNode("Node_ShopCommonRefresh", { s商店, HasNewGoods<TypeShopRefresh::ShopCommon> })
    && CheckNode("Node_ShopLadderRefresh", { j竞技商店, HasNewGoods<TypeShopRefresh::ShopLadder> })
    && CheckNode("Node_ShopGuildRefresh",
        { g公会商店, [](const Node_Red& node) { return DataPort::user->data->gid > 0 && HasNewGoods<TypeShopRefresh::ShopGuild>(node); } });

/// Returns 1 if a shop has got new goods since the player last saw it, even if that was while the game was closed.
int32_t GoodsSince(std::string_view key)
{
    // The times of day at which the shops get new goods.
    static const std::vector<int32_t> times { 9 * 3600, 12 * 3600, 15 * 3600, 18 * 3600, 21 * 3600 };
    Port_RedMessage& dots = *DataPort::redMessage;
    const int32_t now = Singleton::Instance()->curServerTime(), since = dots.ReadRedRecord(key, "checked");
    dots.SaveRedRecord(key, now, "checked");
    // A mark of 0 means that no new goods are known. `since` is -1 if this device has never checked before.
    if (dots.HasMark(key) && dots.Mark(key) == 0 && since != -1 && HasCome(times, since, now)) {
        dots.SaveRedRecord(key, 1);
        dots.SetMark(key, 1);
    }
    return dots.Mark(key);
}

/// Returns whether to show the red dot of the gift for the first recharge: if it can be claimed, and otherwise once a day as an
/// advertisement.
bool IsFirstChargeNews()
{
    const User& user = *DataPort::user->data;
    return !user.getFirst && (user.totalCharge >= 1 || DataPort::redMessage->ReadToday("activity/firstCharge") == 1);
}

const bool keys = CheckKey("shop/ladder", { j竞技商店 }, [] { return GoodsSince("shop/ladder"); })
    && CheckKey("shop/silver", { s商店 }, [] { return GoodsSince("shop/silver"); })
    && CheckKey("shop", { .isKept = false }, [] { return IsRedBelow("shop/"); })
    && CheckKey("card/hero", {}, [] { return DataPort::box->IsHeroFreeTW(); })
    && CheckKey("card/equip", { c抽装备 }, [] { return DataPort::box->IsEquipFree(); })
    && CheckKey("card/draw", { c抽将星 }, [] { return DataPort::box->IsDrawFree(); })
    && CheckKey("card", { .isKept = false }, [] { return IsRedBelow("card/"); })
    && CheckKey("vip", {}, [] { return DataPort::vip->CanReceiveAwards(); })
    && CheckKey("activity/firstCharge", { s首充 }, IsFirstChargeNews);

}
