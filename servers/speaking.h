#pragma once

#include "platform/data.h"

namespace text {
class Terms;
}

namespace server {

class Player;

/// Sets the language of texts while a request is being answered: of those in table rows, and of those that `server::Say` chooses from.
class Speaking {
public:
    /// Uses the language that the request names in its member "lang", as a GlobalData::LanguageType. Without it, the language stays as it
    /// is.
    explicit Speaking(const json::object& params);
    /// Uses this language, a GlobalData::LanguageType. An unknown number changes nothing.
    explicit Speaking(int32_t language);
    /// Uses the language of a player who will read the texts, such as a letter, whoever causes it. Changes nothing if the player has never
    /// been here.
    explicit Speaking(const Player& player);
    ~Speaking();
    Speaking(const Speaking&) = delete;
    Speaking& operator=(const Speaking&) = delete;
    /// Returns the language that a request names, or -1.
    static int32_t NamedIn(const json::object& params);
    /// Returns the present language of texts, as requests name it, or -1.
    static int32_t Present();

private:
    text::Terms* terms_ = nullptr; // null if the language wasn't changed
    std::string before_;
};

}
