#include "data/player/constantsport.h"

#include "data/base/dataport.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

static const bool registered = DataPort::gameConfig.Register();

float Port_GameConfig::GetFloatValue(std::string_view name, int32_t index)
{
    const std::vector<float>& numbers = GetFloatValueList(name);
    return index >= 0 && static_cast<size_t>(index) < numbers.size() ? numbers[index] : 0;
}

int32_t Port_GameConfig::GetIntValue(std::string_view name, int32_t index) { return values::ToWhole(GetFloatValue(name, index)); }

const std::vector<float>& Port_GameConfig::GetFloatValueList(std::string_view name)
{
    if (const auto found = numbers_.find(name); found != numbers_.end())
        return found->second;
    std::vector<float> numbers;
    for (const std::string& text : GetNameValue(name))
        numbers.push_back(values::ParseFloat(text));
    static const std::vector<float> none;
    // A name that the table lacks is cached as well, but not before the table has been loaded.
    return ListBaseGameData.All().empty() ? none : numbers_.emplace(name, std::move(numbers)).first->second;
}

std::vector<std::string> Port_GameConfig::GetNameValue(std::string_view name)
{
    const auto row = ListBaseGameData.First([&](const Base_game_data& each) { return each.name == name; });
    return row ? values::Split(row->data) : std::vector<std::string>();
}

void Port_GameConfig::Clear()
{
    numbers_.clear();
    ListBaseGameData.Clear();
}
