#include "features/mounts/screens/ridehatch.h"

#include "core/above/weaktip.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "data/mounts/rows.h"
#include "data/texts/language.h"
#include "game/singleton.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/missions/missionjumps.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewmanager.h"
#include "ui/framework/views/whenclosed.h"
#include "ui/mainscreen/mainbuttons.h"

DESCRIBE(RideHatchReNew, UpdateTime, ShowEgg)
DESCRIBE(TipRideEgg, eggFX, eggTween, onClickClose, tweenTo, remove)

static int32_t lastRequest = 0; // server time; static, because this component is removed during fights
static const bool registered = DataPort::OfAccount([] { lastRequest = 0; }) && MainController::OnArrival("RideHatch", [] {
    MainController::instance()->object->Add<RideHatchReNew>();
    DataPort::ride->OnGetNewRide.Add(*MainController::instance()->object->Find<RideHatchReNew>(), &RideHatchReNew::OnGetNewRide);
});

void RideHatchReNew::OnGetNewRide(Ptr<User_ride> ride)
{
    if (!ride->IsHatching())
        return;
    // By then, all eggs of the reply have been read, which share one window, and the window that celebrates a new mount is open.
    CancelLater("ShowEgg");
    Later(0.3, "ShowEgg");
}

/// Presents a new egg. If another new award is being presented, the egg follows as soon as that closes; the town would flash up otherwise.
void RideHatchReNew::ShowEgg()
{
    if (!UIViewManager::FindPanel(UIViewName::GETAWARDEFF))
        return TipRideEgg::Show();
    WhenClosed(UIViewName::GETAWARDEFF, [self = Ref<RideHatchReNew>(*this)] {
        if (self)
            TipRideEgg::Show();
    });
}

void RideHatchReNew::UpdateTime()
{
    const int32_t now = Singleton::Instance()->curServerTime();
    std::vector<int32_t> ready;
    for (const auto& ride : DataPort::ride->queue)
        if (ride->IsHatching() && ride->hatchTime <= now)
            ready.push_back(ride->rid);
    if (ready.empty() || now - lastRequest < 60) // if the server refuses, the request is repeated after a minute
        return;
    lastRequest = now;
    Request("Ride.hatchEnd", { { "rid", values::Join(ready) } }).Quietly().Send(*this, [ready](RideHatchReNew&) {
        MissionJumps::RideEggMissionComp();
        for (const int32_t rid : ready)
            TipPort::ViewSys(M::Language::DebugGet("mounts/hatched", { DataPort::ride->SelectFirstBase(rid)->name }));
    });
}

void TipRideEgg::Show()
{
    const auto canvas = UIController::CanvasFront();
    if (instance_ || !canvas)
        return;
    WeakTip::setVisible(false);
    templates.Make("TipRideEgg", canvas->world, canvas);
}

void TipRideEgg::OnCreate()
{
    Box::OnCreate();
    instance_ = *this;
}

void TipRideEgg::OnDestroy()
{
    instance_ = nullptr;
    WeakTip::setVisible(true);
}

/// Hides the effects around the egg, which then flies to the menu.
void TipRideEgg::onClickClose()
{
    if (std::exchange(isFlying_, true))
        return;
    eggFX->Shown(false);
    eggTween->Shown(true);
    eggTween->scale = glm::vec2(2);
    Later(0.5, "tweenTo");
}

/// Lets the egg fly to the button of the menu, and removes the window afterwards.
void TipRideEgg::tweenTo()
{
    constexpr double seconds = 1.5;
    const glm::vec2 way = MainPoints::getPoint("mainBtn") - MainPoints::changPoint(*eggTween);
    world.tweens.To(*eggTween, &Widget::scale, glm::vec2(0.9f), seconds).Real();
    world.tweens.To(*eggTween, &Widget::shift, way, seconds).With(Ease::CubicOut).Real();
    Later(seconds + 0.2, "remove");
}
