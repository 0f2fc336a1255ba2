#include "features/equipment/model/commonapi.h"

#include "core/awards.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/player/port.h"
#include "data/things/getwayport.h"

Ptr<Base_equip> CommonAPI::GetRecommonBaseEquip(
    const std::vector<Ptr<User_equip>>& userEquips, int32_t career, int32_t type, int32_t wearer)
{
    const int32_t lv = DataPort::user->Lv();
    const auto band
        = DataPort::equip->ListBaseEquipLv.First([lv](const Base_equip_lv& row) { return row.levelDown <= lv && lv <= row.levelMax; });
    if (!band)
        return nullptr;
    const auto owned = Where(
        userEquips, [&](const User_equip& piece) { return piece.BaseEquip()->career == career && piece.BaseEquip()->type == type; });
    const bool hasGoodOne = AnyOf(owned, [&](const User_equip& piece) {
        return piece.BaseEquip()->quality >= band->quality && (piece.position == wearer || piece.position == 0);
    });
    if (hasGoodOne)
        return nullptr;
    const int32_t quality = owned.empty() ? 1 : band->quality; // the first piece of a type is a simple one
    const auto row = DataPort::equip->ListBaseEquip.First(
        [&](const Base_equip& each) { return each.type == type && each.career == career && each.quality == quality; });
    const auto materials = row ? ReadAwards(row->compose, "base_equip.compose") : std::vector<Award>();
    return !materials.empty() && DataPort::getWay->GetDataOpenCopy(materials.front().Head()) ? row : nullptr;
}

void CommonAPI::clesrCB()
{
    saveCallBack = nullptr;
    saveCallBackObj = {};
}
