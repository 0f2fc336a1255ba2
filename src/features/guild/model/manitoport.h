#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"

struct User_guild_manito;

/// Whom the guild worships.
class Manito_port : public Port {
public:
    void LoadManitoUser(const json::value& value);
    void LoadManitoList(const json::value& value);

    Signal<> onValueChanged, onValueChangedList;
    Ptr<User_guild_manito> userManito;
    std::vector<Ptr<User_guild_manito>> listManito;
};
