#pragma once

#include "core/globalevent.h"
#include "core/globaltimer.h"
#include "game/function2ui.h"
#include "platform/gameobject.h"

namespace DB {
class DBHandle;
}
struct FightStartPve;

/// The object that exists for the whole run of the program. It gives access to the table database, the server's clock and the global
/// countdowns: `Singleton::Instance()->curServerTime()`.
class Singleton : public Component {
public:
    /// Returns the object, which is created at the first call. Null after the world has ended.
    static Ref<Singleton> Instance();
    /// Returns whether the object exists, without creating it.
    static bool isValue();

    /// Returns the table database. Before it is open, queries return nothing.
    DB::DBHandle& DBH() const;

    /// Returns the current time on the server, in seconds since 1970 UTC. It is computed from the time that was last received, and the real
    /// time that has passed since.
    int32_t curServerTime() const;
    void curServerTime(int32_t seconds);
    /// When the server's current day began.
    int32_t dayZero = 0;

    Ref<GlobalTimer> globalTimer();

    void AddEvent(GameEventType type, Action<const json::value&> action) { globalEvent_.AddEvent(type, std::move(action)); }
    void RemoveEvent(GameEventType type, const Action<const json::value&>& action) { globalEvent_.RemoveEvent(type, action); }
    void SendEvent(GameEventType type, const json::value& data) { globalEvent_.SendEvent(type, data); }

    /// Restores the connection to the servers. Called when the player has agreed in a dialog; there is a short delay.
    void delayConnect();
    void ReConnect();

    /// Begins a battle after a moment. The routine runs on this object, because the caller's object can be destroyed with its scene.
    Routine LoadBattleScene(Ptr<FightStartPve> start);

    Function2UI func;

private:
    void OnCreate() override;
    int32_t Now() const; // whole seconds since the program started

    GlobalEvent globalEvent_;
    int32_t _curServerTime = -1;
    int32_t _realtimeSinceStartup = 0;
};
