#include "ui/common/awards/power.h"

#include "core/above/plots.h"
#include "core/log.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "game/singleton.h"
#include "net/socketcontroller.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewmanager.h"

DESCRIBE(UpDatePower, Settle, Report)

namespace {

// The state of the power display. It is kept when the main screen closes, and the next main screen continues with it.
struct Shown {
    Ref<UpDatePower> instance;
    int32_t powerOld = 0;
    bool isUpdataFight = false; // whether the server doesn't know the present power yet
} shown;
const bool registered = OnFreshStart([] { shown = {}; })
    && MainController::OnArrival("UpDatePower", [] { UpDatePower::AddCompAction(*MainController::instance()->object); });

constexpr int32_t betweenReports = 120; // seconds

User& Player() { return *DataPort::user->data; }

}

void UpDatePower::AddCompAction(GameObject& parent)
{
    if (!shown.instance)
        shown.instance = parent.Add<UpDatePower>();
}

int32_t UpDatePower::powerOld() { return shown.powerOld; }

void UpDatePower::powerOld(int32_t power)
{
    shown.powerOld = power;
    Player().fight = power;
}

void UpDatePower::OnStart()
{
    shown.powerOld = User_pet::UserFightPower();
    shown.isUpdataFight |= Player().fight != shown.powerOld; // the previous main screen may have closed before it reported the power
    DataPort::pet->onUpdateUserFightPower.Add(*this, &UpDatePower::updatePower);
    updatePower();
    Report();
    Repeat(10, 10, "Report");
}

void UpDatePower::OnDestroy()
{
    if (DataPort::pet)
        DataPort::pet->onUpdateUserFightPower.Remove(*this, &UpDatePower::updatePower);
}

void UpDatePower::updatePower()
{
    if (!DataPort::user || !DataPort::user->data || !object->ActiveInScene() || User_pet::UserFightPower() == Player().fight)
        return;
    CancelLater("Settle"); // several changes in a short time cause only one notice
    Later(0.2, "Settle");
}

/// Called a moment after the last change of the fight power.
void UpDatePower::Settle()
{
    const int32_t power = User_pet::UserFightPower();
    shown.isUpdataFight = true;
    if (shown.powerOld != power)
        shown.powerOld = Player().fight; // the growth is measured from the power that the server has
    ShowGrowth();
    Player().fight = power;
}

/// Shows the player that his fight power has grown, but not during a talk or a film.
void UpDatePower::ShowGrowth()
{
    const int32_t power = User_pet::UserFightPower();
    if (shown.powerOld == 0 || shown.powerOld > power)
        powerOld(power);
    spdlog::debug("power {} -> {}, the server knows {}", shown.powerOld, power, Player().fight);
    const bool isBusy = UIViewManager::HasPanelActiv("NpcTalkV2") || UIViewManager::FindPanel("TipOpenFunc") || above::plots->IsPlaying();
    if (shown.powerOld < power && !isBusy)
        TipPort::ViewPowerUp();
}

/// Sends the fight power to the server if a report is due, but not more often than `betweenReports` allows.
void UpDatePower::Report()
{
    const int32_t now = Singleton::Instance()->curServerTime();
    if (!shown.isUpdataFight || now - toJavaTime < betweenReports)
        return;
    toJavaTime = now;
    shown.isUpdataFight = false;
    const int32_t power = User_pet::UserFightPower();
    const json::object powers { { "fight", power }, { "lf", std::to_string(User_pet::UserLadderPower()) } };
    SocketController::api("Fight.UpdateFight", powers, {}, {}, Curtain::Hide);
    spdlog::debug("<color=#ffff00>同步战力{}</color>", power); // "power reported"
}
