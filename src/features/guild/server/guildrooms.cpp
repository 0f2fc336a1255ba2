#include "platform/values/numbers.h"
#include "servers/fights.h"
#include "servers/game.h"
#include "servers/matches.h"
#include "servers/roomguests.h"
#include "servers/speaker.h"

#include "core/globaldata.h"
#include "data/base/rows.h"
#include "data/guild/rows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/utf8.h"

#include <numeric>

// The list of rooms in which members of a guild gather for the guild war, and the points that their battles bring. All members see the same
// list.

namespace {

using server::Player;

constexpr int64_t longest = 3600; // in seconds; a room whose entry hasn't changed for so long is removed from the list

/// Returns the rooms of the player's guild, without outdated ones. Each guild has its own list, since a list is saved as a whole.
json::array& Rooms(Player& player)
{
    static json::array none;
    const int64_t gid = player.Has("gid");
    if (std::as_const(player).Shared("guildrooms", gid).empty()) // Reading must not create a list.
        return none;
    json::array& rooms = player.Shared("guildrooms", gid).at("list").as_array();
    values::EraseIf(rooms, [&](const json::value& room) { return player.Now() - room.at("datetime").to_number<int64_t>() > longest; });
    return rooms;
}

void CheckGuild(const Player& player, const json::value& guild)
{
    if (player.Has("gid") < 1 || values::ParsedLong(guild) != player.Has("gid"))
        throw server::Refusal({ "You don't belong to that guild.", "你不是该公会成员" });
}

json::value* Find(json::array& rooms, const json::object& params)
{
    const auto found = std::ranges::find_if(rooms, [&](const json::value& room) { return room.at("room_id") == params.at("room_id"); });
    return found == rooms.end() ? nullptr : &*found;
}

std::string LobbyOfFights() { return "GuildMatching" + GlobalData::I()->roomnetLobby(); }

/// Sends the residents (players simulated by the server) who belong to the owner's team into the room of the battle. Since the owner's
/// client names them, residents of other guilds are left out.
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

/// Returns the residents who were called as opponents, by their ids. Each entry contains the owner of the team that called the resident,
/// and the time until which no other team can call the same one.
json::object& Calls(Player& player) { return values::AsObject(player.Shared("guildcalls")["residents"]); }

/// Frees the residents whom the owner's team has called as opponents.
void ForgetCalls(Player& owner)
{
    json::object& calls = Calls(owner);
    for (auto call = calls.begin(); call != calls.end();)
        call = call->value().at("owner") == owner.Uid() ? calls.erase(call) : call + 1;
}

/// Returns whether the owner's team can call this resident as an opponent. That isn't possible while the resident is reserved for another
/// team, fights against one, or sits in a room of its own guild.
bool IsFree(Player& owner, Player& resident)
{
    const json::value* call = Calls(owner).if_contains(std::to_string(resident.Uid()));
    return (!call || call->at("until").to_number<int64_t>() < owner.Now())
        && std::ranges::none_of(
            Rooms(resident), [&](const json::value& room) { return values::NamesId(values::TextForm(room.at("uids")), resident.Uid()); });
}

/// Returns `count` residents who all belong to the same other guild, with the power nearest to the owner's. When too few are free, reserved
/// ones are called as well: otherwise a cheat could reserve them all.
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
    return best.empty() && mustBeFree ? Rivals(owner, count, /*mustBeFree=*/false) : best;
}

/// Sends residents of another guild into the battle's room as opponents. They wait for some seconds first, so that real players can take
/// the places.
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
        // -1 reserves the place for residents
        const std::string place = leader == 0 ? "(C1 = 0 OR C1 = -1)" : fmt::format("C1 = {}", leader);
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

/// Returns whether the player who leads the room is online and still belongs to the guild.
bool IsLed(Player& player, const json::value& room)
{
    const server::Players all = player.Everybody();
    return std::ranges::any_of(all, [&](const Player& each) {
        return each.IsHere() && each.Uid() == values::LongIn(room.as_object(), "by") && each.Has("gid") == player.Has("gid");
    });
}

/// Returns whether the player may change or remove a room's entry: the player who opened it, its members, and everybody once its leader has
/// gone. Without this check, a cheat could remove all rooms from the list.
bool MayTellOf(Player& player, const json::value& room)
{
    return values::LongIn(room.as_object(), "opener") == player.Uid() || values::NamesId(values::TextForm(room.at("uids")), player.Uid())
        || !IsLed(player, room);
}

/// Takes the rooms for which `which` returns true off the list. Only the request of a room's opener deletes its entry; others just empty
/// it, since somebody else could otherwise add the room again and count as its opener.
template <class Which>
void TakeOff(Player& player, Which which)
{
    json::array& rooms = Rooms(player);
    for (size_t i = rooms.size(); i-- > 0;) { // from the back, as entries are erased
        json::object& room = rooms[i].as_object();
        if (!which(room))
            continue;
        room["by"] = 0;
        room["uids"] = "";
        if (values::LongIn(room, "opener") == player.Uid())
            rooms.erase(rooms.begin() + std::ptrdiff_t(i));
    }
}

/// Removes all rooms that the player led before from the list, so that a cheat can't fill it. If others still sit in one of them, its new
/// leader adds it again.
void LeaveEarlier(Player& player, const json::value& now = "")
{
    TakeOff(player, [&](const json::object& room) {
        const int64_t by = values::LongIn(room, "by");
        // `by` is 0 in an entry that was taken off the list, but waits for its opener.
        const bool isOwn = by == player.Uid() || (by == 0 && values::LongIn(room, "opener") == player.Uid());
        return isOwn && room.at("room_id") != now;
    });
}

/// A player who restarts the game or is about to leave the guild can't be in a room any more.
const server::Watch started("Main.test", [](Player& player, const server::Deed&) { LeaveEarlier(player); });
const server::Watch leaving("guild changes", [](Player& player, const server::Deed&) { LeaveEarlier(player); });
const server::Watch dissolved("dissolve guild", [](Player& player, const server::Deed& deed) {
    if (!std::as_const(player).Shared("guildrooms", deed.id).empty()) // Most guilds never had a list.
        player.Shared("guildrooms", deed.id).clear();
});

/// Returns the names of these players from the game server's own records, since the client could send wrong ones.
std::string NamesOf(const Player& player, const std::string& uids)
{
    std::vector<std::string> names;
    for (const std::string& uid : values::Split(uids))
        names.push_back(values::Widened(values::TextForm(player.Other(values::ParseLong(uid)).All().at("user").at("name")), ","));
    return values::Join(names);
}

/// Adds a room to the list or updates its entry. The client sends this request when its player leads the room. Also sends the residents of
/// the team into the room of the battle and, once the team is complete, others as opponents.
json::object Set(Player& player, const json::object& params)
{
    CheckGuild(player, params.at("gid"));
    // The number of players in a team; a longer list would make the server load that many players from the disk.
    constexpr size_t largest = 3;
    const std::string uids = values::TextForm(params.at("uids"));
    if (!values::NamesId(uids, player.Uid()) || values::Split(uids).size() > largest)
        throw server::Refusal({ "You aren't in that room.", "你不在该房间中" });
    if (values::ParsedInt(params.at("city")) != values::ParsedInt(player.Record("user_guild_fight_period")["city"]))
        throw server::Refusal({ "Nobody fights for that city today.", "今日没有公会争夺该城池" });
    json::object room;
    for (const char* key : { "room_id", "gid", "city", "uids", "roleids", "icons", "lvs", "names", "fights", "status" })
        room[key] = params.at(key);
    room["names"] = NamesOf(player, uids);
    room["datetime"] = player.Now();
    room["by"] = player.Uid();
    // Residents are sent even if the player may not change the entry, as a new leader may not be listed there yet. `RoomGuests` checks whom
    // they follow.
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
        all.erase("list"); // Versions before 2026-12-29 stored the rooms of all guilds in this list.
        json::value& last = all["last"];
        last = last.is_int64() ? last.get_int64() + 1 : int64_t(1);
        room["id"] = last;
        values::AsList(player.Shared("guildrooms", player.Has("gid"))["list"]).push_back(std::move(room));
    }
    return { { "ok", 1 } };
}

/// Returns whether the player has begun a battle this evening whose result hasn't been counted yet.
bool IsOpen(Player& player)
{
    return !fights::Open(player, matches::war).is_null()
        && player.Notes("guildrooms")["evening"] == player.Record("user_guild_fight_period")["id"];
}

/// Returns the guild's rooms for a city, without those whose leader is offline. A player whose program has closed during a battle doesn't
/// get the room of the own team either: it is empty, and the list forgets it after the battle.
json::object Get(Player& player, const json::object& params)
{
    CheckGuild(player, params.at("gid"));
    const bool isFighting = IsOpen(player);
    const auto isOwn = [&player](const json::value& room) { return values::NamesId(values::TextForm(room.at("uids")), player.Uid()); };
    json::array rooms;
    for (const json::value& room : Rooms(player))
        if (room.at("city") == params.at("city") && IsLed(player, room) && !(isFighting && isOwn(room)))
            rooms.push_back(room);
    return { { "user_guild_fight_room_list", rooms } };
}

/// Removes a room from the list. The client of each team member sends this request after the battle, even if the member had to leave the
/// guild meanwhile.
json::object Delete(Player& player, const json::object& params)
{
    if (const json::value* known = Find(Rooms(player), params)) {
        if (MayTellOf(player, *known))
            TakeOff(player, [&](const json::object& room) { return room.at("room_id") == params.at("room_id"); });
        ForgetCalls(player);
    }
    return { { "ok", 1 } };
}

/// Sends an invitation as a line of the world chat; a tap on it leads into the room. Only members of the guild get it, since others would
/// join a team that fights against their own guild. Residents, who don't read the chat, come into the room by themselves.
json::object Invite(Player& player, const json::object& params)
{
    constexpr int32_t guildFight = 6; // the chat's code for invitations to the guild war
    if (player.Has("gid") < 1)
        throw server::Refusal({ "Join a guild first.", "请先加入公会" });
    server::RefuseFlood(player, server::GuildOf(player));
    server::Players guild = player.Everybody();
    std::erase_if(guild, [gid = player.Has("gid")](const Player& each) { return each.Has("gid") != gid; });
    server::CallInChat(player, guild, guildFight, params.at("prote"),
        [](const Player& reader) { return reader.Say({ "Our guild needs you in the war!", "公会战需要你的支援！" }); });
    const std::string invitation = values::TextForm(params.at("prote")); // The room's name is its last part.
    server::AnswerCall(player, std::move(guild),
        { .room = invitation.substr(invitation.rfind(',') + 1), .lobby = server::LobbyOfGuild(player.Has("gid")) });
    return { { "ok", 1 } };
}

/// Counts the start of a battle. Refuses it if the battle is for another city than tonight's, outside of the guild war's hour, or one too
/// many.
void CheckEvening(Player& player, const json::value& city)
{
    // `late`: seconds after the end of the hour in which battles may still begin, for teams that met in the last minute. `most`: battles
    // that a player may fight in an evening.
    constexpr int64_t late = 120, most = 30;
    const json::object evening = player.Record("user_guild_fight_period");
    if (city != evening.at("city") || player.Now() < values::LongIn(evening, "fight_stime")
        || player.Now() > values::LongIn(evening, "fight_etime") + late)
        throw server::Refusal({ "Nobody fights for that city now.", "现在不是该城池的争夺时间" });
    json::object& notes = player.Notes("guildrooms");
    if (std::exchange(notes["evening"], evening.at("id")) != evening.at("id"))
        notes["battles"] = 0;
    const int64_t battles = values::LongIn(notes, "battles") + 1;
    notes["battles"] = battles;
    if (battles > most)
        throw server::Refusal({ "No battles are left this evening.", "今晚的挑战次数已用完" });
}

struct Result {
    int64_t score = 0;
    std::string prize;
};

/// Counts the result of the battle for the guild, and returns the player's prize. The best player of each team gets twice as much.
Result Count(Player& player, bool isWon)
{
    const auto fight = fights::Take(player, matches::war);
    const auto city = fight ? Rows<Base_guild_fight>().Find(values::ParsedInt(fight->what)) : nullptr;
    if (!city)
        return {};
    const int64_t score = isWon ? city->win : city->lose;
    const int64_t share = matches::TeamOf(player, matches::war).isBest ? 2 : 1;
    ForgetCalls(player);
    // Counted for the guild for which the player fought, even if the player had to leave it meanwhile.
    player.Did("guild war", score, values::LongIn(player.Notes("guildrooms"), "gid"));
    const int64_t gold = (isWon ? 3000 : 1000) * share, coins = (isWon ? 60 : 20) * share;
    return { score, fmt::format("gold:{},consCoin:{}", gold, coins) };
}

/// Gives the attempt back to the player after the battle server was lost.
json::object Forget(Player& player)
{
    fights::Take(player, matches::war);
    json::object& notes = player.Notes("guildrooms");
    notes["battles"] = std::max<int64_t>(0, values::LongIn(notes, "battles") - 1);
    ForgetCalls(player);
    return { { "ok", 1 } };
}

/// Counts a battle whose result the player hasn't seen, for example because the client was closed. The guild gets its points, and the
/// player gets the prize by mail.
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
    notes["isTold"] = true; // so that End() gives no second prize
    TakeOff(player, [&](const json::object& room) { // The room of the player's team ends with its battle.
        return room.at("by") == player.Uid() && values::LongIn(room, "status") == 1;
    });
    constexpr server::Words won { "Your team has won its battle. Points for your guild: {}", "你的队伍赢得了战斗。公会获得积分：{}" };
    constexpr server::Words lost { "Your team has lost its battle. Points for your guild: {}", "你的队伍输掉了战斗。公会获得积分：{}" };
    player.Mail({ "The guild war", "公会战" }, isWon ? won : lost, result.prize, result.score);
}

/// Counts the battle of a player who is offline at once, since the guild needs the points this evening.
const server::Watch over("PK.fightOver", [](Player& player, const server::Deed&) {
    if (!player.IsHere())
        CloseUnseen(player);
});
/// Counts the battle of a player who has lost the connection to its room for good, and looks at the map of the war again.
const server::Watch back("GuildFight.init", [](Player& player, const server::Deed&) { CloseUnseen(player); });
/// Calls CloseUnseen for a battle whose result the player doesn't see.
const matches::WhenLeft left(matches::war, CloseUnseen);

/// Handles the request to start a fight of the guild war, and begins to watch for its result.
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
    return { { "ok", 1 }, { "FT", 1 } }; // "FT": the fight's number, which the client sends back
}

/// The client's request for the result of its battle. Only the battle server knows who has won, and whether there was a battle at all. A
/// player who gives up has lost, but gets the answer only after the battle's end.
json::object End(Player& player, const json::object& params)
{
    if (std::exchange(player.Notes("guildrooms")["isTold"], false) == json::value(true))
        return { { "ok", 1 } }; // The player has got the result by mail, see CloseUnseen.
    if (!IsOpen(player))
        throw server::Refusal({ "There was no battle.", "没有进行中的战斗" });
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

constexpr auto roomFields
    = "room_id text, gid number, city number, uids ids, roleids text, icons text 300, lvs text, names text 300, fights text, status 0-1";

const server::Answers answers {
    { "GuildFight.getRoom", "gid number, city number", Get },
    { "GuildFight.setRoom", roomFields, Set },
    { "GuildFight.upRoom", roomFields, Set },
    { "GuildFight.delRoom", "room_id text", Delete },
    { "GuildFight.inviteOther", "prote text 300", Invite },
    { "GuildFight.startFight", "gid1 number, city number, unique_code? text 128", Start },
    { "GuildFight.endFight", "win 0-2", End },
};

}
