#include "core/singleton.h"

#include "core/scenes.h"
#include "core/theworld.h"
#include "data/tables/dbhandle.h"

DESCRIBE(Singleton)

namespace {

Ref<Singleton> instance;
const bool known = OnFreshStart([] { instance = nullptr; });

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

int32_t Singleton::RealSeconds() const { return static_cast<int32_t>(world.clock.RealNow()); }

int32_t Singleton::curServerTime() const { return _curServerTime + RealSeconds() - _realtimeSinceStartup; }

void Singleton::curServerTime(int32_t seconds)
{
    _curServerTime = seconds;
    _realtimeSinceStartup = RealSeconds();
}

Ref<GlobalTimer> Singleton::globalTimer()
{
    const Ref<GlobalTimer> timer = object->Find<GlobalTimer>();
    return timer ? timer : object->Add<GlobalTimer>();
}
