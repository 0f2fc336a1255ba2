#pragma once

#include "core/managers.h"
#include "platform/data.h"

namespace M::Battle {

struct FightEnd;

/// Shows the result of a battle and sends it to the server.
class FightEndManager : public BaseISingleton<FightEndManager> {
public:
    /// Ends the battle. Further calls do nothing.
    void FightEnd(bool win) { End(win, /*isOut=*/false); }
    /// Ends the battle because the player gives up. Unlike after a defeat, no hints are shown.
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
