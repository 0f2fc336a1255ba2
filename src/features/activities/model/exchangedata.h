#pragma once

#include "platform/data.h"

struct Base_ExchangeActivity;
struct Base_plan;
struct User_plan_Exchange;

/// One plan's exchanges: what can be given for what, and how often the player did.
class ExchangeActivityData {
public:
    explicit ExchangeActivityData(int32_t pid)
        : pid(pid)
    {
    }

    /// The plan's row holds a line for the picture and the note, and one for each exchange.
    void LoadBaseData(const Ptr<Base_plan>& plan);
    void LoadUserData(const json::object& row);
    void ClearBaseData();

    int32_t pid;
    Ptr<Base_plan> bp;
    Ptr<User_plan_Exchange> userData;
    std::string loadPic, info;
    std::vector<Ptr<Base_ExchangeActivity>> listBaseExchangeAct;
};
