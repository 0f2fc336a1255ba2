#include "servers/matches.h"

#include "platform/values/members.h"
#include "servers/fights.h"

#include <algorithm>

using server::Player;

namespace matches {

namespace {

/// Returns the room that a player's request names, or the battle that a battle server's request is about (see Local::AnswerBattleServer).
std::string RoomOf(const json::object& request)
{
    const json::value* room = request.if_contains("unique_code");
    return room && room->is_string() ? std::string(room->get_string()) : "";
}

using Count = std::function<void(Player&, const LeftDuel&)>;

/// The callbacks of WhenDuelLeft by the kind of the duel.
std::map<std::string, Count, std::less<>>& Counting()
{
    static std::map<std::string, Count, std::less<>> all;
    return all;
}

/// Returns the battles of a player's earlier matches of that kind. They are stored so that each match counts only once, however late its
/// battle server reports the end.
json::array& Earlier(Player& player, std::string_view kind) { return values::AsList(player.Notes("earlier matches")[kind]); }

bool IsEarlier(Player& player, std::string_view kind, const std::string& room)
{
    const json::array& rooms = Earlier(player, kind);
    return std::ranges::find(rooms, json::value(room)) != rooms.end();
}

/// Adds a battle to the player's earlier matches of that kind, of which only the latest are kept.
void NoteEarlier(Player& player, std::string_view kind, const std::string& room)
{
    constexpr size_t most = 8;
    if (room.empty() || IsEarlier(player, kind, room))
        return;
    json::array& rooms = Earlier(player, kind); // not earlier, as each search for a key may move the lists in memory
    rooms.emplace_back(room);
    if (rooms.size() > most)
        rooms.erase(rooms.begin());
}

/// Refuses requests that don't come from a battle server. Only these contain a pass, "skipV" (see Local::AnswerBattleServer).
void RequireBattleServer(const json::object& params)
{
    if (!params.contains("skipV"))
        throw server::Refusal({ "Only battle servers may tell that.", "只有战斗服务器可以发送该请求" });
}

/// The notes of a player's last matches by their kind: the battle (`room`), its end if that is known, and what the battle server reported
/// with it.
constexpr auto last = "last matches";

/// Returns the player's last match of that kind, or null.
json::object* Find(Player& player, std::string_view kind)
{
    json::value* match = player.Notes(last).if_contains(kind);
    return match ? &match->as_object() : nullptr;
}
const json::object* Find(const Player& player, std::string_view kind)
{
    const json::value* match = player.Notes(last).if_contains(kind);
    return match ? &match->as_object() : nullptr;
}

/// Returns the end of a match that was noted so far.
End NotedEnd(const json::object& match) { return End(match.at("end").to_number<int64_t>()); }

/// Returns the match that a battle server reports about, or null if the player has left it and begun another one.
json::object* Told(Player& player, std::string_view kind, const std::string& room)
{
    json::object* match = Find(player, kind);
    return match && !room.empty() && match->at("room") == json::value(room) ? match : nullptr;
}

/// Stores the result that a battle server has reported.
void NoteResult(json::object& match, const json::object& params)
{
    match["end"] = int64_t(params.at("win").to_number<int64_t>() == 1 ? End::Won : End::Lost);
    match["best"] = params.at("best");
    for (const char* told : { "others", "power", "enemyPower", "opponent", "boss" })
        match[told] = values::LongIn(params, told);
}

/// Returns what the battle server reported about the player's team in this match, which may be null.
Team TeamIn(const json::object* match)
{
    const auto told = [match](const char* name) { return match ? values::LongIn(*match, name) : 0; };
    return { told("others"), told("best") == 1, told("power"), told("enemyPower"), told("boss") };
}

/// Returns another player who took part in this match, or null if none is known, such as after a match against a robot.
const Player* OtherIn(Player& player, std::string_view kind, const json::object* match)
{
    const std::string room = match ? values::TextIn(*match, "room") : "";
    if (room.empty())
        return nullptr;
    if (const int64_t told = values::LongIn(*match, "opponent"); told > 0)
        return player.Knows(told) ? &player.Other(told) : nullptr; // the other player's data may be lost by now
    for (const Player& each : player.Everybody()) {
        const json::object* theirs = Find(each, kind);
        if (&each != &player && !each.IsResident() && theirs && theirs->at("room") == json::value(room))
            return &each;
    }
    return nullptr;
}

/// Counts a duel as lost that a player has left after an opponent was found, but before it began in the player's client. The player may
/// fight in another one by now, such as against a robot.
void CountMissed(Player& player, std::string_view kind, const json::object& params)
{
    const auto count = Counting().find(kind); // only duels are lost by leaving them so early
    const std::string room = RoomOf(params);
    if (count == Counting().end() || room.empty() || IsEarlier(player, kind, room) || player.IsResident() || params.at("win") == 1)
        return;
    json::object match { { "room", room } };
    NoteResult(match, params);
    count->second(player, { { .isWon = false }, TeamIn(&match), OtherIn(player, kind, &match) });
    NoteEarlier(player, kind, room);
}

/// Notes the result of a match that its battle server reports. Only the first end that is noted counts: a report may come again, and
/// `Begin` may have found that the battle was counted already.
json::object TakeResult(Player& player, const json::object& params)
{
    RequireBattleServer(params);
    const std::string_view kind = params.at("kind").as_string();
    json::object* match = Told(player, kind, RoomOf(params));
    if (!match)
        CountMissed(player, kind, params);
    else if (NotedEnd(*match) == End::Unknown)
        NoteResult(*match, params);
    return {};
}

/// Called when a battle server has ended. A match that it hasn't decided ends without a result.
json::object TakeGone(Player& player, const json::object& params)
{
    RequireBattleServer(params);
    for (const char* kind : { duel, rounds, boss, war }) {
        json::object* match = Told(player, kind, RoomOf(params));
        // Stored, although `Of` would find it out: if a new room got the name of this one while the battle server's process is still
        // ending, the battle would seem to go on again.
        if (match && NotedEnd(*match) == End::Unknown)
            (*match)["end"] = int64_t(End::Gone);
    }
    return {};
}

/// Tells a player who comes back to a closed room how the match has ended. If it still goes on, the player won't see its end.
json::object Tell(Player& player, const json::object& params)
{
    const json::value* kind = params.if_contains("kind");
    const std::string_view asked = kind && kind->is_string() ? std::string_view(kind->get_string()) : "";
    if (GoesOn(player, asked))
        Leave(player, asked);
    return { { "end", int64_t(Of(player, asked)) } };
}

const server::Answers answers {
    { "PK.fightOver",
        "skipV text 200, unique_code? text 128, kind text, win 0-2, best 0-1, others? 0-15, power? number, enemyPower? number, "
        "opponent? number, boss? number",
        TakeResult },
    { "PK.fightGone", "skipV text 200, unique_code? text 128", TakeGone }, { "PK.howEnded", "kind? text", Tell }
};

}

void Begin(Player& player, std::string_view kind, const json::object& request, json::value what)
{
    fights::Begin(player, kind, std::move(what));
    const std::string room = RoomOf(request), battle = room.empty() ? "" : player.BattleIn(room);
    const std::string name = battle.empty() ? room : battle;
    if (const json::object* earlier = Find(player, kind); earlier && earlier->at("room") != json::value(name))
        NoteEarlier(player, kind, values::TextIn(*earlier, "room"));
    // the battle is over, or has already been counted
    const bool isOver = (battle.empty() && !room.empty()) || IsEarlier(player, kind, name);
    player.Notes(last)[kind] = { { "room", name }, { "end", int64_t(isOver ? End::Gone : End::Unknown) } };
}

End Of(const Player& player, std::string_view kind)
{
    const json::object* match = Find(player, kind);
    const End end = match ? NotedEnd(*match) : End::Unknown;
    // Only a match with a battle server can end without a result. Whoever leaves one against a robot has lost.
    return end == End::Unknown && IsInRoom(player, kind) && !player.GoesOn(values::TextIn(*match, "room")) ? End::Gone : end;
}

bool IsInRoom(const Player& player, std::string_view kind)
{
    const json::object* match = Find(player, kind);
    return match && match->at("room") != json::value("");
}

bool GoesOn(const Player& player, std::string_view kind) { return IsInRoom(player, kind) && Of(player, kind) == End::Unknown; }

Team TeamOf(const Player& player, std::string_view kind) { return TeamIn(Find(player, kind)); }

void Leave(Player& player, std::string_view kind)
{
    if (json::object* match = Find(player, kind))
        (*match)["isLeft"] = true;
}

bool LeaveIfEarly(Player& player, std::string_view kind, const json::value& win)
{
    const bool isTooEarly = win == 1 && GoesOn(player, kind);
    if (isTooEarly)
        Leave(player, kind);
    return isTooEarly;
}

/// Ends a match, and returns its result, or nullopt if it doesn't count. `isWon` is used if the battle server hasn't reported a result.
static std::optional<Result> EndAs(Player& player, std::string_view kind, bool isWon)
{
    const End end = Of(player, kind);
    const auto fight = fights::Take(player, kind);
    if (!fight || end == End::Gone)
        return std::nullopt;
    return Result { end == End::Unknown ? isWon : end == End::Won, fight->isOfToday };
}

std::optional<Result> EndWithReport(Player& player, std::string_view kind, const json::value& win)
{
    const bool counts = !fights::Open(player, kind).is_null() && !LeaveIfEarly(player, kind, win);
    return counts ? EndAs(player, kind, win == 1) : std::nullopt;
}

void EndLeftDuel(Player& player, std::string_view kind)
{
    // A match against the computer that the player never saw doesn't count. One against other players does.
    if (!IsInRoom(player, kind) && fights::ForgetUnseen(player, kind))
        return;
    if (const std::optional result = EndAs(player, kind, /*isWon=*/false))
        Counting().find(kind)->second(player, { *result, TeamOf(player, kind), OtherIn(player, kind, Find(player, kind)) });
}

WhenLeft::WhenLeft(std::string_view kind, std::function<void(Player&)> close)
{
    const auto hear = [kind, close = std::move(close)](Player& player, const server::Deed& deed) {
        if (deed.name == "Main.test")
            Leave(player, kind);
        json::object* match = Find(player, kind);
        json::value* isLeft = match ? match->if_contains("isLeft") : nullptr;
        if (!isLeft || !isLeft->as_bool() || GoesOn(player, kind))
            return;
        *isLeft = false;
        close(player);
    };
    for (const char* news : { "Main.test", "PK.fightOver", "PK.fightGone" })
        server::Watch(news, hear);
}

/// Registers how duels of that kind count whose result the player doesn't see.
WhenDuelLeft::WhenDuelLeft(std::string_view kind, Count count)
    : WhenLeft(kind, [kind](Player& player) { EndLeftDuel(player, kind); })
{
    Counting()[std::string(kind)] = std::move(count);
}

}
