#include "terms.h"

namespace text {

void Terms::Add(std::string_view language, std::string_view term, std::string_view translation)
{
    languages_[std::string(language)].insert_or_assign(std::string(term), translation);
}

const std::string& Terms::Find(std::string_view term) const
{
    static const std::string none;
    const auto texts = languages_.find(language);
    if (texts == languages_.end())
        return none;
    const auto found = texts->second.find(term);
    return found == texts->second.end() ? none : found->second;
}

}
