#pragma once

#include "data/base/cachedtable.h"
#include "data/base/property.h"
#include "data/tables/heroes.h"
#include "data/ports/port.h"

struct User_fetters;
struct User_pet;

/// Bonds between heroes: their levels, and what a hero draws from them.
class Port_Fetter : public Port {
public:
    void Load(const json::value& value);

    const Ptr<User_fetters>& Fetteres() const { return userFetters; }
    int32_t GetUserFetterLv(int32_t fid) const;
    /// `record` is the player's own, or another player's; none gives nothing.
    Property GetFetterProperty(const User_pet& hero, const User_fetters* record);
    /// What a bond gives each of its heroes at a level.
    static Property BonusOf(const Base_fetters& fetter, int32_t lv);

    Signal<Ptr<User_fetters>> onValueChanged;
    Signal<> onValueChangedN;
    Ptr<User_fetters> userFetters;

    CachedTable<Base_fetters> ListFetters { "base_fetters" };
    CachedTable<Base_fetters_restraint> ListFettersRestraint { "base_fetters_restraint" };
};
