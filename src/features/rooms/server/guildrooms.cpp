#include "servers/fights.h"
#include "servers/game.h"
#include "servers/matches.h"
#include "servers/roomguests.h"
#include "servers/speaker.h"

#include "core/globaldata.h"
#include "data/base/rows.h"
#include "data/tables/guild.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/utf8.h"

#include <numeric>

// Rooms in which members of a guild gather for the war, and what their battles are worth. The list is for the whole guild.

namespace {

using server::Player;

constexpr int64_t longest = 3600; // a room that nobody has touched for so long is gone

/// The rooms of the player's guild. Each guild has a list by itself, since a list is saved as a whole.
json::array& Rooms(Player& player)
{
    static json::array none;
    const int64_t gid = player.Has("gid");
    if (std::as_const(player).Shared("guildrooms", gid).empty()) // reading must not create a list
        return none;
    json::array& rooms = player.Shared("guildrooms", gid).at("list").as_array();
    for (size_t i = rooms.size(); i-- > 0;)
        if (player.Now() - rooms[i].at("datetime").to_number<int64_t>() > longest)
            rooms.erase(rooms.begin() + std::ptrdiff_t(i));
    return rooms;
}

void CheckGuild(const Player& player, const json::value& guild)
{
    if (player.Has("gid") < 1 || values::ParsedLong(guild) != player.Has("gid"))
        throw server::Refusal("You don't belong to that guild.");
}

json::value* Find(json::array& rooms, const json::object& params)
{
    const auto found = std::ranges::find_if(rooms, [&](const json::value& room) { return room.at("room_id") == params.at("room_id"); });
    return found == rooms.end() ? nullptr : &*found;
}

std::string LobbyOfFights() { return "GuildMatching" + GlobalData::I()->roomnetLobby(); }

/// Sends the residents in the team after its owner, into the room of the fight. As the owner's client names them, only those of the own
/// guild go.
void TakeAlong(Player& owner, const json::object& room, const Base_guild_fight& city)
{
    const std::string fight = fmt::format("(C0 = {0} OR C1 = {0}) AND C2 = {1}", owner.Uid(), city.id);
    const std::string own = values::TextForm(room.at("room_id")), lobby = server::LobbyOfGuild(owner.Has("gid"));
    const std::vector<std::string> team = values::Split(values::TextForm(room.at("uids")));
    for (const std::string& uid : team) {
        Player& member = owner.Other(values::ParseLong(uid));
        if (member.Has("gid") == owner.Has("gid"))
            server::GoToRoom(member, owner,
                { { .room = own, .lobby = lobby },
                    { .filter = fight,
                        .lobby = LobbyOfFights(),
                        .host = std::to_string(owner.Uid()),
                        .places = 2 * city.type + 2,
                        .patience = 60,
                        .team = team } });
    }
}

/// The residents who were called as opponents, by their ids. Each entry names the owner of the team that called, and the time until which
/// no other team can call them.
json::object& Calls(Player& player) { return values::AsObject(player.Shared("guildcalls")["residents"]); }

void ForgetCalls(Player& owner)
{
    json::object& calls = Calls(owner);
    for (auto call = calls.begin(); call != calls.end();)
        call = call->value().at("owner") == owner.Uid() ? calls.erase(call) : call + 1;
}

/// Whoever waits for another team, fights against it or sits in a room of the own guild can't come.
bool IsFree(Player& owner, Player& resident)
{
    const json::value* call = Calls(owner).if_contains(std::to_string(resident.Uid()));
    return (!call || call->at("until").to_number<int64_t>() < owner.Now())
        && std::ranges::none_of(
            Rooms(resident), [&](const json::value& room) { return values::NamesId(values::TextForm(room.at("uids")), resident.Uid()); });
}

/// Returns as many residents of one other guild as a team has, the nearest in power. When too few are free, others have called them, and
/// perhaps only to keep them: then they come to both.
std::vector<Player*> Rivals(Player& owner, size_t count, bool mustBeFree = true)
{
    const auto distance = [power = owner.Has("fight")](Player* each) { return std::abs(each->Has("fight") - power); };
    std::map<int64_t, std::vector<Player*>> guilds;
    for (Player& each : owner.Everybody())
        if (each.IsResident() && each.Has("gid") > 0 && each.Has("gid") != owner.Has("gid") && (!mustBeFree || IsFree(owner, each)))
            guilds[each.Has("gid")].push_back(&each);
    std::vector<Player*> best;
    int64_t least = 0;
    for (auto& [guild, members] : guilds) {
        if (members.size() < count)
            continue;
        std::ranges::sort(members, {}, distance);
        members.resize(count);
        const int64_t sum = std::transform_reduce(members.begin(), members.end(), int64_t(0), std::plus(), distance);
        if (best.empty() || sum < least) {
            best = members;
            least = sum;
        }
    }
    return best.empty() && mustBeFree ? Rivals(owner, count, false) : best;
}

/// Sends residents of another guild as opponents. They wait a little, so that players can come first.
void CallRivals(Player& owner, const Base_guild_fight& city)
{
    constexpr int32_t playersFirst = 12, untilOwnerSearches = 900;
    int32_t leader = 0;
    ForgetCalls(owner);
    const std::vector<Player*> rivals = Rivals(owner, size_t(city.type));
    std::vector<std::string> team;
    std::ranges::transform(rivals, std::back_inserter(team), [](const Player* rival) { return std::to_string(rival->Uid()); });
    for (Player* rival : rivals) {
        Calls(owner)[std::to_string(rival->Uid())] = { { "owner", owner.Uid() }, { "until", owner.Now() + untilOwnerSearches } };
        const std::string place = leader == 0 ? "(C1 = 0 OR C1 = -1)" : fmt::format("C1 = {}", leader); // -1 keeps the place for residents
        server::GoToRoom(*rival, owner,
            { { .filter = fmt::format("C0 = {} AND {} AND C2 = {}", owner.Uid(), place, city.id),
                .lobby = LobbyOfFights(),
                .host = std::to_string(owner.Uid()),
                .places = 2 * city.type + 2,
                .hesitation = leader == 0 ? playersFirst : 1,
                .patience = untilOwnerSearches,
                .team = team } });
        leader = leader == 0 ? rival->Uid() : leader;
    }
}

/// Returns whether the player who leads the room is online and still in the guild.
bool IsLed(Player& player, const json::value& room)
{
    const server::Players all = player.Everybody();
    return std::ranges::any_of(all, [&](const Player& each) {
        return each.IsHere() && each.Uid() == values::LongIn(room.as_object(), "by") && each.Has("gid") == player.Has("gid");
    });
}

/// Returns whether the player may change a room's entry: its opener, those who sit in it, and anybody once its leader has gone. Otherwise a
/// cheat could take all rooms off the list.
bool MayTellOf(Player& player, const json::value& room)
{
    return values::LongIn(room.as_object(), "opener") == player.Uid() || values::NamesId(values::TextForm(room.at("uids")), player.Uid())
        || !IsLed(player, room);
}

/// Takes rooms off the list. Their entries are deleted only for their opener: anybody else could enter the room again and be its opener
/// then.
template <class Which>
void TakeOff(Player& player, Which which)
{
    json::array& rooms = Rooms(player);
    for (size_t i = rooms.size(); i-- > 0;) {
        json::object& room = rooms[i].as_object();
        if (!which(room))
            continue;
        room["by"] = 0;
        room["uids"] = "";
        if (values::LongIn(room, "opener") == player.Uid())
            rooms.erase(rooms.begin() + std::ptrdiff_t(i));
    }
}

/// Takes all rooms that the player led before off the list, so that a cheat can't fill it. If others still sit in one, its new leader
/// enters it again.
void LeaveEarlier(Player& player, const json::value& now = "")
{
    TakeOff(player, [&](const json::object& room) {
        const int64_t by = values::LongIn(room, "by");
        const bool isOwn = by == player.Uid() || (by == 0 && values::LongIn(room, "opener") == player.Uid());
        return isOwn && room.at("room_id") != now;
    });
}

/// Whoever starts the game anew, or is about to leave the guild, sits in no room.
const server::Watch started("Main.test", [](Player& player, const server::Deed&) { LeaveEarlier(player); });
const server::Watch leaving("guild changes", [](Player& player, const server::Deed&) { LeaveEarlier(player); });
const server::Watch dissolved("dissolve guild", [](Player& player, const server::Deed& deed) {
    if (!std::as_const(player).Shared("guildrooms", deed.id).empty()) // most never had any
        player.Shared("guildrooms", deed.id).clear();
});

/// Returns the players' names as the game server knows them. A client could send others.
std::string NamesOf(const Player& player, const std::string& uids)
{
    std::vector<std::string> names;
    for (const std::string& uid : values::Split(uids))
        names.push_back(values::Widened(values::TextForm(player.Other(values::ParseLong(uid)).All().at("user").at("name")), ","));
    return values::Join(names);
}

/// Adds a room to the list or updates its entry. Sent by the player who leads the room and sits in it.
json::object Set(Player& player, const json::object& params)
{
    CheckGuild(player, params.at("gid"));
    constexpr size_t largest = 3; // players in a team; a longer list would load as many players from the disk
    const std::string uids = values::TextForm(params.at("uids"));
    if (!values::NamesId(uids, player.Uid()) || values::Split(uids).size() > largest)
        throw server::Refusal("You don't sit in that room.");
    if (values::ParsedInt(params.at("city")) != values::ParsedInt(player.Record("user_guild_fight_period")["city"]))
        throw server::Refusal("Nobody fights for that city today.");
    json::object room;
    for (const char* key : { "room_id", "gid", "city", "uids", "roleids", "icons", "lvs", "names", "fights", "status" })
        room[key] = params.at(key);
    room["names"] = NamesOf(player, uids);
    room["datetime"] = player.Now();
    room["by"] = player.Uid();
    if (const auto city = Rows<Base_guild_fight>().Find(values::ParsedInt(room.at("city")))) {
        TakeAlong(player, room, *city);
        if (std::ssize(values::Split(values::TextForm(room.at("uids")))) >= city->type)
            CallRivals(player, *city);
    }
    if (const json::value* known = Find(Rooms(player), params); known && !MayTellOf(player, *known))
        return { { "ok", 1 } };
    LeaveEarlier(player, room["room_id"]);
    if (json::value* known = Find(Rooms(player), params)) {
        room["id"] = known->at("id");
        room["opener"] = values::LongIn(known->as_object(), "opener");
        *known = std::move(room);
    } else {
        room["opener"] = player.Uid();
        json::object& all = player.Shared("guildrooms");
        all.erase("list"); // earlier versions kept those of all guilds together
        json::value& last = all["last"];
        last = last.is_int64() ? last.get_int64() + 1 : int64_t(1);
        room["id"] = last;
        values::AsList(player.Shared("guildrooms", player.Has("gid"))["list"]).push_back(std::move(room));
    }
    return { { "ok", 1 } };
}

json::object Get(Player& player, const json::object& params)
{
    CheckGuild(player, params.at("gid"));
    json::array rooms;
    for (const json::value& room : Rooms(player))
        if (room.at("city") == params.at("city") && IsLed(player, room))
            rooms.push_back(room);
    return { { "user_guild_fight_room_list", rooms } };
}

/// Takes a room off the list. Each player of a team sends this after its battle, even one who had to leave the guild meanwhile.
json::object Delete(Player& player, const json::object& params)
{
    if (const json::value* known = Find(Rooms(player), params)) {
        if (MayTellOf(player, *known))
            TakeOff(player, [&](const json::object& room) { return room.at("room_id") == params.at("room_id"); });
        ForgetCalls(player);
    }
    return { { "ok", 1 } };
}

/// A line of the world's chat, which leads into the room. Only the guild sees it: others would land in a team against their own.
json::object Invite(Player& player, const json::object& params)
{
    constexpr int32_t guildFight = 6; // the code of such lines
    if (player.Has("gid") < 1)
        throw server::Refusal("Join a guild first.");
    server::RefuseFlood(player, server::GuildOf(player));
    for (Player& each : player.Everybody())
        if (&each != &player && each.IsHere() && each.Has("gid") == player.Has("gid"))
            each.Push("sig_boUser",
                { { "name", server::Speaker(player) }, { "msg", each.Say({ "Our guild needs you in the war!", "公会战需要你的支援！" }) },
                    { "jump", guildFight }, { "prote", params.at("prote") }, { "uid", player.Uid() }, { "sigType", "Chat" },
                    { "ChatType", "worldChat" } });
    return { { "ok", 1 } };
}

/// Counts a new battle. Refuses it if it is for another city than this evening's, outside of its hour, or one too many.
void CheckEvening(Player& player, const json::value& city)
{
    constexpr int64_t late = 120, most = 30; // seconds after the end, for teams that met in the last minute; battles in an evening
    const json::object evening = player.Record("user_guild_fight_period");
    if (city != evening.at("city") || player.Now() < values::LongIn(evening, "fight_stime")
        || player.Now() > values::LongIn(evening, "fight_etime") + late)
        throw server::Refusal(server::Say({ "Nobody fights for that city now.", "现在不是该城市的争夺时间。" }));
    json::object& notes = player.Notes("guildrooms");
    if (std::exchange(notes["evening"], evening.at("id")) != evening.at("id"))
        notes["battles"] = 0;
    const int64_t battles = values::LongIn(notes, "battles") + 1;
    notes["battles"] = battles;
    if (battles > most)
        throw server::Refusal("No battles are left this evening.");
}

/// Returns whether the player has begun a battle this evening that hasn't been counted yet.
bool IsOpen(Player& player)
{
    return !fights::Open(player, matches::war).is_null()
        && player.Notes("guildrooms")["evening"] == player.Record("user_guild_fight_period")["id"];
}

struct Result {
    int64_t score = 0;
    std::string prize;
};

/// Counts the battle for the guild. The prize is the player's, and the best of each side gets twice as much.
Result Count(Player& player, bool isWon)
{
    const json::value place = fights::Take(player, matches::war);
    const auto city = place.is_null() ? nullptr : Rows<Base_guild_fight>().Find(values::ParsedInt(place));
    if (!city)
        return {};
    const int64_t score = isWon ? city->win : city->lose;
    const int64_t share = matches::TeamOf(player, matches::war).isBest ? 2 : 1;
    ForgetCalls(player);
    player.Did("guild war", score, values::LongIn(player.Notes("guildrooms"), "gid")); // also if the player had to leave it meanwhile
    const int64_t gold = (isWon ? 3000 : 1000) * share, coins = (isWon ? 60 : 20) * share;
    return { score, fmt::format("gold:{},consCoin:{}", gold, coins) };
}

/// Gives the player's attempt back, as the battle server was lost.
json::object Forget(Player& player)
{
    fights::Take(player, matches::war);
    json::object& notes = player.Notes("guildrooms");
    notes["battles"] = std::max<int64_t>(0, values::LongIn(notes, "battles") - 1);
    ForgetCalls(player);
    return { { "ok", 1 } };
}

/// For whoever doesn't see the result, such as after closing the program. The battle counts for the guild all the same, and a letter brings
/// the prize.
void CloseUnseen(Player& player)
{
    const matches::End end = matches::Of(player, matches::war);
    if (!IsOpen(player) || end == matches::End::Unknown)
        return;
    if (end == matches::End::Gone) {
        Forget(player);
        return;
    }
    json::object& notes = player.Notes("guildrooms");
    const bool isWon = end == matches::End::Won && notes["gaveUp"] != json::value(true);
    const Result result = Count(player, isWon);
    notes["isTold"] = true;
    TakeOff(player, [&](const json::object& room) { // the team's own room has ended with its battle
        return room.at("by") == player.Uid() && values::LongIn(room, "status") == 1;
    });
    constexpr server::Words won { "Your team has won its battle. Points for your guild: {}", "你的队伍赢得了战斗。公会获得积分：{}" };
    constexpr server::Words lost { "Your team has lost its battle. Points for your guild: {}", "你的队伍输掉了战斗。公会获得积分：{}" };
    player.Mail({ "The guild war", "公会战" }, isWon ? won : lost, result.prize, result.score);
}

/// Counts the battle at once for players who are offline, as the guild needs the points this evening.
const server::Watch over("PK.fightOver", [](Player& player, const server::Deed&) {
    if (!player.IsHere())
        CloseUnseen(player);
});
const matches::WhenLeft left(matches::war, CloseUnseen);

json::object Start(Player& player, const json::object& params)
{
    CloseUnseen(player);
    CheckGuild(player, params.at("gid1"));
    CheckEvening(player, params.at("city"));
    json::object& notes = player.Notes("guildrooms");
    notes["gid"] = player.Has("gid");
    notes["gaveUp"] = false;
    notes["isTold"] = false;
    matches::Begin(player, matches::war, params, params.at("city"));
    return { { "ok", 1 }, { "FT", 1 } };
}

/// Only the battle server knows who has won, and whether there was a battle at all. Whoever gives up has lost, but is told after the end.
json::object End(Player& player, const json::object& params)
{
    if (std::exchange(player.Notes("guildrooms")["isTold"], false) == json::value(true))
        return { { "ok", 1 } }; // the line was broken when it ended
    if (!IsOpen(player))
        throw server::Refusal("There was no battle.");
    const matches::End end = matches::Of(player, matches::war);
    if (end == matches::End::Gone)
        return Forget(player);
    if (end != matches::End::Unknown) {
        const Result result = Count(player, end == matches::End::Won);
        return { { "ok", 1 }, { "score", result.score }, { "addWards", player.Give(result.prize) } };
    }
    matches::Leave(player, matches::war);
    player.Notes("guildrooms")["gaveUp"] = values::ParsedInt(params.at("win")) != 1;
    return { { "ok", 1 } };
}

const server::Answers answers {
    { "GuildFight.getRoom", "gid number, city number", Get },
    { "GuildFight.setRoom",
        "room_id text, gid number, city number, uids ids, roleids text, icons text 300, lvs text, names text 300, fights text, status 0-1",
        Set },
    { "GuildFight.upRoom",
        "room_id text, gid number, city number, uids ids, roleids text, icons text 300, lvs text, names text 300, fights text, status 0-1",
        Set },
    { "GuildFight.delRoom", "room_id text", Delete },
    { "GuildFight.inviteOther", "prote text 300", Invite },
    { "GuildFight.startFight", "gid1 number, city number, unique_code? text 128", Start },
    { "GuildFight.endFight", "win 0-2", End },
};

}
