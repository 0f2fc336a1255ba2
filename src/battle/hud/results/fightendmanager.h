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
    /// The player gives up. That is no defeat that earns hints.
    void FightEndOut();
    /// The player leaves before the server has answered. It must hear of this fight before whatever the player does next, or it would take
    /// the fight for one that was given up.
    void TellNow();

private:
    void End(bool win, bool isOut);
    static Ptr<M::Battle::FightEnd> Record(bool win, bool isOut);
    static void ViewResult(M::Battle::FightEnd& end);
    void Send(const Ptr<M::Battle::FightEnd>& end);
    static void Tell(const Ptr<M::Battle::FightEnd>& end);
    static void OnAnswer(const M::Battle::FightEnd& end, const json::object& reply);

    bool hasEnded_ = false;
    Ptr<M::Battle::FightEnd> untold_; // since the end, until this battle's interface goes
};

}
