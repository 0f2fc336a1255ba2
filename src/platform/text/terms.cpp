#include "platform/text/terms.h"

#include "platform/text/sheet.h"

#include <cctype>

namespace text {

void Terms::Read(std::string_view text)
{
    const Sheet sheet = Sheet::Parse(text, "terms");
    for (const Sheet::Row& row : sheet.rows) {
        for (size_t i = 1; i < row.cells.size(); ++i)
            Add(sheet.columns[i] == "zh" ? "zh-CN" : sheet.columns[i], row.cells[0], row.cells[i]);
    }
}

void Terms::Add(std::string_view language, std::string_view term, std::string_view translation)
{
    if (!translation.empty())
        languages_[std::string(language)].insert_or_assign(std::string(term), translation);
}

const std::string& Terms::Find(std::string_view term) const
{
    // Only texts that name keys have a variant for touch screens. With a keyboard, they get the letters of the player's own keys.
    if ((isTouched || !keys.empty()) && !term.empty())
        if (const std::string& own = FindIn(language, std::string(term) + "/touch"); !own.empty())
            return isTouched ? own : WithKeys(FindIn(language, term));
    const std::string& found = FindIn(language, term);
    // it looks like an entry of the table, such as "mail/empty" or "1021"
    const bool isKey = !term.empty() && term.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789-/") == term.npos
        && (term.find('/') != term.npos || term.find_first_not_of("0123456789") == term.npos);
    return found.empty() && marksMissing && isKey ? marks_.try_emplace(std::string(term), std::string(term) + "|?").first->second : found;
}

/// Returns a text that names keys, with the letters of the player's keyboard.
const std::string& Terms::WithKeys(const std::string& text) const
{
    std::string named = text;
    const auto isLetter = [&](size_t at) { return at < text.size() && std::isalnum(static_cast<unsigned char>(text[at])); };
    for (size_t i = 0; i < text.size(); ++i)
        if (const auto own = keys.find(text[i]); own != keys.end() && !isLetter(i - 1) && !isLetter(i + 1))
            named[i] = own->second;
    return withKeys_.insert_or_assign(text, named).first->second;
}

const std::string& Terms::FindIn(std::string_view wanted, std::string_view term) const
{
    for (const std::string_view candidate : { wanted, std::string_view(wanted == "zh-TW" ? "zh-CN" : "en") }) {
        if (const std::string& found = Exactly(candidate, term); !found.empty())
            return found;
    }
    return Exactly("en", term);
}

std::vector<std::string> Terms::Translations(std::string_view english) const
{
    std::vector<std::string> translations;
    if (const auto texts = languages_.find("en"); texts != languages_.end())
        for (const auto& [term, text] : texts->second)
            if (text == english)
                translations.push_back(Find(term));
    return translations;
}

/// Returns a text in this language only, without looking into others.
const std::string& Terms::Exactly(std::string_view wanted, std::string_view term) const
{
    static const std::string none;
    const auto texts = languages_.find(wanted);
    if (texts == languages_.end())
        return none;
    const auto found = texts->second.find(term);
    return found == texts->second.end() ? none : found->second;
}

}
