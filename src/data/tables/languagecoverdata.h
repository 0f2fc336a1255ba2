#pragma once

#include "platform/values/format.h"

#include <map>
#include <string>
#include <vector>

/// The texts of the start scene and of the login: the terms "Cover/1" and so on. They are built in.
class LanguageCoverData {
public:
    /// A missing text is empty; one whose places the arguments don't fill is shown as it stands.
    static std::string GetCover(int32_t key, std::initializer_list<values::Argument> replaceStrings = {});
    /// All of them in the script of the build, by their numbers.
    static std::map<int32_t, std::string> CoverLanguage();

    /// Ordinary member, elder, president.
    static std::vector<std::string> GUILD_DUTY();
    /// Nothing, warrior, archer, mage.
    static std::vector<std::string> CAREER();
};
