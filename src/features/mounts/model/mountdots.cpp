#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dots/redlooks.h"
#include "data/dots/redmessage.h"
#include "data/gems-items/port.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/unlocks/btnfunccelltype.h"
#include "game/singleton.h"

// The conditions under which the red dots of mounts are shown.

using namespace RedMessage;

namespace {

/// What a mount needs to grow: another level, or a star after every ten levels.
enum class Step : uint8_t { Level, Star };

/// Returns whether the player can now pay for the mount's next level or star. After every ten levels, a star must come first.
bool CanGrow(const User_ride& ride, Step step)
{
    const auto row = ride.BaseRide();
    if (row && ride.lv >= row->lvMax) // at the highest level, a mount can only grow into its next form
        return step == Step::Star && row->nextId != 0 && !DataPort::ride->IsContainRideId(row->nextId)
            && DataPort::item->GetUserIsHasNum(row->upcost, /*isTip=*/false);
    if (ride.lv == 0 || (ride.lv % 10 == 0) != (step == Step::Star) || (step == Step::Level && ride.lv >= DataPort::user->Lv()))
        return false;
    const auto next = Rows<Base_ride_exp>().First([&](const Base_ride_exp& row) { return row.grow == ride.grow + 1; });
    return next && DataPort::user->Lv() >= next->rolelv && DataPort::item->GetUserIsHasNum(next->cost, /*isTip=*/false);
}

/// Returns whether the node's mount can grow. Only the one that the main role rides gets a red dot.
template <Step Next>
bool CanGrowRidden(const Node_Red& node)
{
    const auto ride = DataPort::ride->GetEquipedUserRide(FormationType::NORMAL);
    return ride && ride->rid == node.Id() && CanGrow(*ride, Next);
}

const bool nodes = CheckNode("Node_RideGetNew", { z坐骑, [](auto&) { return RedMessageDataManager::GetFromLocal("rideGet") == "1"; } })
    && CheckNode("Node_RideCanUpgrade", { 0, CanGrowRidden<Step::Level> })
    && CheckNode("Node_RideCanUpgStar", { 0, CanGrowRidden<Step::Star> });

/// Returns whether the player can pay for the next level of the main role's mount.
bool CanRaise()
{
    const auto role = DataPort::user->Role();
    const auto ride = role ? role->UserRide() : nullptr;
    const auto row = ride ? ride->BaseRide() : nullptr;
    const User& user = *DataPort::user->data;
    return row && ride->lv < row->lvMax && user.gold >= RidePort::GetRideNextCostCoin(*row, ride->lv + 1)
        && user.food >= RidePort::GetRideNextCostFood(*row, ride->lv + 1);
}

/// Returns whether an egg is ready to hatch.
bool HasHatched()
{
    const int32_t now = Singleton::Instance()->curServerTime();
    return std::ranges::any_of(
        DataPort::ride->queue, [&](const auto& ride) { return ride->lv == 0 && ride->hatchTime >= 1 && now >= ride->hatchTime; });
}

const bool keys
    = CheckKey("menu/ride", { .function = z坐骑, .stored = { "menu/ride", "role/ride" } }, [] { return IsRedBelow("menu/ride/"); })
    && CheckKey("menu/ride/hatch", { z坐骑 }, HasHatched) && CheckKey("menu/ride/rise", { z坐骑 }, CanRaise);

}
