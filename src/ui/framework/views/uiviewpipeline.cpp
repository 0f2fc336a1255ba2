#include "ui/framework/views/uiviewpipeline.h"

#include "core/theworld.h"

#include <map>

namespace {

struct Given {
    Any data;
    uint64_t number = 0;
};
std::map<std::string, Given, std::less<>> pipeline;
uint64_t lastNumber = 0;
const bool registered = OnFreshStart([] { pipeline.clear(); });

}

void UIViewPipeline::Add(const std::string& viewName, Any data) { pipeline[viewName] = { std::move(data), ++lastNumber }; }

Any UIViewPipeline::Get(const std::string& viewName, bool clear)
{
    const auto found = pipeline.find(viewName);
    if (found == pipeline.end())
        return {};
    const Any data = found->second.data;
    if (clear)
        pipeline.erase(found);
    return data;
}

uint64_t UIViewPipeline::Number(const std::string& viewName)
{
    const auto found = pipeline.find(viewName);
    return found == pipeline.end() ? 0 : found->second.number;
}

void UIViewPipeline::Remove(const std::string& viewName, uint64_t number)
{
    if (number != 0 && Number(viewName) == number)
        pipeline.erase(viewName);
}
