#include "features/pvp/server/matches.h"

using server::Player;

namespace matches {

namespace {

json::value& Ends(Player& player, std::string_view kind)
{
    json::value& end = player.Notes("matches")[kind];
    if (!end.is_int64())
        end = int64_t(End::Unknown);
    return end;
}

/// Battle servers show their pass (see Local::AnswerHost). Players have none.
void RequireHost(const json::object& params)
{
    if (!params.contains("skipV"))
        throw server::Refusal("Only battle servers may tell that.");
}

json::object TakeResult(Player& player, const json::object& params)
{
    RequireHost(params);
    const std::string_view kind = params.at("kind").as_string();
    if (kind == duel || kind == rounds)
        Ends(player, kind) = int64_t(params.at("win").to_number<int64_t>() == 1 ? End::Won : End::Lost);
    if (params.at("best").to_number<int64_t>() == 1)
        player.Did("best of a team in " + std::string(kind));
    return {};
}

/// The battle server is no more. Whatever it hasn't decided is lost with it.
json::object TakeLoss(Player& player, const json::object& params)
{
    RequireHost(params);
    for (const char* kind : { duel, rounds }) {
        if (Of(player, kind) == End::Unknown)
            Ends(player, kind) = int64_t(End::Gone);
    }
    return {};
}

/// A player who comes back when the room is closed asks.
json::object Tell(Player& player, const json::object& params)
{
    const json::value* kind = params.if_contains("kind");
    const std::string_view asked = kind && kind->is_string() ? std::string_view(kind->get_string()) : "";
    return { { "end", int64_t(asked == duel || asked == rounds ? Of(player, asked) : End::Unknown) } };
}

const server::Answers answers { { "PK.fightOver", TakeResult }, { "PK.fightGone", TakeLoss }, { "PK.howEnded", Tell } };

}

void Begin(Player& player, std::string_view kind) { Ends(player, kind) = int64_t(End::Unknown); }
End Of(Player& player, std::string_view kind) { return End(Ends(player, kind).get_int64()); }

}
