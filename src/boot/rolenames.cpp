#include "rolenames.h"

#include "data/tables/dbhandle.h"
#include "data/tables/language.h"
#include "data/tables/texts.h"
#include "platform/random.h"
#include "platform/regex/regex.h"
#include "platform/values/lists.h"
#include "ui/common/tipport.h"

std::string rolenames::Draw(const std::vector<Ptr<Base_name>>& rows, std::string Base_name::*column, Random& random)
{
    std::vector<std::string> filled;
    for (const auto& row : rows)
        if (const std::string& name = (*row).*column; !name.empty() && name != "none")
            filled.push_back(name);
    return filled.empty() ? "" : filled[random.Below(filled.size())];
}

bool rolenames::IsAllowed(const std::string& name)
{
    if (values::Utf16Length(name) < 2)
        return TipPort::ViewSys(M::Language::DebugGet(19080)), false;
    static const regex::Pattern others("[^\\x{4E00}-\\x{9FA5}]");
    const std::string word = others.Replace(name, "");
    if (!word.empty() && DBH().SelectFirstDB<Base_name_filter>("base_name_filter", "fname LIKE ?", {}, { json::value_from(word) }))
        return TipPort::ViewSys(M::Language::DebugGet(19081)), false;
    return true;
}
