#include "servers/fights.h"

#include "platform/values/members.h"

namespace {

constexpr auto unseen = "unseen fights"; // the kinds of them
constexpr auto begun = "begun fights"; // when, by kind
constexpr auto paid = "paid fights"; // what the last one has cost, by kind

void GiveBackUnseen(server::Player& player, std::string_view kind)
{
    if (fights::ForgetUnseen(player, kind))
        player.Give(values::TextIn(player.Notes(paid), kind));
}

/// The program starts. Whoever has paid with the last ticket couldn't begin another fight, which would bring it back, too.
const server::Watch started("Main.test", [](server::Player& player, const server::Deed&) {
    const json::value* costs = player.Noted(paid);
    for (const auto& [kind, cost] : costs ? json::object(costs->as_object()) : json::object())
        GiveBackUnseen(player, kind);
});

}

void fights::Pay(server::Player& player, std::string_view kind, const std::string& cost)
{
    GiveBackUnseen(player, kind);
    player.Take(cost);
    player.Notes(paid)[kind] = cost;
}

void fights::Begin(server::Player& player, std::string_view kind, json::value what)
{
    player.Notes("fights")[kind] = std::move(what);
    player.Notes(unseen).erase(kind);
    player.Notes(begun)[kind] = player.Now();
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

/// Nobody waits for an answer for longer than that. A client that says it is in the town all the while could undo each defeat.
void fights::LeaveUnseen(server::Player& player)
{
    constexpr int64_t longest = 60; // seconds
    for (const auto& [kind, what] : json::object(player.Notes("fights")))
        if (player.Now() - values::LongIn(player.Notes(begun), kind) <= longest)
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
