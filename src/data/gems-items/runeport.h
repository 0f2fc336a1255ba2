#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "data/fights/property.h"
#include "data/gems-items/rows.h"

struct User_pet;
struct User_rune;

/// The player's runes, and the attributes that heroes gain from the runes they wear.
class Port_Rune : public Port {
public:
    void Load(const json::value& value);

    Ptr<Base_rune> SelectFirstBase(int32_t id) { return ListBase.Find(id); }
    Ptr<Base_runeUpgrade> SelectFirstBaseRuneUpgrade(int32_t grow, int32_t herotype);
    Ptr<User_rune> getUserRune(int32_t runeId) const;
    std::vector<Ptr<User_rune>> GetAll() const;

    /// Returns whether all rune slots of the hero are filled.
    static bool isCheckWearRuneEnough(const User_pet& hero);
    /// Returns how many runes the hero needs for a slot at the next grade.
    int32_t GetNeedRuneNum(int32_t index, const User_pet& hero);
    /// Returns what a hero gains from all completed grades, and from the filled slots of the current one.
    Property RuneProperty(const User_pet& hero);
    /// Returns a text such as "Attack +30,Critical +1.5" for a reward such as "f_7:3".
    std::string GetRuneProStr(std::string_view award);

    /// Raised when a rune has changed. The argument is null when one was used up.
    Signal<Ptr<User_rune>> onValueChanged;
    Signal<> onValueChangedN;
    RecordList<User_rune> queue;

    CachedTable<Base_rune> ListBase { "base_rune" };
    CachedTable<Base_runeUpgrade> ListBaseRuneUpgrade { "base_rune_grade" };

private:
    void AddUserEquip(const json::object& row);
    void ChangeProperty(Property& sum, const Base_runeUpgrade& grade, size_t slot, bool isComplete);
};
