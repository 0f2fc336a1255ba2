/*
 * Picks out awards worth a celebration and opens the screen for the first one found.
 */
#include "ui/common/awards/geteffect.h"

#include "data/equipment/rows.h"
#include "data/mounts/rows.h"
#include "data/things/commoncelldata.h"
#include "platform/values/lists.h"
#include "ui/framework/main/maincontroller.h"

Ptr<GetAwardEffVo> GetAwardEffVo::Of(const std::string& award)
{
    const CommonCellData cell(award);
    const auto equip = cell.originData.Record<Base_equip>();
    const auto ride = cell.originData.Record<Base_ride>();
    if (cell.quality < 3 || (!equip && !ride))
        return nullptr;
    // The check above guarantees that `equip` is set whenever `ride` is null.
    return New<GetAwardEffVo>(/*type=*/ride ? 2 : equip->IsWeapon() ? 1 : 0, ride, equip);
}

void ShowGetEffect(const std::string& awards)
{
    for (const std::string& award : values::Split(awards))
        if (const auto effect = GetAwardEffVo::Of(award)) {
            // Later awards in the list are not looked at. If the screen is already open,
            // GetAwardEff::Join queues this one instead.
            MainController::OpenUI("GetAwardEff", { .data = effect });
            return;
        }
}
