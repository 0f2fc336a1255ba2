#include "data/base/derive.h"

#include "core/globaldata.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

namespace tables {

json::object ObjectOf(std::string_view text) { return text.empty() || text == "NULL" ? json::object() : json::parse(text).as_object(); }

std::vector<float> Decimals(std::string_view text)
{
    std::vector<float> numbers;
    for (const std::string& number : values::Split(text))
        numbers.push_back(values::ParseFloat(number));
    return numbers;
}

std::string Replaced(std::string text, std::string_view what, std::string_view by)
{
    for (size_t at = text.find(what); at != text.npos; at = text.find(what, at + by.size()))
        text.replace(at, what.size(), by);
    return text;
}

std::string Vertical(std::string_view name)
{
    using enum GlobalData::LanguageType;
    const auto language = GlobalData::I()->currentLanguage();
    if (language == en || language == vi)
        return Replaced(std::string(name), " ", "\n");
    std::string lines;
    for (const char byte : name) {
        const bool isNext = (byte & 0xC0) != 0x80; // whether a UTF-8 character begins here
        lines += isNext && !lines.empty() ? "\n" : "";
        lines += byte;
    }
    return lines;
}

}
