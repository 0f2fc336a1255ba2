/*
 * Holds the player's record of VIP prizes and derives his level from the recharged total. Load
 * brings in the record and signals changes; CanReceiveAwards then compares the level from VipLv
 * with the claims in that record.
 */
#include "data/shop/vipport.h"

#include "core/awards.h"
#include "data/base/loads.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/records.h"

static const bool registered = DataPort::vip.Register() && Loads("user_vip", DataPort::vip, &VipPort::Load);

void VipPort::Load(const json::value& value)
{
    // Must be read before Refresh sets the pointer, so that the first load raises no signal.
    const bool isFirst = !userVipPower;
    Refresh(userVipPower, value);
    if (!isFirst)
        onValueChange(userVipPower);
}

int32_t VipPort::VipLv() const
{
    constexpr int32_t top = 15; // `levels` in features/shop/server/recharge.cpp has to be the same
    const int64_t charged = DataPort::user->GetUser()->spartotal;
    // Finds the cheapest level not yet reached; the player has the one below it. A total equal to
    // `needspar` counts as reached.
    const auto next = byPrice_.First([&](const Base_vip& row) { return row.needspar > charged; });
    return next ? next->lv - 1 : top;
}

Ptr<Base_vip> VipPort::SelectFirstBase(int32_t lv)
{
    return ListBase.First([&](const Base_vip& row) { return row.lv == lv; });
}

Ptr<Base_vip> VipPort::GetCurrLvBase() { return SelectFirstBase(DataPort::user->GetUser()->vip); }

Ptr<Base_vip> VipPort::SelectFirstBaseSoulSP(int32_t soulSP)
{
    return ListBase.First([&](const Base_vip& row) { return row.soulSP > soulSP; });
}

bool VipPort::CanReceiveAwards() const
{
    if (!userVipPower)
        return false;
    const int32_t lv = VipLv();
    const auto& taken = userVipPower->isGet; // the first entry is for level 1
    // Level 3 looks at entries 0 to 2, where "0" means unclaimed. The size check keeps the range
    // inside the list.
    return lv > 0 && lv <= std::ssize(taken) && std::count(taken.begin(), taken.begin() + lv, "0") > 0;
}

int32_t VipPort::AwardInVipLv(std::string_view thing) const
{
    for (const auto& level : DBH().SelectDB<Base_vip_power>("base_vip_power", "", "lv")) {
        const auto awards = ReadAwards(level->award, "the prize of a VIP level");
        if (std::ranges::any_of(awards, [&](const Award& award) { return award.Head() == thing; }))
            return level->lv;
    }
    return 0;
}
