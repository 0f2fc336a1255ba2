#include "data/activities/port.h"
#include "data/base/dataport.h"
#include "data/dots/redmessage.h"
#include "data/dots/redmessagev2.h"
#include "data/player/port.h"
#include "game/singleton.h"
#include "net/playernews.h"
#include "net/request.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/mainscreen/mainbuttons.h"

/// Requests the list of running events when the player arrives, when one of them has a new prize, and when a new day has begun, as events
/// begin and end at midnight. If the reply still belongs to the old day, since the server's clock may be a little behind, it asks again.
class RunningEvents : public Component {
private:
    void OnFrame() override
    {
        constexpr int32_t day = 86'400, pause = 5;
        const int32_t now = Singleton::Instance()->curServerTime(), today = Singleton::Instance()->dayZero;
        const bool isDue = shown_ != today || now >= today + day || DataPort::redV2->HasServerData(RedMessage::RedNodeType::Plan);
        if (!isDue || std::abs(now - asked_) < pause)
            return;
        asked_ = now;
        Request("Plan.getData").Quietly().Send(*this, &RunningEvents::Show);
    }
    void Show(const json::object& reply)
    {
        const int32_t today = Singleton::Instance()->dayZero;
        const bool isNewDay = std::exchange(shown_, today) != today;
        if (const json::value* plans = reply.if_contains("list"))
            DataPort::activity->LoadBasePlan(*plans);
        for (const auto& button : object->FindAll<MainActivityBtn>(Look::Everywhere))
            button->UpdateUI();
        DataPort::redV2->UpdateDataByCache();
        if (isNewDay) {
            DataPort::user->onValueChanged(DataPort::user->data); // buttons of features check again whether they are unlocked
            DataPort::redMessage->BeginDay(); // some red dots appear once a day
            DataPort::redV2->CheckShops();
        }
        DataPort::redV2->UpdateAll();
        world.Get<PlayerNews>().changed();
    }

    int32_t shown_ = 0, asked_ = 0; // the day that is shown, and when the server was asked last
};
DESCRIBE(RunningEvents)

static const bool registered = MainController::OnArrival("RunningEvents", [] { MainController::instance()->object->Add<RunningEvents>(); });
