#include "core/debug/debugtools.h"

#include "core/theworld.h"

namespace DebugTools {

static const bool registered = OnFreshStart([] { OutputString::SetLineNum(10), OutputString::Clear(); });

void OutputString::SetLineNum(int32_t count)
{
    most_ = size_t(std::max(count, 1));
    DropOld();
}

void OutputString::Log(std::string_view line)
{
    lines_.emplace_back(line);
    DropOld();
}

void OutputString::DropOld()
{
    while (lines_.size() > most_)
        lines_.pop_front();
}

std::string OutputString::strvalue()
{
    std::string all;
    for (const std::string& line : lines_)
        all += line + '\n';
    return all;
}

int32_t UIDMaker::GetUID() { return 1000 + int32_t(TheWorld().random.Below(8999)); }

}
