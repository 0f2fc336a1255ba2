#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct User_guild_manito;

/// The members whom the guild worships, an activity in which a member pays to worship another and gets an award.
class Manito_port : public Port {
public:
    /// Returns a setting of the worship, such as "GOLD_COST", or an empty text if it doesn't exist.
    static std::string getBaseDataFirst(std::string_view type);

    void LoadManitoUser(const json::value& value);
    void LoadManitoList(const json::value& value);

    Signal<> onValueChanged, onValueChangedList;
    Ptr<User_guild_manito> userData; // the player's own record
    std::vector<Ptr<User_guild_manito>> listData; // the members who can be worshipped, by place
};
