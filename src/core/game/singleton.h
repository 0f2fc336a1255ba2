#pragma once

#include "core/game/function2ui.h"
#include "core/globalevent.h"
#include "core/globaltimer.h"
#include "platform/gameobject.h"

namespace DB {
class DBHandle;
}
struct FightStartPve;

/// The one object that lives for the whole run. It hands out the table database, the server's clock and the
/// global countdowns: `Singleton::Instance()->curServerTime()`.
class Singleton : public Component {
public:
    /// Made at the first call. Once the world has ended there is none any more.
    static Ref<Singleton> Instance();
    /// Whether there is one; makes none.
    static bool isValue();

    /// The table database. Before it is open, queries find nothing.
    DB::DBHandle& DBH() const;

    /// Now on the server, in seconds since 1970 UTC: the time last received and the real time since.
    int32_t curServerTime() const;
    void curServerTime(int32_t seconds);
    /// When the server's current day began.
    int32_t dayZero = 0;

    Ref<GlobalTimer> globalTimer();

    void AddEvent(GameEventType type, Action<const json::value&> action) { globalEvent_.AddEvent(type, std::move(action)); }
    void RemoveEvent(GameEventType type, const Action<const json::value&>& action) { globalEvent_.RemoveEvent(type, action); }
    void SendEvent(GameEventType type, const json::value& data) { globalEvent_.SendEvent(type, data); }

    /// Connects to the servers again, a moment after the player has agreed to it.
    void delayConnect();
    void ReConnect();

    /// Begins a battle once the objects of the last one are gone. Whoever wants it would go with them, so it is started
    /// on this object.
    Routine LoadBattleScene(Ptr<FightStartPve> start);

    Function2UI func;

private:
    void OnCreate() override;
    int32_t Now() const; // whole seconds since the program began

    GlobalEvent globalEvent_;
    int32_t _curServerTime = -1;
    int32_t _realtimeSinceStartup = 0;
};
