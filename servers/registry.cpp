#include "servers/registry.h"

#include "platform/values/members.h"
#include "servers/greeting.h"

namespace server {

namespace {

/// Adds what a feature registers under a name. Throws if the name is taken.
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

Answers::Answers(std::initializer_list<Request> requests)
{
    for (const auto& [name, arguments, answer] : requests)
        Register(Known().answers, name, Registry::Described { Arguments(arguments), answer });
}

bool IsAnswered(std::string_view request) { return Known().answers.contains(request); }

std::vector<std::pair<std::string, std::function<void(Player&)>>> InOrder(std::map<std::string, Registry::Step> steps)
{
    std::vector<std::pair<std::string, std::function<void(Player&)>>> ordered;
    const auto isWaiting = [&steps](const std::string& name) { return steps.contains(name); };
    while (!steps.empty()) {
        const auto next = std::ranges::find_if(steps, [&](const auto& step) { return std::ranges::none_of(step.second.after, isWaiting); });
        if (next == steps.end())
            throw std::logic_error(fmt::format("\"{}\" can't run after what it names at the game server", steps.begin()->first));
        ordered.emplace_back(next->first, std::move(next->second.run));
        steps.erase(next);
    }
    return ordered;
}

Share::Share(std::string name, std::function<void(Player&)> give)
    : Share(std::move(name), {}, std::move(give))
{
}

Share::Share(std::string name, After after, std::function<void(Player&)> give)
{
    Register(Known().shares, name, Registry::Step { std::move(give), std::move(after.names) });
}

Repair::Repair(int64_t format, std::function<void(Player&)> mend) { Known().repairs.emplace_back(format, std::move(mend)); }

Daily::Daily(std::string name, std::function<void(Player&)> reset)
    : Daily(std::move(name), {}, std::move(reset))
{
}

Daily::Daily(std::string name, After after, std::function<void(Player&)> reset)
{
    Register(Known().resets, name, Registry::Step { std::move(reset), std::move(after.names) });
}

Watch::Watch(std::string deed, std::function<void(Player&, const Deed&)> count)
{
    Known().watches.emplace_back(std::move(deed), std::move(count));
}

Farewell::Farewell(std::function<void(Player&)> leave) { Known().farewells.push_back(std::move(leave)); }

Greeting::Greeting(std::function<void(Player&, json::object&)> add) { Known().greetings.push_back(std::move(add)); }

void Greet(Player& player, json::object& reply)
{
    for (const auto& add : Known().greetings)
        add(player, reply);
}

InTime::InTime(void (*renew)(Player&)) { Known().inTime.push_back(renew); }

void KeepInTime(Player& player)
{
    for (const auto renew : Known().inTime)
        renew(player);
}

Goods::Goods(std::string code, std::function<int64_t(const Player&, int32_t)> count, std::function<void(Player&, int32_t, int64_t)> change,
    Instead instead)
{
    Register(Known().goods, code, Registry::Kind { std::move(count), std::move(change), std::move(instead) });
}

Goods::Goods(std::string code, std::string key, std::string column, std::string number, json::object (*row)(int32_t id), Instead instead)
    : Goods(
          std::move(code),
          [=](const Player& player, int32_t id) {
              return player.HasRow(key, id, column) ? values::LongIn(player.Row(key, id, column), number) : 0;
          },
          [=](Player& player, int32_t id, int64_t change) {
              if (!player.HasRow(key, id, column)) {
                  json::object first = row ? row(id) : json::object();
                  first[column] = id;
                  first[number] = 0;
                  player.Add(key, std::move(first));
              }
              json::value& count = player.Row(key, id, column)[number];
              count = std::min<int64_t>(count.as_int64() + change, INT32_MAX); // the largest number that clients can read
          },
          std::move(instead))
{
}

}
