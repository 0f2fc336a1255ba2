#pragma once

#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

class World;

namespace text {

/// The translations of the game's texts, by term and language. Languages are named by their codes, "en" or "zh-CN". A service of
/// the world.
class Terms {
public:
    explicit Terms(World&) { }

    /// Adds a table of terms. Its first column is the term, the others are named after their languages; "zh" means "zh-CN".
    void Read(std::string_view sheet);
    void Add(std::string_view language, std::string_view term, std::string_view translation);
    void Clear() { languages_.clear(); }

    /// Returns a text in the current language or the closest one that has the term: traditional Chinese falls back to simplified
    /// Chinese, all others to English. Returns an empty string if there is none.
    const std::string& Find(std::string_view term) const;
    /// Returns a text in this language, or in another one if it isn't translated.
    const std::string& FindIn(std::string_view language, std::string_view term) const;

    /// Returns the translations of an English text into the current language. There may be several, because several terms may have the same
    /// English text.
    std::vector<std::string> Translations(std::string_view english) const;

    std::string language = "en";
    /// Whether the player uses a touch screen. Then a term such as "guide/move" is replaced by "guide/move/touch", if there is one, because
    /// the former names keys.
    bool isTouched = false;
    /// Names of keys that differ on the player's keyboard: the letter of an American keyboard, and the player's letter in the same place.
    /// In texts about keys, a single capital letter is replaced accordingly.
    std::map<char, char> keys;
    /// For tests: a term without a text is shown as "1021|?" instead of nothing, so that it is noticed.
    bool marksMissing = false;

private:
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    template <class Value> using Map = std::unordered_map<std::string, Value, Hash, std::equal_to<>>;

    const std::string& WithKeys(const std::string& text) const;
    const std::string& Exactly(std::string_view language, std::string_view term) const;

    Map<Map<std::string>> languages_;
    mutable Map<std::string> marks_, withKeys_; // texts that were made for a term, because Find returns references
};

}
