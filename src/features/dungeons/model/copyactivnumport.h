#pragma once

#include "data/ports/port.h"

struct Base_copyactivity_num;
struct User_copyactivity_num;

/// How often each mode of challenges can be fought today, and how many more fights can be bought. Modes go by the names of
/// their views.
class CopyActivNumProt : public Port {
public:
    void LoadBase(const json::value& value);
    void LoadUser(const json::value& value);

    Ptr<Base_copyactivity_num> GetBaseByType(std::string_view viewName) const;
    Ptr<User_copyactivity_num> GetUserByType(std::string_view viewName) const;
    /// Asks whether to buy more fights, and buys them. `cid` -1 names no stage.
    void tipBuy(
        std::string_view viewName, const Ptr<Base_copyactivity_num>& rule, std::function<void()> bought, int32_t buyNum, int32_t cid = -1);

    Signal<> onValueChanged;
    std::vector<Ptr<Base_copyactivity_num>> listBase;
    std::vector<Ptr<User_copyactivity_num>> listUser;
};
