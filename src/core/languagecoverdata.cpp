#include "core/languagecoverdata.h"

#include "core/log.h"
#include "core/theworld.h"
#include "core/languageconfig.h"
#include "platform/text/terms.h"

#include <fmt/format.h>

namespace {

constexpr int32_t lastOfLogin = 115; // the last text that `CoverLanguage` returns; screens use later ones, too

std::string TermOf(int32_t key) { return fmt::format("Cover/{}", key); }

}

std::string LanguageCoverData::GetCover(int32_t key, std::initializer_list<values::Argument> replaceStrings)
{
    const std::string text = values::WithBreaks(TheWorld().Get<text::Terms>().Find(TermOf(key)));
    if (text.empty() || replaceStrings.size() == 0)
        return text;
    try {
        return values::Format(text, replaceStrings);
    } catch (const std::exception& error) {
        spdlog::error("{}   {}   {}     {}", key, replaceStrings.size(), text, error.what());
        return text;
    }
}

std::map<int32_t, std::string> LanguageCoverData::CoverLanguage()
{
    const auto& terms = TheWorld().Get<text::Terms>();
    std::map<int32_t, std::string> texts;
    for (int32_t key = 1; key <= lastOfLogin; ++key)
        texts[key] = terms.FindIn(LanguageConfig::ID() == LanguageType::zh_hant ? "zh-TW" : "zh-CN", TermOf(key));
    return texts;
}

std::vector<std::string> LanguageCoverData::GUILD_DUTY() { return { GetCover(81), GetCover(82), GetCover(83) }; }
std::vector<std::string> LanguageCoverData::CAREER() { return { "", GetCover(84), GetCover(85), GetCover(86) }; }
