#include "game/debug/debugtools.h"

#include "core/theworld.h"

namespace DebugTools {

static const bool registered = OnFreshStart([] { OutputString::SetLineNum(10), OutputString::Clear(); });

void OutputString::SetLineNum(int32_t count) { most_ = size_t(std::max(count, 1)); }

const std::string& OutputString::Print(std::string_view text)
{
    for (auto lines = size_t(std::ranges::count(text_, '\n')); lines >= most_; --lines)
        text_.erase(0, text_.find('\n') + 1);
    return text_ += text;
}

int32_t UIDMaker::GetUID() { return 1000 + int32_t(TheWorld().random.Below(8999)); }

}
