#pragma once

#include "platform/data.h"

#include <functional>
#include <string>
#include <vector>

struct Base_plan;

/// A prize that players buy shares of.
struct SnatchGoods {
    int32_t id = 0;
    std::string award;
    int32_t price = 0, max = 0, vip = 0; // price: of a share; max: shares of a draw

    int32_t period = 1, sold = 0; // the running draw
    /// The shares that are sold, from 0 to 1.
    float Ratio() const;
};

/// An entry of a log of draws.
struct SnatchEntry {
    int32_t id = 0;
    std::string name; // who bought the shares
    int32_t period = 0, num = 0;
    std::string content; // the prize
    bool isOpen = false, isGet = false; // isOpen: it is drawn; isGet: the player has won it
};

/// The prizes for one pearl a share, in the activity hall or in a plan. Both have the same rules, but their own requests and
/// records.
class Snatch {
public:
    /// Without a plan it is that of the hall.
    explicit Snatch(Ptr<Base_plan> plan = {});

    bool IsPlan() const { return bool(plan_); }
    const Ptr<Base_plan>& Plan() const { return plan_; }
    /// In the order of the table, or of the plan's lines, with their running draws.
    std::vector<Ptr<SnatchGoods>> Goods() const;
    /// The latest first.
    std::vector<SnatchEntry> Log(bool isMine) const;
    std::string LogText(bool isMine) const;

    const char* InitRequest() const { return plan_ ? "Plan.Init" : "Activity_snatch.Init"; }
    const char* BuyRequest() const { return plan_ ? "Plan.Buy" : "Activity_snatch.Buy"; }
    /// The key that a reply has if a share was bought.
    const char* BoughtKey() const { return plan_ ? "user_plan_snatch" : "user_activity_snatch"; }
    json::object Parameters(int32_t goods = 0) const;

private:
    void ReadDraw(SnatchGoods& goods) const;

    Ptr<Base_plan> plan_;
};
