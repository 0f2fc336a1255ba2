#pragma once

#include "data/tables/fwd.h"
#include "platform/data.h"

class Random;

/// What new players may be called, and names for those who can't decide.
class RoleNames {
public:
    RoleNames();

    /// A family name and a given one; boys and girls have their own. Without any word that is forbidden.
    std::string GetRankName(bool isBoy, Random& random) const;
    bool IsTextHasSensitiveKeyWord(std::string_view text) const;
    /// Returns what a name looks like: names that nobody can tell apart give the same text.
    static std::string LooksOf(std::string_view name);
    /// 4 to 12 letters, of which a Chinese one counts twice, and no forbidden word. If not, the player is told why.
    bool checkFilters(const std::string& name, int32_t badLength = 19052, int32_t forbidden = 19055) const;

    /// One of the filled names of a column; "none" stands for an empty place.
    static std::string Draw(const std::vector<Ptr<Base_name>>& rows, std::string Base_name::* column, Random& random);
    /// Returns whether the name is allowed. If not, the player is told why.
    static bool IsAllowed(const std::string& name);

private:
    std::vector<Ptr<Base_name>> names;
    std::vector<Ptr<Base_name_filter>> filters;
};
