#include "game/singleton.h"

#include "assets/loading/loadmanager.h"
#include "core/above/battles.h"
#include "core/above/session.h"
#include "core/scenes.h"
#include "core/theworld.h"
#include "data/base/dbhandle.h"
#include "net/socketcontroller.h"
#include "net/socketserver.h"

DESCRIBE(Singleton)

namespace {

Ref<Singleton> instance;

/// What the connection tells the game.
class PresentSession : public above::Session {
public:
    void Time(int32_t seconds) override { Singleton::Instance()->curServerTime(seconds); }
    void DayStart(int32_t seconds) override { Singleton::Instance()->dayZero = seconds; }
    void Reconnect() override { Singleton::Instance()->delayConnect(); }
};

const bool registered = above::session.Provide<PresentSession>();

}

Ref<Singleton> Singleton::Instance()
{
    if (!instance)
        TheWorld().Create("God")->Add<Singleton>();
    return instance;
}

bool Singleton::isValue() { return bool(instance); }

void Singleton::OnCreate()
{
    if (instance)
        return object->Destroy();
    instance = *this;
    KeepOnLoad(*object);
}

DB::DBHandle& Singleton::DBH() const { return ::DBH(); }

int32_t Singleton::Now() const { return static_cast<int32_t>(world.clock.RealNow()); }

int32_t Singleton::curServerTime() const { return _curServerTime + Now() - _realtimeSinceStartup; }

void Singleton::curServerTime(int32_t seconds)
{
    _curServerTime = seconds;
    _realtimeSinceStartup = Now();
}

Ref<GlobalTimer> Singleton::globalTimer()
{
    const Ref<GlobalTimer> timer = object->Find<GlobalTimer>();
    return timer ? timer : object->Add<GlobalTimer>();
}

void Singleton::delayConnect()
{
    SocketController::showLoading(); // blocks touches, so that nothing is requested twice while the connection is restored
    const auto wait = [](Ref<Singleton> self) -> Routine {
        co_await RealSeconds(0.2); // real time, because a battle may be paused
        SocketController::hideLoading(); // ReConnect shows it again
        self->ReConnect();
    };
    object->Start(wait(*this));
}

void Singleton::ReConnect()
{
    spdlog::info("Singleton.ReConnect");
    SocketServer::ReConnectE();
}

Routine Singleton::LoadBattleScene(Ptr<FightStartPve> start)
{
    LoadManager::SetLoadUISetActive(/*isActive=*/true, /*progress=*/0);
    co_await RealSeconds(0.1); // the loading screen is drawn before the work begins
    above::battles->Start(std::move(start));
}
