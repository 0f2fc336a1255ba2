#pragma once

#include "platform/values/format.h"

#include <map>
#include <string>
#include <vector>

/// The texts of the start scene and the login, which are the terms "Cover/1" and so on. They are part of the program, as no tables are
/// loaded yet.
class LanguageCoverData {
public:
    /// Returns an empty text if there is none with this number. If arguments are missing, the text is returned unchanged.
    static std::string GetCover(int32_t key, std::initializer_list<values::Argument> replaceStrings = {});
    /// Returns the texts 1 to 115 by their numbers, in the build's kind of Chinese script.
    static std::map<int32_t, std::string> CoverLanguage();

    /// Returns the names of the ranks in a guild: ordinary member, elder, president.
    static std::vector<std::string> GUILD_DUTY();
    /// Returns the names of the careers: none, warrior, archer, mage.
    static std::vector<std::string> CAREER();
};
