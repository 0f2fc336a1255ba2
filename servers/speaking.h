#pragma once

#include "platform/data.h"

namespace text {
class Terms;
}

namespace server {

class Player;

/// Makes texts speak the language of a request until it is answered: those of table rows, and those that `server::Say` chooses from.
class Speaking {
public:
    /// The member "lang" of a request names the language, as a GlobalData::LanguageType. Without it nothing changes.
    explicit Speaking(const json::object& params);
    explicit Speaking(int32_t language);
    /// For what this player will read, such as a letter, whoever causes it. Nothing changes for somebody who has never been here.
    explicit Speaking(const Player& player);
    ~Speaking();
    Speaking(const Speaking&) = delete;
    Speaking& operator=(const Speaking&) = delete;
    /// Returns the language that a request names, or -1.
    static int32_t NamedIn(const json::object& params);
    /// Returns the language that texts speak now, as requests name it, or -1.
    static int32_t Present();

private:
    text::Terms* terms_ = nullptr; // null when it changed nothing
    std::string before_;
};

}
