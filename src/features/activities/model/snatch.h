#pragma once

#include "platform/data.h"

#include <functional>
#include <string>
#include <vector>

struct Base_plan;

/// A prize that is drawn among the players who bought shares of it.
struct SnatchGoods {
    int32_t id = 0;
    std::string award;
    int32_t price = 0, max = 0, vip = 0; // price: of a share; max: shares of a draw

    int32_t period = 1, sold = 0; // number of the current draw, and the shares sold in it
    /// Returns the part of the shares that is sold, from 0 to 1.
    float Ratio() const;
};

/// An entry in the log of draws.
struct SnatchEntry {
    int32_t id = 0;
    std::string name; // who bought the shares
    int32_t period = 0, num = 0;
    std::string content; // the prize
    bool isOpen = false, isGet = false; // isOpen: the winner is drawn; isGet: this player has won
};

/// A raffle: players buy shares of prizes for pearls, and one of them wins each prize. It belongs to the activity hall or to a plan; the
/// rules are the same, but requests and records differ.
class Snatch {
public:
    /// Without a plan, this is the raffle of the activity hall.
    explicit Snatch(Ptr<Base_plan> plan = {});

    bool IsPlan() const { return bool(plan_); }
    const Ptr<Base_plan>& Plan() const { return plan_; }
    /// Returns the prizes with their current draws, in the order of the table or of the plan's settings.
    std::vector<Ptr<SnatchGoods>> Goods() const;
    /// Returns the log of draws, the latest first: of this player, or of all.
    std::vector<SnatchEntry> Log(bool isMine) const;
    /// Returns the same log as one text, in which the players' names are escaped.
    std::string LogText(bool isMine) const;

    const char* InitRequest() const { return plan_ ? "Plan.Init" : "Activity_snatch.Init"; }
    const char* BuyRequest() const { return plan_ ? "Plan.Buy" : "Activity_snatch.Buy"; }
    /// The reply to BuyRequest() contains this key if the purchase succeeded.
    const char* BoughtKey() const { return plan_ ? "user_plan_snatch" : "user_activity_snatch"; }
    /// Returns the parameters of a request. `goods` is the id of a prize, or 0 if the request isn't about one.
    json::object Parameters(int32_t goods = 0) const;

private:
    void ReadDraw(SnatchGoods& goods) const;

    Ptr<Base_plan> plan_;
};
