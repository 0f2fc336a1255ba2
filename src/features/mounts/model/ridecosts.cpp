#include "features/mounts/model/ridecosts.h"

#include "data/base/dataport.h"
#include "data/gems-items/port.h"
#include "data/player/port.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

namespace {

/// Returns the amount of one currency in a price.
int64_t Sum(std::string_view costs, std::string_view currency)
{
    int64_t sum = 0;
    for (const std::string& entry : values::Split(costs, ','))
        if (values::Entry(entry, 0, ':') == currency && !values::Entry(entry, 1, ':').empty())
            sum += values::ParseLong(values::Entry(entry, 1, ':'));
    return sum;
}

}

int32_t RideCosts::Lacking(std::string_view costs)
{
    constexpr int32_t noThing = 348, noSpar = 345, noGold = 62;
    for (const std::string& entry : values::Split(costs, ',')) {
        const std::string_view thing = values::Entry(entry, 0, ':'), number = values::Entry(entry, 1, ':');
        if (!number.empty() && thing != "spar" && thing != "gold" && DataPort::item->GetUserHasNum(thing) < values::ParseLong(number))
            return noThing;
    }
    return !HasSpar(costs) ? noSpar : DataPort::user->Has("gold") < Sum(costs, "gold") ? noGold : 0;
}

bool RideCosts::HasSpar(std::string_view costs) { return DataPort::user->Has("spar") >= Sum(costs, "spar"); }
