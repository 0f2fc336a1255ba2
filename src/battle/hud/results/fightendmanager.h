#pragma once

#include "core/managers.h"
#include "platform/data.h"

namespace M::Battle {

struct FightEnd;

/// Ends a battle: shows the result, and tells the server of it.
class FightEndManager : public BaseISingleton<FightEndManager> {
public:
    /// A battle ends once. Later calls do nothing.
    void FightEnd(bool win) { End(win, false); }
    /// Ends the battle because the player gives up. Unlike a defeat, that brings no hints.
    void FightEndOut();

private:
    void End(bool win, bool isOut);
    static Ptr<M::Battle::FightEnd> Record(bool win, bool isOut);
    static void ViewResult(M::Battle::FightEnd& end);
    static void Send(const Ptr<M::Battle::FightEnd>& end);
    static void OnAnswer(const M::Battle::FightEnd& end, const json::object& reply);

    bool hasEnded_ = false;
};

}
