#pragma once

#include "data/base/port.h"

struct Base_copyactivity_num;
struct User_copyactivity_num;

/// The numbers of fights that the player has left today in each mode of challenges, and that he can still buy. A mode is identified by the
/// name of its view.
class CopyActivNumProt : public Port {
public:
    void LoadBase(const json::value& value);
    void LoadUser(const json::value& value);

    Ptr<Base_copyactivity_num> GetBaseByType(std::string_view viewName) const;
    Ptr<User_copyactivity_num> GetUserByType(std::string_view viewName) const;
    /// Asks the player whether to buy more fights for the price in `rule`, and then buys them. `buyNum` is the number of earlier purchases;
    /// `cid` is the stage, or -1.
    void tipBuy(
        std::string_view viewName, const Ptr<Base_copyactivity_num>& rule, std::function<void()> bought, int32_t buyNum, int32_t cid = -1);

    Signal<> onValueChanged;
    std::vector<Ptr<Base_copyactivity_num>> listBase;
    std::vector<Ptr<User_copyactivity_num>> listUser;
};
