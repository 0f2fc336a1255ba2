#include "game/arrival.h"

#include "platform/guard.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <stdexcept>
#include <vector>

namespace {

/// All steps of an arrival in the town, in their order.
const std::vector<std::string_view>& StepsOf(ArrivalPart part)
{
    static const std::vector<std::string_view> services { "Settings", "ShowTeach", "WeakTip", "LevelUp", "NpcVoices", "RenewAction",
        "ReNewBuyAction", "CheckForMailNew", "UpDatePower", "WorldChat" };
    // the most important first
    static const std::vector<std::string_view> firstLogin { "MonthlySign", "CostumeExpiry", "CostumeOffer" };
    static const std::vector<std::string_view> always { "OpenNote", "LimitGift", "PaidOrders", "CostumeClock", "RideHatch", "RedDots",
        "RunningEvents", "FreeDraws", "FirstPurchase" };
    return part == ArrivalPart::Services ? services : part == ArrivalPart::FirstLogin ? firstLogin : always;
}

std::map<std::string_view, std::function<void()>>& Work()
{
    static std::map<std::string_view, std::function<void()>> work;
    return work;
}

}

bool OnArrival(std::string_view step, std::function<void()> work)
{
    const auto has = [step](ArrivalPart part) { return std::ranges::find(StepsOf(part), step) != StepsOf(part).end(); };
    if (!has(ArrivalPart::Services) && !has(ArrivalPart::FirstLogin) && !has(ArrivalPart::Always))
        throw std::logic_error(fmt::format("an arrival in town has no step '{}'", step));
    return Work().emplace(step, std::move(work)).second;
}

void RunArrival(ArrivalPart part)
{
    for (const std::string_view step : StepsOf(part))
        if (const auto work = Work().find(step); work != Work().end())
            Guard(nullptr, step, work->second);
}
