#include "servers/roomguests.h"

#include "battle/net/comeback.h"
#include "battle/net/roomteam.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "data/base/dbhandle.h"
#include "data/heroes/rows.h"
#include "platform/data.h"
#include "platform/values/convert.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "platform/values/utf8.h"
#include "servers/present.h"
#include "servers/residents.h"

DESCRIBE(server::RoomStop, room, filter, lobby, host, places, hesitation, patience, team)

namespace server {

namespace {

/// Returns whether a member of a room is a player, and not a battle server or a resident.
bool IsPlayer(const std::string& user) { return user != room::BattleServerUser && !IsResident(values::ParseLong(user)); }

/// Converts a JSON value into one that rooms store.
room::Value ValueOf(const json::value& value)
{
    if (value.is_bool())
        return value.get_bool();
    if (value.is_double())
        return static_cast<float>(value.get_double());
    if (value.is_string())
        return std::string(value.get_string());
    if (!value.is_array())
        return value.to_number<int32_t>();
    if (!value.get_array().empty() && value.get_array().front().is_string())
        return json::value_to<std::vector<std::string>>(value);
    return json::value_to<std::vector<int32_t>>(value);
}

}

namespace {

/// Returns the name and emblem of a resident's guild, as the screens of rooms read them, or an empty text without a guild.
std::string BannerOf(const Player& resident)
{
    const json::object& guild = resident.Record("user_guild");
    if (!guild.contains("name"))
        return "";
    const auto part = [&](const char* member) { return values::TextForm(guild.at(member)); };
    return fmt::format("{},{},{},{}", values::Widened(part("name"), ","), part("iconid"), part("border"), part("bg"));
}

/// Returns what others in a room see of a resident, as the keys of a player in that room. Only the main hero fights, who has about a
/// quarter of the team's power.
json::object KeysOf(const Player& resident)
{
    using Const = ConstUtility;
    const json::object card = resident.Card();
    const json::object& hero = card.at("pets").as_array().front().as_object();
    const auto row = DBH().GetBaseData<Base_pet>(values::ParsedInt(hero.at("pid")));
    const auto text = [&card](const char* member) { return values::TextForm(card.at(member)); };
    json::object keys { { Const::NETPLAYERUID, resident.Uid() }, { Const::NETPLAYERNAME, text("name") },
        { Const::NETPLAYERHERONAME, json::array { row->name } }, { Const::NETPLAYERISCOMPUTER, true }, { Const::NETPLAYERCAMP, 0 },
        { Const::NETPLAYERPLAYERS, json::array { row->urlSwf } }, { Const::NETPLAYERDRESS, json::array { "" } },
        { Const::NETPLAYERICON, row->urlSwf }, { Const::NETPLAYERLV, text("lv") },
        { Const::NETPLAYERPOWER, std::to_string(values::ParsedInt(card.at("fight")) / 4) }, { Const::NETPLAYERPID, hero.at("pid") },
        { Const::NETPLAYERGROW, hero.at("grow") }, { Const::NETPLAYERUPGRADE, hero.at("upgrade") },
        { Const::NETPLAYERGUILDID, card.at("gid") }, { Const::NETPLAYERGUILDINFO, BannerOf(resident) }, { Const::NETPLAYERPOSITION, 1 },
        { Const::NETPLAYERHEROID, json::array { row->id } }, { Const::NETPLAYERLOADPROGRESS, 1.0 }, { Const::NETPLAYERPING, 20 },
        { Const::NETPLAYER_ATTACKROTATETOTARGET, false } };
    for (const char* isReady :
        { Const::NETPLAYERISINITREADY, Const::NETPLAYERALLREADYLOAD, Const::NETPLAYERISINCOUNTDOWN, Const::NETPLAYERISEXITCOUNTDOWN,
            Const::NETPLAYERISPLAYERENDMOVE, Const::NETPLAYERGETNETALLINFO, Const::NETPLAYER_WAITSERVERINITPLAYER })
        keys[isReady] = true;
    return keys;
}

}

std::string LobbyOfGuild(int64_t guild) { return fmt::format("Guild{}{}", GlobalData::I()->roomnetLobby(), guild); }

void GoToRoom(Player& resident, const Player& caller, const std::vector<RoomStop>& stops)
{
    if (!resident.IsResident())
        return;
    resident.Did("shown"); // makes the guild update its record of the resident
    json::array list;
    for (const RoomStop& stop : stops)
        list.push_back(ToJson(stop));
    const std::string name = values::TextForm(resident.All().at("user").at("name"));
    resident.Push(std::string(RoomGuests::Call),
        { { "user", std::to_string(resident.Uid()) }, { "caller", std::to_string(caller.Uid()) }, { "name", name },
            { "stops", std::move(list) }, { "keys", KeysOf(resident) } });
}

void AnswerCall(Player& caller, Players invited, RoomStop room)
{
    constexpr size_t answers = 2;
    const auto isAwaited = [&caller](const Player& each) { return &each != &caller && !each.IsResident() && each.IsHere(); };
    const int32_t politeness = std::ranges::any_of(invited, isAwaited) ? 25 : 0;
    std::erase_if(invited, [](const Player& each) { return !each.IsResident(); });
    const int64_t lv = caller.Has("lv");
    std::ranges::stable_sort(invited, {}, [lv](const Player& each) { return std::abs(each.Has("lv") - lv); });
    for (size_t i = 0; i < std::min(answers, invited.size()); ++i) {
        room.hesitation = politeness + caller.Chance().Between(5, 20); // as a real player would need some time to react
        GoToRoom(invited[i], caller, { room });
    }
}

/// Reads a call of `GoToRoom`.
std::unique_ptr<RoomGuests::Guest> RoomGuests::Read(const json::object& call)
{
    auto guest = std::make_unique<Guest>();
    guest->user = values::TextForm(call.at("user"));
    guest->caller = values::TextForm(call.at("caller"));
    guest->me.name = values::TextForm(call.at("name"));
    for (const auto& [key, value] : call.at("keys").as_object())
        guest->me.keys[key] = ValueOf(value);
    const json::array& stops = call.at("stops").as_array();
    FromJson(guest->home, stops.front());
    if (stops.size() > 1)
        FromJson(guest->fight.emplace(), stops.back());
    return guest;
}

/// Returns whether two residents are called for the same team: into the same room, or as opponents of the same caller, who have no such
/// room.
bool RoomGuests::AreForOneTeam(const Guest& one, const Guest& other)
{
    return one.home.room == other.home.room && (!one.home.room.empty() || one.caller == other.caller);
}

// A resident has one way for each team, and whoever is of the team may change it. A way on which the resident meets nobody now gives place
// to the caller's next one.
void RoomGuests::Send(const json::object& call)
{
    std::unique_ptr<Guest> guest = Read(call);
    // Opponents whom the caller has called before give way to the new team, whose places they would take.
    for (const auto& each : guests_)
        if (AreForOneTeam(*each, *guest) && each->home.team != guest->home.team)
            each->caller.clear();
    const auto isSameWay = [&guest](const auto& each) { return each->user == guest->user && AreForOneTeam(*each, *guest); };
    if (const auto found = std::ranges::find_if(guests_, isSameWay); found != guests_.end()) {
        Guest& known = **found;
        if (!IsOfTeam(known, guest->caller))
            return;
        known.caller = guest->caller;
        // A resident who was invited alone before doesn't come later because everybody is invited now.
        guest->home.hesitation = std::min(guest->home.hesitation, known.home.hesitation);
        // The caller may have left for a fight before this call arrived. Then the resident is about to follow, or has already done so.
        const bool isFollowing = guest->fight && (known.isInRoom || known.isAtFight);
        if (!known.company.empty() || isFollowing) {
            known.home = std::move(guest->home);
            known.fight = std::move(guest->fight);
            known.isAtFight = known.isAtFight && known.fight;
            return;
        }
    }
    const auto isIdle
        = [&guest](const auto& each) { return each->user == guest->user && each->caller == guest->caller && each->company.empty(); };
    if (std::erase_if(guests_, isIdle) > 0 || MayLook(guest->caller))
        guests_.push_back(std::move(guest));
}

/// Returns whether another resident may look for a room for this caller. Each of them searches all rooms again and again, on the thread
/// that serves all battles, so their number is limited.
bool RoomGuests::MayLook(std::string_view caller) const
{
    constexpr ptrdiff_t most = 15; // as many as the client calls for one player
    return std::ranges::count_if(guests_, [caller](const auto& each) { return each->caller == caller && !each->isInRoom && !each->line; })
        < most;
}

/// Returns whether the caller belongs to the team that the resident has joined. Other members of the guild know the room, too, and could
/// lead the resident away from the team. A teammate who has left the room only just now counts, as they leave it for a search.
bool RoomGuests::IsOfTeam(const Guest& guest, const std::string& caller) const
{
    constexpr double justNow = 10;
    if (guest.company.empty() && guest.caller == caller)
        return true;
    if (const auto seen = guest.met.find(caller); !guest.met.empty())
        return seen != guest.met.end() && now_ - seen->second < justNow;
    const room::HallRoom* named = hall_.Find(guest.home.room);
    return !named || named->Users().contains(caller);
}

/// Notes when the resident last saw a player. New ones count only in the room where the team gathers, as anybody may enter the later room
/// of a fight.
void RoomGuests::Meet(Guest& guest, const std::string& user) const
{
    const bool isWithTeam = !guest.Stop().room.empty(); // the room of a fight is found by its filter, and not by its name
    if (isWithTeam || guest.met.contains(user))
        guest.met[user] = now_;
}

void RoomGuests::Update(double now)
{
    now_ = now;
    std::erase_if(guests_, [this](const auto& guest) { return !Update(*guest); });
}

/// Reads what a resident has received, and lets them look for a room, stay there or move on. Returns false when the resident has finished
/// and is to be removed.
bool RoomGuests::Update(Guest& guest)
{
    constexpr double farewell = 3, longestAbsence = M::Network::comebackLimit + farewell; // seconds
    if (guest.since < 0)
        guest.since = now_;
    if (guest.line)
        Hear(guest);
    for (const auto& [number, user] : guest.company)
        Meet(guest, user);
    if (guest.isRemoved) // by the room's leader, who needs the place for others
        return false;
    if (!guest.isInRoom)
        return !guest.caller.empty() && Look(guest);
    if (!guest.company.empty())
        guest.aloneSince = now_;
    else if (now_ - guest.aloneSince > (guest.away.empty() ? farewell : longestAbsence))
        MoveOn(guest);
    return true;
}

/// Leaves the room, and goes to the fight or back from there.
void RoomGuests::MoveOn(Guest& guest)
{
    guest.Leave();
    guest.isAtFight = guest.fight && !guest.isAtFight;
    guest.since = guest.fitsSince = -1;
}

/// Returns the request to join the room of the resident's present stop.
room::message::Join RoomGuests::Wish(const Guest& guest)
{
    const RoomStop& stop = guest.Stop();
    room::message::Join join;
    join.how = stop.room.empty() ? room::message::How::Any : room::message::How::Join;
    join.room.name = stop.room;
    join.room.lobby = { stop.lobby, room::Lobby::Filtered };
    join.room.options.places = static_cast<uint8_t>(stop.places);
    join.me = guest.me;
    if (!stop.team.empty())
        join.me.keys[RoomTeam::Key] = stop.team;
    join.filter = stop.filter;
    join.names = room::sharedNames.Checksum();
    return join;
}

bool RoomGuests::Look(Guest& guest) const
{
    constexpr double pause = 0.5;
    if (now_ < guest.nextTry)
        return true;
    guest.nextTry = now_ + pause;
    const RoomStop& stop = guest.Stop();
    const room::message::Join join = Wish(guest);
    const room::HallRoom* named = hall_.Find(stop.room);
    // A caller may name any room. Residents enter only rooms with somebody whom they know, or else they would fill rooms that are waiting
    // for friends.
    const auto isKnown = [&guest](const std::string& user) { return user == guest.caller || guest.met.contains(user); };
    const bool isOthers
        = named && ((!stop.lobby.empty() && named->Data().lobby.name != stop.lobby) || std::ranges::none_of(named->Users(), isKnown));
    if (isOthers || !hall_.HasPlace(guest.user, join)) {
        guest.fitsSince = -1;
        if (now_ - guest.since <= stop.patience)
            return true;
        if (!guest.isAtFight)
            return false;
        MoveOn(guest); // back to where the team gathers
        return true;
    }
    if (guest.fitsSince < 0)
        guest.fitsSince = now_;
    if (now_ - guest.fitsSince < stop.hesitation)
        return true;
    auto [own, halls] = room::ShortLine();
    hall_.Enter(std::move(halls), guest.user);
    guest.line = std::move(own);
    guest.line->Send(room::Pack(join));
    return true;
}

/// Reads the messages that have come on a resident's connection. Leaves the room if the player whom the resident should meet isn't in it.
void RoomGuests::Hear(Guest& guest)
{
    using namespace room::message;
    constexpr std::array heard { Joined::op, MemberEntered::op, MemberLeft::op, NewMaster::op, Leave::op };
    while (const auto message = guest.line->Receive())
        if (std::ranges::find(heard, static_cast<room::Op>(message->at(0))) != heard.end())
            room::Unpack<Joined, MemberEntered, MemberLeft, NewMaster, Leave>(
                room::Reader(*message), [&](const auto& news) { Take(guest, news); });
    if (!guest.line->IsOpen())
        guest.company.clear();
    if (guest.isMisled)
        guest.Leave(); // the next attempt finds another room
}

/// Called when the resident has entered a room.
void RoomGuests::Take(Guest& guest, const room::message::Joined& joined) const
{
    guest.isInRoom = true;
    guest.isMaster = joined.room.master == joined.me;
    guest.aloneSince = now_;
    guest.me.number = joined.me;
    for (const room::Player& member : joined.members)
        Greet(guest, member);
    const std::string& host = guest.Stop().host;
    // true in a room without the player whom the resident should meet
    guest.isMisled = !host.empty() && std::ranges::find(joined.members, host, &room::Player::user) == joined.members.end();
}

/// Called when somebody has entered the room.
void RoomGuests::Take(Guest& guest, const room::message::MemberEntered& entered) const
{
    const bool wasAlone = guest.company.empty();
    Greet(guest, entered.member);
    if (guest.isMaster && wasAlone && !guest.company.empty()) // a player who comes back to the resident gets the lead of the room again
        guest.line->Send(room::Pack(room::message::NewMaster { entered.member.number }));
}

/// Called when somebody has left the room, or has lost the connection and may come back.
void RoomGuests::Take(Guest& guest, const room::message::MemberLeft& left)
{
    const auto member = guest.company.find(left.member);
    if (!left.comesBack)
        guest.away.erase(left.member);
    if (member == guest.company.end())
        return;
    if (left.comesBack)
        guest.away.insert(left.member);
    if (!left.comesBack && !guest.isFighting && member->second == guest.Stop().host)
        guest.company.clear(); // the host has left without a battle, so the others can't keep the resident there
    else
        guest.company.erase(member);
}

/// Called when the room has a new leader. If that is a resident, a player gets the lead instead.
void RoomGuests::Take(Guest& guest, const room::message::NewMaster& next)
{
    guest.isMaster = next.member == guest.me.number;
    if (guest.isMaster && !guest.company.empty())
        guest.line->Send(room::Pack(room::message::NewMaster { guest.company.begin()->first }));
}

/// Notes a player who is in the room, or may come back to it.
void RoomGuests::Greet(Guest& guest, const room::Player& member) const
{
    const bool isPlayer = IsPlayer(member.user);
    guest.company.erase(member.number);
    guest.away.erase(member.number);
    if (isPlayer && member.isAway) {
        guest.away.insert(member.number);
    } else if (isPlayer) {
        guest.company[member.number] = member.user;
        Meet(guest, member.user);
    }
    guest.isFighting = guest.isFighting || member.user == room::BattleServerUser;
}

}
