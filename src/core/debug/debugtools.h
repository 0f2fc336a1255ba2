#pragma once

#include <deque>
#include <string>
#include <string_view>

/// Small helps for finding faults.
namespace DebugTools {

/// The last few lines of something that talks too much for the log.
class OutputString {
public:
    /// How many are kept; at least 1.
    static void SetLineNum(int32_t count);
    static void Log(std::string_view line);
    static void Clear() { lines_.clear(); }
    /// All of them, each with its line end.
    static std::string strvalue();

private:
    static void DropOld();

    static inline std::deque<std::string> lines_;
    static inline size_t most_ = 10;
};

/// Some player for a test.
struct UIDMaker {
    static int32_t GetUID();
};

}
