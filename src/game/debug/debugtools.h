#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Small tools for debugging.
namespace DebugTools {

/// Keeps the latest lines of a text that is too long for the log.
class OutputString {
public:
    /// Sets how many lines are kept, at least 1.
    static void SetLineNum(int32_t count);
    /// Adds a text, which can be a part of a line. Returns all lines that are kept.
    static const std::string& Print(std::string_view text);
    static void Log(std::string_view line) { Print(std::string(line) + '\n'); }
    static void Clear() { text_.clear(); }
    static const std::string& strvalue() { return text_; }

private:
    static inline std::string text_;
    static inline size_t most_ = 10;
};

/// Generates uids of players for tests.
struct UIDMaker {
    static int32_t GetUID();
};

}
