#pragma once

#include "data/tables/texts.h"
#include "platform/values/format.h"

#include <span>

namespace M {

/// The texts of the screens, in the player's language. Most are asked for by their number; "{0}" in them stands for
/// the first argument:
///
///     txtOpen->text = Language::DebugGet(400, { hero->lv });
class Language {
public:
    using Arguments = std::initializer_list<values::Argument>;

    /// A missing text is empty, and so is one whose places the arguments don't fill.
    static std::string DebugGet(int32_t key);
    static std::string DebugGet(int32_t key, Arguments args);
    static std::string DebugGet(std::string_view key, Arguments args);
    /// For texts whose key is a word, such as "mail/empty", or their Chinese original, such as "满级". Returns the key if there is no text.
    static std::string DebugGet(std::string_view info);

    /// Older texts, in the table base_language. Places for the replacements are marked with '#'.
    static std::string Get(int32_t key, const std::vector<std::string>& replaceStrings = {})
    {
        return Get(std::to_string(key), replaceStrings);
    }
    static std::string Get(std::string_view key, const std::vector<std::string>& replaceStrings = {}, char split = '#');

    /// Returns the name of a picture with writing on it, which each language has its own of.
    static std::string GetSprite(std::string_view key);

    /// Reads base_language. Must be called when the tables have been opened.
    static void Init();
    static void Destroy();

    /// Translations write a line break as the two characters "\n".
    static std::string WithBreaks(std::string text);
};

}
