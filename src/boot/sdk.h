#pragma once

#include <string>

/// The client of the account service.
class SDK {
public:
    /// Tells the makers of the game about an error; the answer doesn't matter.
    static void LogErr(const std::string& openid, const std::string& text);
};
