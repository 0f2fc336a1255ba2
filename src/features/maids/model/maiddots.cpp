#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dots/redmessage.h"
#include "data/maids/port.h"
#include "data/maids/records.h"
#include "data/maids/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/shop/vipport.h"
#include "game/singleton.h"

// The conditions under which maids have a red dot.

using namespace RedMessage;

namespace {

bool CanGiveGifts() { return DataPort::maid->IsHasLeastOneMaid() && DataPort::maid->IsHasLeasetOneCanLvUpMaid(); }

/// Returns whether the player can give one of the better gifts today. Their daily number depends on the VIP level.
bool HasGiftLeft(int32_t Base_maidOther::* openLv, int32_t Base_vip::* allowed, int32_t User::* used)
{
    const User& user = *DataPort::user->data;
    const auto& rules = Rows<Base_maidOther>().All();
    const auto level = DataPort::vip->SelectFirstBase(user.vip);
    return CanGiveGifts() && !rules.empty() && user.vip >= *rules[0].*openLv && level && *level.*allowed - user.*used >= 1;
}

/// Returns whether the player can claim an award of an outing, which brings one every two hours. 0 if the player has no maid, and nothing
/// while no maid is out.
std::optional<int32_t> HasOutingAward()
{
    constexpr int32_t stage = 7200; // seconds between two awards
    const Port_Maid& maids = *DataPort::maid;
    if (!maids.IsHasLeastOneMaid())
        return 0;
    const auto away = maids.GetCurrMaid();
    if (!away)
        return {};
    const int32_t left = away->ET - Singleton::Instance()->curServerTime();
    return left < 1 ? !maids.GetDataAllTravel().empty() : maids.getNumTravelOver((maids.travelMaxNum * stage - left) / stage) > 0;
}

const bool keys = CheckKey("maid/forGift", { .off = -1 }, CanGiveGifts)
    && CheckKey(
        "maid/freeHighGift", { .off = -1 }, [] { return HasGiftLeft(&Base_maidOther::openHigh, &Base_vip::highLv, &User::highNum); })
    && CheckKey("maid/freeSuperGift", { .off = -1 }, [] { return HasGiftLeft(&Base_maidOther::openCon, &Base_vip::conNum, &User::conNum); })
    && CheckKey("maid/new", { .off = -1 },
        [] { return std::ranges::any_of(DataPort::maid->GetDataAll(), [](const auto& maid) { return maid->lv < 1; }); })
    && CheckKey("maid/out/getAward", { .off = -1 }, HasOutingAward)
    && CheckKey("maid/out/record", {}, [] { return DataPort::redMessage->Mark("maid/out/record") == 1; })
    && CheckKey("maid/out/onekey", {},
        [] { return !DataPort::maid->IsHasLeastOneMaid() || DataPort::user->data->maidNum < DataPort::maid->travelMaxNum; })
    && CheckKey("maid/out", { .off = -1 }, [] { return IsRedBelow("maid/out/") && DataPort::maid->IsHasLeastOneMaid(); })
    && CheckKey("role/maid", { .stored = { "role/maid", "menu/maid" } }, [] { return IsRedBelow("maid/"); });

}
