#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"

struct User_guild_manito;

/// Whom the guild worships.
class Manito_port : public Port {
public:
    /// A setting of the worship, such as "GOLD_COST"; empty when there is none.
    static std::string getBaseDataFirst(std::string_view type);

    void LoadManitoUser(const json::value& value);
    void LoadManitoList(const json::value& value);

    Signal<> onValueChanged, onValueChangedList;
    Ptr<User_guild_manito> userData; // the player's own worship
    std::vector<Ptr<User_guild_manito>> listData; // who may be worshipped, by place
};
