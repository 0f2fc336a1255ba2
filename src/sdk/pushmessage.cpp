#include "sdk/pushmessage.h"

#include "core/application.h"
#include "core/device/zephykutil.h"
#include "core/languagecoverdata.h"
#include "data/activities/port.h"
#include "data/activities/records.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/settings.h"
#include "game/func.h"
#include "game/singleton.h"
#include "platform/world.h"
#include "sdk/vessikarsdk.h"

DESCRIBE(PushMessage)

namespace {

constexpr int64_t day = 86'400, hour = 3'600;

enum Texts : int32_t { FullStamina = 88, DailyGift = 89, GiftAtFive = 90, GiftAtNine = 91, ComeBack = 92 };

/// Schedules a notification. `delay` is in seconds.
void Order(int32_t id, int32_t text, int64_t delay)
{
    ZephykUtil::SetNotification({ .id = id,
        .ptype = id,
        .delay = delay,
        .title = VessikarSDK::SDKConnect()->gameName(),
        .message = LanguageCoverData::GetCover(text) });
}

/// Schedules a notification for the time at which the player's stamina will be full.
void OrderFullStamina()
{
    const int32_t missing = DataPort::BaseInit ? DataPort::BaseInit->actionMax - DataPort::user->data->action : 0;
    if (missing > 0)
        Order(1, FullStamina, int64_t(DataPort::BaseInit->renewActionTime) * missing);
}

/// Schedules notifications at noon for seven days.
void OrderDailyGifts(int64_t now)
{
    const int64_t noon = now <= 12 * hour ? 12 * hour - now : day - now + 12 * hour;
    for (int32_t n = 0; n <= 6; ++n)
        Order(20 + n, DailyGift, noon + day * n);
}

/// Schedules notifications for the two gifts of stamina in the evening, if the player has claimed the first one of the day.
void OrderActivityGifts(int64_t now)
{
    const auto action = DataPort::activity ? DataPort::activity->userActivityAction : nullptr;
    if (!action || action->status.empty() || action->status.front() != "2") // "2": claimed
        return;
    if (now < 17 * hour)
        Order(3, GiftAtFive, 17 * hour - now);
    if (now < 21 * hour)
        Order(4, GiftAtNine, 21 * hour - now);
}

}

void PushMessage::OnCreate() { world.Get<Application>().paused.Add(*this, &PushMessage::OnPause); }

/// Schedules notifications when the player leaves the game, and cancels them when the player returns.
void PushMessage::OnPause(bool isPaused)
{
    if (VessikarSDK::isPaying)
        return;
    if (!isPaused)
        return ZephykUtil::CancelAllNotification();
    if (!DataPort::user || !DataPort::user->data)
        return;
    const int64_t now = Singleton::Instance()->curServerTime() - Func::GetServerUnixTimestamp(); // seconds since midnight
    OrderFullStamina();
    OrderDailyGifts(now);
    Guard(this, "notices of the stamina gift", [&] { OrderActivityGifts(now); });
    Order(5, ComeBack, 3 * day);
}
