#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct Base_plan_betting;
struct User_planBetting;

/// The turn disc, a plan in which players bet on a wheel: the player's bets of this round, and the price of each further one.
class Port_PlanBetting : public Port {
public:
    void Load(const json::value& value);
    void LoadBase(const json::value& rows);
    /// Returns the player's record, or null before the first reply.
    Ptr<User_planBetting> GetUser() const;
    const std::vector<Ptr<User_planBetting>>& GetAll() const { return queue.All(); }
    const std::vector<Ptr<Base_plan_betting>>& ListBase() const { return listBase; }

    Signal<> OnValueChange;

private:
    RecordList<User_planBetting> queue;
    std::vector<Ptr<Base_plan_betting>> listBase;
};
