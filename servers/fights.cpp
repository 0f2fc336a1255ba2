#include "servers/fights.h"

void fights::Begin(server::Player& player, std::string_view kind, json::value what) { player.Notes("fights")[kind] = std::move(what); }

json::value fights::Open(server::Player& player, std::string_view kind)
{
    const json::value* begun = player.Notes("fights").if_contains(kind);
    return begun ? *begun : json::value();
}

json::value fights::Take(server::Player& player, std::string_view kind)
{
    json::value begun = Open(player, kind);
    player.Notes("fights").erase(kind);
    return begun;
}

void fights::Require(server::Player& player, std::string_view kind, const json::value& what)
{
    if (Open(player, kind) != what)
        throw server::Refusal("There was no battle.");
}
