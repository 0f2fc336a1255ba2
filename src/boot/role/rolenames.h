#pragma once

#include "data/base/fwdrows.h"
#include "platform/data.h"

class Random;

/// Checks the names that players choose for themselves and for guilds, and generates random ones. Screens and servers ask the same two
/// questions: whether a name fits, and whether IsTextHasSensitiveKeyWord() forbids it.
class RoleNames {
public:
    RoleNames();

    /// The least and the greatest number of letters in a name, of which a Chinese one counts twice. They also stand in the texts 4019,
    /// 8044, 18329 and 19052 and in a refusal of joining.cpp, and the greatest as `longest` in Pick.xml, GuildList.xml, ResetName.xml and
    /// ResetNameCover.xml.
    static constexpr int32_t shortest = 4, longest = 12;
    /// Returns whether a name has so many letters. Blanks around it don't count.
    static bool Fits(std::string_view name);
    /// The same for the name with which a character begins. It has 2 to 24 characters of UTF-16.
    static bool FitsAtFirst(std::string_view name);

    /// Returns a random name without forbidden words, or any name after 100 attempts. It consists of a family name and a given name;
    /// there are different ones for boys and girls.
    std::string GetRankName(bool isBoy, Random& random) const;
    /// Returns whether a text contains a forbidden word, with or without capitals, or could be confused with another name.
    bool IsTextHasSensitiveKeyWord(std::string_view text) const;
    /// Returns a text that is the same for all names that look alike, so that it can be compared.
    static std::string LooksOf(std::string_view name);
    /// Returns whether a name fits and has no forbidden word. If not, messages tell the player why.
    bool checkFilters(const std::string& name, int32_t badLength = 19052, int32_t forbidden = 19055) const;

    /// Returns a random entry of a column. Empty entries and "none" are skipped.
    static std::string Draw(const std::vector<Ptr<Base_name>>& rows, std::string Base_name::* column, Random& random);
    /// Returns whether a new character can have this name. If not, a message tells the player why.
    static bool IsAllowed(const std::string& name);

private:
    std::vector<Ptr<Base_name>> names;
    std::vector<Ptr<Base_name_filter>> filters;
};
