#include "data/base/dataport.h"
#include "data/dots/rednode.h"
#include "data/dress/port.h"
#include "data/dress/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/unlocks/btnfunccelltype.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

// The condition under which the red dot of costumes is shown.

using namespace RedMessage;

namespace {

/// Returns whether the player can pay a price such as "spar:300" or "gold:5000". "-1" means that the costume isn't for sale.
bool CanPay(const std::string& price)
{
    const std::string_view currency = values::Entry(price, 0, ':');
    return (currency == "spar" || currency == "gold") && DataPort::user->Has(currency) >= values::ParseInt(values::Entry(price, 1, ':'));
}

/// Returns whether the main role can get a new costume now: the player can pay for it, or has enough pieces of it.
bool CanGainCostume(const Node_Red&)
{
    const DressPort& dresses = *DataPort::dress;
    const auto role = DataPort::pet->GetRoleMain();
    return role && std::ranges::any_of(dresses.ListBaseDress.All(), [&](const auto& row) {
        return row->isopen == 1 && row->sex == role->BasePet()->sex && !dresses.IsContainDressId(row->id)
            && !dresses.IsUserHaveSameDresses(*row)
            && ((CanPay(row->gain_buy) && DressPort::IsDressCanBuy(*row)) || dresses.IsReadyToMerge(*row));
    });
}

const bool nodes = CheckNode("Node_DressCanUnlock", { z主角时装, CanGainCostume });

}
