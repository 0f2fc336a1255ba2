#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Small helps for finding faults.
namespace DebugTools {

/// The last few lines of something that talks too much for the log.
class OutputString {
public:
    /// How many are kept; at least 1.
    static void SetLineNum(int32_t count);
    /// Adds a text, which may be a part of a line, and returns all that is kept.
    static const std::string& Print(std::string_view text);
    static void Log(std::string_view line) { Print(std::string(line) + '\n'); }
    static void Clear() { text_.clear(); }
    static const std::string& strvalue() { return text_; }

private:
    static inline std::string text_;
    static inline size_t most_ = 10;
};

/// Makes up player ids for tests.
struct UIDMaker {
    static int32_t GetUID();
};

}
