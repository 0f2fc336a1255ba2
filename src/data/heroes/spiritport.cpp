#include "data/heroes/spiritport.h"

#include "core/awards.h"
#include "data/base/dataport.h"
#include "data/heroes/port.h"

static const bool registered = DataPort::reiki.Register();

namespace {

/// Returns the ids of the heroes that a level unlocks.
std::vector<int32_t> HeroesOf(const Base_reiki& row)
{
    std::vector<int32_t> heroes;
    for (const Award& each : ReadAwards(row.unlock, "base_reiki.unlock"))
        heroes.push_back(each.id);
    return heroes;
}

}

Ptr<Base_reiki> Port_Reiki::GetReikiBuyLv(int32_t lv)
{
    return listBaseReiki.First([lv = std::max(lv, 1)](const Base_reiki& row) { return row.lv == lv; });
}

Ptr<Base_reiki> Port_Reiki::GetReikiBuyPID(int32_t pid)
{
    return listBaseReiki.First([&](const Base_reiki& row) { return std::ranges::count(HeroesOf(row), pid) > 0; });
}

std::vector<Ptr<HeroSpriteVO_Base>> Port_Reiki::ListBaseVO()
{
    std::vector<Ptr<HeroSpriteVO_Base>> entries;
    for (const auto& row : listBaseReiki.All()) {
        for (const int32_t pid : HeroesOf(*row))
            entries.push_back(New<HeroSpriteVO_Base>(
                HeroSpriteVO_Base { DataPort::pet->SelectFirstBase(pid), std::to_string(pid), row, DataPort::pet->GetUserPetPID(pid) }));
    }
    return entries;
}
