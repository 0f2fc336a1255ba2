#include "platform/commandline.h"

#include "platform/values/numbers.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <stdexcept>

namespace {

template <class... Args>
[[noreturn]] void Throw(fmt::format_string<Args...> format, Args&&... args)
{
    throw std::invalid_argument(fmt::format(format, std::forward<Args>(args)...));
}

}

CommandLine& CommandLine::Add(std::string name, std::function<void(const std::string&)> take)
{
    options_.push_back({ std::move(name), /*hasValue=*/true, std::move(take) });
    return *this;
}

CommandLine& CommandLine::Switch(std::string name, bool& isOn)
{
    options_.push_back({ std::move(name), /*hasValue=*/false, [&isOn](const std::string&) { isOn = true; } });
    return *this;
}

CommandLine& CommandLine::Text(std::string name, std::string& value)
{
    return Add(std::move(name), [&value](const std::string& given) { value = given; });
}

CommandLine& CommandLine::Choice(std::string name, std::string& value, std::vector<std::string> words)
{
    return Add(name, [&value, name, words = std::move(words)](const std::string& given) {
        if (std::ranges::find(words, given) == words.end())
            Throw("{} must be one of {}, not \"{}\".", name, fmt::join(words, ", "), given);
        value = given;
    });
}

CommandLine& CommandLine::Number(std::string name, float& value, float least, float most)
{
    return Add(name, [&value, name, least, most](const std::string& given) {
        const auto number = values::FindNumber<float>(given);
        if (!number || !(*number >= least && *number <= most))
            Throw("{} must be a number from {} to {}, not \"{}\".", name, least, most, given);
        value = *number;
    });
}

CommandLine& CommandLine::Path(std::string name, std::filesystem::path& value)
{
    return Add(name, [&value, name](const std::string& given) {
        if (given.empty())
            Throw("{} needs a path.", name);
        value = std::filesystem::absolute(given).lexically_normal();
    });
}

void CommandLine::Read(const Words& words) const
{
    if (const Words others = ReadKnown(words); !others.empty())
        Throw("\"{}\" is no option, or goes with another one only. --help lists all.", others.front());
}

CommandLine::Words CommandLine::ReadKnown(const Words& words) const
{
    Words others;
    for (auto word = words.begin(); word != words.end(); ++word) {
        const auto option = std::ranges::find(options_, *word, &Option::name);
        if (option == options_.end()) {
            others.push_back(*word);
            continue;
        }
        if (option->hasValue && (++word == words.end() || word->starts_with("--")))
            Throw("{} needs a value.", option->name);
        option->take(*word);
    }
    return others;
}
