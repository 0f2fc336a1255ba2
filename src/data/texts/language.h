#pragma once

#include "data/texts/rows.h"
#include "platform/values/format.h"

#include <span>

namespace M {

/// The texts of the screens in the player's language. Most are identified by a number. "{0}" in a text is replaced by the first argument:
///
///     txtOpen->text = Language::DebugGet(400, { hero->lv });
class Language {
public:
    using Arguments = std::initializer_list<values::Argument>;

    /// Return an empty text if there is none with this key, or if there are fewer arguments than the text needs.
    static std::string DebugGet(int32_t key);
    static std::string DebugGet(int32_t key, Arguments args);
    static std::string DebugGet(std::string_view key, Arguments args);
    /// For texts whose key is a word, such as "mail/empty", or their Chinese original, such as "满级" ("highest level"). Returns the key if
    /// there is no text.
    static std::string DebugGet(std::string_view info);

    /// Returns a text of the table base_language, with its '#' characters replaced by the strings.
    static std::string Get(int32_t key, const std::vector<std::string>& replaceStrings = {})
    {
        return Get(std::to_string(key), replaceStrings);
    }
    /// Returns a text of the table base_language, with its '#' characters replaced by the strings.
    static std::string Get(std::string_view key, const std::vector<std::string>& replaceStrings = {}, char split = '#');

    /// Returns the name of a picture that contains writing, in the version for the current language.
    static std::string GetSprite(std::string_view key);

    /// Reads the table base_language. Must be called after the database was opened.
    static void Init();
    static void Destroy();

    /// Replaces the two characters "\n" by a line break, because translations contain them instead.
    static std::string WithBreaks(std::string text);
};

}
