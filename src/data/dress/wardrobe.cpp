#include "data/dress/wardrobe.h"

#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/dress/port.h"
#include "data/dress/records.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "game/singleton.h"
#include "platform/values/numbers.h"

int32_t HeroUpDressUpCellVo::Did() const { return ud ? ud->did : bd ? bd->id : udp ? udp->did : 0; }

int32_t wardrobe::FamilyOf(int32_t did)
{
    const auto& rows = DataPort::dress->ListBaseDress;
    const auto row = rows.Find(did);
    const auto own = !row ? nullptr : rows.First([&](const Base_dress& each) {
        return each.suitId == row->suitId && each.part == row->part && each.sex == DataPort::user->Sex() && each.IsForGood();
    });
    return own ? values::ParseInt(own->head) : did;
}

wardrobe::Entries wardrobe::Costumes()
{
    const int32_t sex = DataPort::user->Sex();
    auto gained = Where(
        DataPort::dress->GetUserDresses(), [sex](const User_dress& dress) { return dress.isgain && dress.BaseDress()->sex == sex; });
    std::ranges::stable_sort(gained, {}, [](const Ptr<User_dress>& dress) { return dress->did; });
    Entries entries;
    for (const auto& dress : gained)
        entries.push_back(New<HeroUpDressUpCellVo>(HeroUpDressUpCellVo { .ud = dress }));
    for (const auto& row : DataPort::dress->ListBaseDress.All()) {
        const auto own = DataPort::dress->GetUserDressId(row->id);
        if (row->isopen == 1 && row->sex == sex && !(own && own->isgain))
            entries.push_back(New<HeroUpDressUpCellVo>(HeroUpDressUpCellVo { .bd = row }));
    }
    return entries;
}

wardrobe::Entries wardrobe::Pieces()
{
    Entries entries;
    for (const auto& pieces : DataPort::dress->queuePieces)
        if (pieces->num > 0 && pieces->GetDressChip())
            entries.push_back(New<HeroUpDressUpCellVo>(HeroUpDressUpCellVo { .udp = pieces, .Fashion_Piece = piecefashionType::piece }));
    return entries;
}

std::vector<Ptr<Base_dress>> wardrobe::Exchangeable()
{
    return Where(DataPort::dress->ListBaseDress.All(),
        [sex = DataPort::user->Sex()](const Base_dress& row) { return row.isopen == 1 && row.sex == sex && row.gain_exchange != -1; });
}

std::vector<Ptr<User_dress>> wardrobe::Worn()
{
    return Where(DataPort::dress->GetUserDresses(),
        [sex = DataPort::user->Sex()](const User_dress& dress) { return dress.isequip && dress.BaseDress()->sex == sex; });
}

bool wardrobe::HasEnded(const User_dress& dress)
{
    return dress.validtime != -1 && dress.validtime <= Singleton::Instance()->curServerTime();
}

std::vector<Ptr<User_dress>> wardrobe::Ended()
{
    return Where(DataPort::dress->GetUserDresses(), [](const User_dress& dress) { return !dress.isequip && HasEnded(dress); });
}

int32_t wardrobe::PriceOf(const Base_dress& row)
{
    const size_t colon = row.gain_buy.find(':');
    return colon == std::string::npos ? -1 : values::ParseInt(std::string_view(row.gain_buy).substr(colon + 1));
}

// In the table, -1 means that a way doesn't exist.
wardrobe::Unlock wardrobe::HowToUnlock(const Base_dress& row)
{
    const auto& port = *DataPort::dress;
    if (row.gain_merge == -1 && row.gain_exchange == -1 && PriceOf(row) == -1)
        return Unlock::NoWay;
    if (port.IsOwnedForGood(row))
        return Unlock::Owned;
    if (port.IsReadyToMerge(row) || row.gain_exchange == -1)
        return Unlock::Merge;
    return DataPort::user->data->chip >= row.gain_exchange ? Unlock::Exchange : Unlock::TooFewChips;
}
