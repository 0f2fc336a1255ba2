#include "servers/fights.h"

#include "platform/values/members.h"

namespace {

/// The notes of a player's open fights by their kind: `what` was begun, when (`at`), its cost, and whether the player hasn't seen it.
constexpr auto open = "open fights";

/// Returns the notes of the player's open fight of this kind, or null if there is none.
const json::object* Find(const server::Player& player, std::string_view kind)
{
    const json::value* fight = player.Notes(open).if_contains(kind);
    return fight ? &fight->as_object() : nullptr;
}

bool IsUnseen(const json::object& fight) { return fight.at("isUnseen").as_bool(); }

/// Removes an open fight that the player never saw, and gives back what it has cost.
void GiveBackUnseen(server::Player& player, std::string_view kind)
{
    const json::object* fight = Find(player, kind);
    const std::string cost = fight ? values::TextIn(*fight, "cost") : "";
    if (fights::ForgetUnseen(player, kind))
        player.Give(cost);
}

/// Gives back the cost of fights that the player never saw, when their client starts. `Begin` does so, too, but a player who has paid with
/// the last ticket couldn't begin another fight. Features give back attempts themselves, when their screen opens.
const server::Watch started("Main.test", [](server::Player& player, const server::Deed&) { // "Main.test" is the login
    for (const auto& [kind, fight] : json::object(player.Notes(open)))
        if (!values::TextIn(fight.as_object(), "cost").empty())
            GiveBackUnseen(player, kind);
});

}

void fights::Begin(server::Player& player, std::string_view kind, json::value what, const std::string& cost)
{
    GiveBackUnseen(player, kind);
    player.Take(cost);
    player.Notes(open)[kind] = { { "what", std::move(what) }, { "at", player.Now() }, { "cost", cost }, { "isUnseen", false } };
}

bool fights::End(server::Player& player, std::string_view kind, const json::value& what)
{
    Require(player, kind, what);
    return Take(player, kind)->isOfToday;
}

json::value fights::Open(const server::Player& player, std::string_view kind)
{
    const json::object* fight = Find(player, kind);
    return fight ? fight->at("what") : json::value();
}

std::optional<fights::Ended> fights::Take(server::Player& player, std::string_view kind)
{
    const json::object* fight = Find(player, kind);
    if (!fight)
        return std::nullopt;
    Ended ended { fight->at("what"), values::LongIn(*fight, "at") >= player.DayZero() };
    player.Notes(open).erase(kind);
    return ended;
}

void fights::Require(const server::Player& player, std::string_view kind, const json::value& what)
{
    if (Open(player, kind) != what)
        throw server::Refusal({ "There was no battle.", "没有进行中的战斗" });
}

// No client waits longer than a minute for a reply. If older fights were marked, too, a client that always claims to be in the town could
// undo each defeat.
void fights::LeaveUnseen(server::Player& player)
{
    constexpr int64_t longest = 60; // seconds
    for (auto& [kind, fight] : player.Notes(open))
        if (player.Now() - values::LongIn(fight.as_object(), "at") <= longest)
            fight.as_object()["isUnseen"] = true;
}

// Checks first whether there are any marks, as this runs whenever somebody leaves the town, and changing the notes would copy them.
void fights::See(server::Player& player)
{
    if (std::ranges::none_of(std::as_const(player).Notes(open), [](const auto& fight) { return IsUnseen(fight.value().as_object()); }))
        return;
    for (auto& [kind, fight] : player.Notes(open))
        fight.as_object()["isUnseen"] = false;
}

std::optional<fights::Ended> fights::ForgetUnseen(server::Player& player, std::string_view kind)
{
    const json::object* fight = Find(player, kind);
    return fight && IsUnseen(*fight) ? Take(player, kind) : std::nullopt;
}
