#include "features/activities/model/eggbreak.h"

#include "data/activities/eggport.h"
#include "data/activities/planport.h"
#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/base/dataport.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

#include <set>

namespace {

/// Returns the number in a text, or 0 if the text is empty.
int32_t Number(std::string_view text) { return text.empty() ? 0 : values::ParseInt(text); }

/// Returns the item's id in an entry such as "ei_4:2", which means two of item 4.
int32_t IdOf(std::string_view entry) { return Number(values::EntryOfAll(values::EntryOfAll(entry, 0, ':'), 1, '_')); }

}

EggBreak::EggBreak(const Base_plan_egg& egg, const User_plan_egg* user, int32_t now)
    : price(Number(values::EntryOfAll(egg.cost2, 1, ':')))
{
    const std::string_view kind = values::EntryOfAll(egg.cost1, 0, ':');
    const int32_t number = Number(values::EntryOfAll(egg.cost1, 1, ':'));
    if (kind == "time" || kind == "times") {
        way = kind == "time" ? Way::Time : Way::Times;
        isKnown = user;
        if (!user)
            return;
        left = way == Way::Times ? number - user->num : user->ET == 0 ? 0 : std::max(0, user->ET - now);
        isOpen = way == Way::Times ? left > 0 : left == 0;
        return;
    }
    way = Way::Item;
    item = IdOf(egg.cost1);
    need = number;
    const auto owned = DataPort::activityYY->gameEgg->GetUserEggItem(egg.pid, item);
    left = owned ? owned->num : 0;
    isOpen = left >= need;
}

int32_t EggItemNeed(const std::string& costs, int32_t item)
{
    for (const std::string& entry : values::Split(costs))
        if (IdOf(entry) == item)
            return Number(values::EntryOfAll(entry, 1, ':'));
    return 0;
}

std::string EggPrizes(const std::string& awards)
{
    std::set<std::string_view> seen;
    std::vector<std::string> prizes;
    const std::vector<std::string> entries = values::Split(awards);
    for (const std::string& entry : entries) {
        const std::string_view key = values::EntryOfAll(entry, 0, ':'), count = values::EntryOfAll(entry, 1, ':');
        if (seen.insert(key).second)
            prizes.push_back(count.empty() ? std::string(key) : fmt::format("{}:{}", key, count));
    }
    return values::Join(prizes);
}
