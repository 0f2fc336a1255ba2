#pragma once

#include "platform/data.h"

struct Base_ExchangeActivity;
struct Base_plan;
struct User_plan_Exchange;

/// The exchanges that one plan offers, and how often the player has used each.
class ExchangeActivityData {
public:
    explicit ExchangeActivityData(int32_t pid)
        : pid(pid)
    {
    }

    /// Reads the settings in the plan's row: the first line names the picture and the note, each further line is one exchange.
    void LoadBaseData(const Ptr<Base_plan>& plan);
    void LoadUserData(const json::object& row);
    void ClearBaseData();

    int32_t pid;
    Ptr<Base_plan> bp;
    Ptr<User_plan_Exchange> userData;
    std::string loadPic, info;
    std::vector<Ptr<Base_ExchangeActivity>> listBaseExchangeAct;
};
