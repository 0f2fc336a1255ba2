#include "features/pvp/model/rulestext.h"

#include "data/base/dbhandle.h"
#include "data/texts/rows.h"
#include "platform/values/lists.h"

#include <fmt/format.h>

std::string RulesText::Format(const std::string& content, int32_t width, int32_t dashes)
{
    std::string text;
    for (const std::string& section : values::Split(content, '|')) {
        const std::vector<std::string> parts = values::Split(section, '*');
        if (parts.empty())
            continue;
        const int32_t pairs = std::max(0, (width - 2 * int32_t(values::Utf16Length(parts[0]))) / 2);
        text += fmt::format("{:{}}<size=24>{}</size>\n", "", 2 * pairs, parts[0]);
        for (int32_t i = 0; i < dashes; ++i)
            text += "—";
        if (dashes > 0)
            text += "\n";
        for (size_t i = 1; i < parts.size(); ++i)
            text += parts[i] + "\n";
        if (parts.size() > 1)
            text += "\n";
    }
    return text;
}

std::string RulesText::Of(int32_t eid, int32_t width, int32_t dashes)
{
    const auto row = DBH().SelectFirstDB<Base_explain>("base_explain", "eid=?", "", { eid });
    return row ? Format(row->content, width, dashes) : "";
}
