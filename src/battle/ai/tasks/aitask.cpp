/*
 * Helps the tasks of behaviour trees to set variables from text, split lists and log their titles
 * behind one global debug switch.
 */
#include "battle/ai/tasks/aitask.h"

#include "core/globaldata.h"
#include "core/log.h"
#include "platform/values/lists.h"

namespace task {

void SetVariable(Variables& variables, std::string_view name, const std::string& value)
{
    // Variables of other types, such as objects, are left alone too.
    const bool isKnown = variables.Get<std::string>(name) || variables.Get<int32_t>(name) || variables.Get<float>(name);
    if (!isKnown)
        return;
    try {
        variables.Set(name, json::value(value));
    } catch (const std::exception& error) {
        // The exception ends here, so the caller's loop goes on to the next setting.
        spdlog::warn("a tree's variable {} can't be '{}': {}", name, value, error.what());
    }
}

/// Splits the text and drops empty parts.
std::vector<std::string> Parts(const std::string& text, char separator)
{
    std::vector<std::string> parts;
    for (size_t begin = 0; begin < text.size();) {
        // Without another separator, `find` returns npos, which becomes the text's length. "a,,b"
        // gives the ends 1, 2 and 4.
        const size_t end = std::min(text.find(separator, begin), text.size());
        if (end > begin)
            parts.push_back(text.substr(begin, end - begin));
        begin = end + 1;
    }
    return parts;
}

void Note(const Task& task, std::string_view what)
{
    if (AreNoted())
        spdlog::info("{}{}", what, task.title);
}

bool AreNoted() { return GlobalData::I()->debugAIInfo; }

}
