#include "registry.h"

namespace server {

namespace {

template <class Map, class Value>
void Register(Map& known, const std::string& name, Value value)
{
    if (!known.emplace(name, std::move(value)).second)
        throw std::logic_error(fmt::format("\"{}\" is registered twice at the game server", name));
}

}

Registry& Known()
{
    static Registry known;
    return known;
}

Answers::Answers(std::initializer_list<std::pair<std::string, Answer>> answers)
{
    for (const auto& [name, answer] : answers)
        Register(Known().answers, name, answer);
}

Share::Share(std::string feature, std::function<void(Player&)> give)
{
    Register(Known().shares, feature, std::move(give));
}

Goods::Goods(std::string code, std::function<int64_t(Player&, int32_t)> count,
    std::function<void(Player&, int32_t, int64_t)> change)
{
    Register(Known().goods, code, Registry::Kind { std::move(count), std::move(change) });
}

}
