#include "servers/reds.h"

#include "servers/game.h"
#include "servers/greeting.h"

#include <map>

namespace server {

namespace {

std::map<int32_t, bool (*)(Player&)>& Entries()
{
    static std::map<int32_t, bool (*)(Player&)> entries;
    return entries;
}

void Look(Player& player)
{
    std::vector<int32_t> reds(Entries().empty() ? 0 : size_t(Entries().rbegin()->first) + 1);
    for (const auto& [entry, isLit] : Entries())
        reds[size_t(entry)] = isLit(player) ? 1 : 0;
    player.Record("user")["reds"] = fmt::format("{}", fmt::join(reds, ","));
}

const Watch requests("", [](Player& player, const Deed& deed) {
    if (deed.request && !player.IsResident())
        Look(player);
});

const Greeting login([](Player& player, json::object& reply) {
    Look(player);
    reply["user"] = player.Record("user");
});

}

Red::Red(RedMessage::RedType entry, bool (*isLit)(Player&))
{
    if (!Entries().emplace(int32_t(entry), isLit).second)
        throw std::logic_error(fmt::format("entry {} of the red dots is registered twice", int32_t(entry)));
}

}
