#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/fights/property.h"
#include "data/heroes/rows.h"

struct User_fetters;
struct User_pet;

/// Bonds between heroes, their levels, and the attributes that heroes gain from them.
class Port_Fetter : public Port {
public:
    void Load(const json::value& value);

    const Ptr<User_fetters>& Fetteres() const { return userFetters; }
    /// Returns the level of a bond, or 0 if the player doesn't have it.
    int32_t GetUserFetterLv(int32_t fid) const;
    /// Returns what a hero gains from bonds. `record` belongs to the player or to another player; null gives no attributes.
    Property GetFetterProperty(const User_pet& hero, const User_fetters* record);
    /// Returns the attributes that a bond at this level gives to each of its heroes.
    static Property BonusOf(const Base_fetters& fetter, int32_t lv);

    Signal<Ptr<User_fetters>> onValueChanged;
    Signal<> onValueChangedN;
    Ptr<User_fetters> userFetters;

    CachedTable<Base_fetters> ListFetters { "base_fetters" };
    CachedTable<Base_fetters_restraint> ListFettersRestraint { "base_fetters_restraint" };
};
