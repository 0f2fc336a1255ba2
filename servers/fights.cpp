#include "servers/fights.h"

namespace {

constexpr auto unseen = "unseen fights"; // the kinds of them

}

void fights::Begin(server::Player& player, std::string_view kind, json::value what)
{
    player.Notes("fights")[kind] = std::move(what);
    player.Notes(unseen).erase(kind);
}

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

void fights::LeaveUnseen(server::Player& player)
{
    for (const auto& [kind, what] : json::object(player.Notes("fights")))
        player.Notes(unseen)[kind] = true;
}

void fights::See(server::Player& player)
{
    if (const json::value* known = player.Noted(unseen); known && !known->as_object().empty())
        player.Notes(unseen).clear();
}

bool fights::ForgetUnseen(server::Player& player, std::string_view kind)
{
    return player.Notes(unseen).erase(kind) > 0 && !Take(player, kind).is_null();
}
