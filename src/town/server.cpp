#include "servers/game.h"

#include "data/base/baseidset.h"
#include "data/base/dbhandle.h"
#include "data/dress/rows.h"
#include "data/equipment/rows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "platform/values/utf8.h"
#include "servers/fights.h"
#include "servers/speaker.h"

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>
#include <glm/vec2.hpp>

#include <cmath>

/// The server's part of the towns: which player is where, and which other players are notified. Residents (simulated players) walk about
/// while a real player sees them.
namespace {

using server::Player;

int64_t Number(const std::string& text) { return text.empty() ? 0 : std::llround(values::ParseFloat(text)); }

/// Returns the number of the town where the player is, or 0.
int64_t RoomOf(Player& player) { return values::LongIn(player.Session("town"), "room"); }

/// Returns the number of the main hero's model: 1 is "Male", 2 is "Girl".
ptrdiff_t BodyOf(const Player& player)
{
    constexpr auto roles = BaseIDSet::MAIN_ROLE;
    const auto own = std::ranges::find(roles, player.Has("roleId"));
    return own == roles.end() ? 1 : own - roles.begin() + 1;
}

/// Returns what a resident wears on head, body and back, and the weapon, in the clients' format: "Hat2,Coat2,,11". Residents without a hat
/// have hair of their own, as their main heroes would otherwise have the same head as the player's.
std::string LooksOf(Player& player)
{
    constexpr ptrdiff_t styles = 4; // for each main role; RoleLooks.xml has them as costumes
    constexpr int32_t apart = 6; // the uids of two residents in the same town, with the same main role, differ by a multiple of this
    std::array<std::string, 4> looks { fmt::format("Hair{}", (BodyOf(player) - 1) * styles + player.Uid() / apart % styles + 1) };
    for (const json::value& dress : player.Costumes()) {
        const auto row = dress.at("isequip") == true ? DBH().GetBaseData<Base_dress>(dress.at("did").to_number<int32_t>()) : nullptr;
        if (row && row->part >= 1 && row->part <= 3)
            looks[size_t(row->part) - 1] = row->urlswf;
    }
    for (const json::value& piece : player.Rows("user_equip")) {
        const bool isWorn = piece.at("position") == player.Has("roleId");
        const auto row = isWorn ? DBH().GetBaseData<Base_equip>(piece.at("eid").to_number<int32_t>()) : nullptr;
        if (row && row->IsWeapon())
            looks[3] = std::to_string(row->urlswf);
    }
    return values::Join(looks);
}

/// The fields of a move message, in the order in which clients send them.
enum MoveField : size_t { Town, X, Y, Z, Mount, Looks, Body, TurnX, TurnY, TurnZ, Speed };

/// Reads a move. Throws if a number in it is invalid or out of range. The towns are flat, so a height above one metre becomes 0.
std::vector<std::string> FieldsOf(const std::string& move)
{
    constexpr float farthest = 1e5f, highest = 1;
    std::vector<std::string> fields = values::SplitAll(move, '|');
    fields.resize(Speed + 1);
    for (const MoveField place : { X, Y, Z, TurnX, TurnY, TurnZ, Speed }) {
        if (!(std::abs(values::ParseFloat(fields[place])) <= farthest)) // written so that NaN is refused, too
            throw server::Refusal({ "There is no such place.", "没有这个地点" });
    }
    if (std::abs(values::ParseFloat(fields[Y])) > highest)
        fields[Y] = "0";
    if (!fields[Mount].empty())
        values::ParseInt(fields[Mount]);
    return fields;
}

/// Returns the text that describes a player to other clients: the last move, name, title, level and VIP level.
std::string Record(Player& player)
{
    const std::vector<std::string> fields = FieldsOf(values::TextIn(player.Session("town"), "move"));
    const json::object& user = player.All().at("user").as_object();
    const auto field = [&fields](MoveField index) { return fields[index]; };
    const std::string name = values::Widened(values::TextIn(user, "name"), "|^");
    return fmt::format("{}|{}|{}|{}|{}|{}|{}|{}|{}|{}|{}|{}|{}|{}|{}|{}", player.Uid(), field(Town), field(X), field(Y), field(Z),
        field(Mount), field(Looks), BodyOf(player), field(TurnX), field(TurnY), field(TurnZ), Number(field(Speed)), name,
        values::TextIn(user, "tid"), values::TextIn(user, "lv"), values::TextIn(user, "vip"));
}

/// Calls `tell` with each other real player in the town.
template <class Tell>
void ToRoom(Player& player, int64_t room, Tell&& tell)
{
    for (Player& other : player.Everybody()) {
        if (other.Uid() != player.Uid() && !other.IsResident() && other.IsHere() && RoomOf(other) == room)
            tell(other);
    }
}

// Which players a client shows

/// The greatest number of other players that one client shows; friends and members of the same guild come first. Without this limit, each
/// step in a crowd would be sent to everybody.
constexpr size_t mostSeen = 40;

/// Returns the other players whom this player's client shows.
json::array& SeenBy(Player& player) { return values::AsList(player.Session("town")["seen"]); }

/// Returns the player's id, which is the first member of an entry. Searching for it by its key would be slow, as each step in a crowd
/// compares thousands of entries.
int64_t UidOf(const json::value& seen) { return seen.get_object().begin()->value().as_int64(); }

/// Returns the position of a player's entry in such a list, or the list's end.
auto Place(json::array& seen, int64_t uid)
{
    return std::ranges::find_if(seen, [uid](const json::value& each) { return UidOf(each) == uid; });
}

/// Returns whether the player's client shows the other one. Residents are always shown.
bool Sees(Player& player, const Player& other)
{
    json::array& seen = SeenBy(player);
    return other.IsResident() || Place(seen, other.Uid()) != seen.end();
}

/// Adds another player to the list of those whom this player sees. If the list is full, the other one replaces a player who is less close,
/// or isn't added. Friends of friends count as strangers, as one friend may be a cheat with a hundred accounts.
void Remember(Player& player, Player& other)
{
    using server::Nearness;
    const Nearness nearness = server::NearnessOf(player, other);
    const bool isNear = nearness > Nearness::FriendOfFriends;
    server::KeepSome(SeenBy(player), { { "uid", other.Uid() } }, isNear ? nearness : Nearness::Stranger, mostSeen);
}

/// Lets the player notice the other one, and returns whether there was room for that.
bool Notice(Player& player, Player& other)
{
    std::vector<int64_t> before;
    for (const json::value& each : SeenBy(player))
        before.push_back(UidOf(each));
    Remember(player, other);
    const json::array& seen = SeenBy(player);
    const bool isSeen = !seen.empty() && UidOf(seen.back()) == other.Uid();
    const auto isSame = [](int64_t uid, const json::value& each) { return UidOf(each) == uid; };
    const auto gone = std::ranges::mismatch(before, seen, isSame).in1;
    if (isSeen && gone != before.end()) // At most one player was removed from the full list to make room.
        player.Push("SL", { { "uid", *gone } });
    return isSeen;
}

/// Returns whether `other` is notified of a step, because it sees the player already, notices a newcomer, or has room in its list.
bool NoticesStep(Player& other, Player& player, bool isNew)
{
    return Sees(other, player) || ((isNew || SeenBy(other).size() < mostSeen) && Notice(other, player));
}

/// Returns whether a move has to be sent to the other players. In a crowd, the position of a running player is sent only every metre or
/// two. When a player starts, stops or changes clothes, the move is always sent.
bool IsWorthTelling(Player& player, const std::vector<std::string>& fields, size_t watchers)
{
    constexpr size_t few = 20;
    // The longer the list of watchers, the longer the distance between two reports. A single step is half a metre.
    constexpr float metresPerWatcher = 0.05f;
    json::object& session = player.Session("town");
    const std::string last = values::TextIn(session, "reported");
    if (!last.empty() && watchers >= few && !player.IsResident()) {
        const std::vector<std::string> reported = FieldsOf(last);
        const auto isSame = [&](MoveField field) { return reported[field] == fields[field]; };
        const auto place = [](const auto& of) { return glm::vec2(values::ParseFloat(of[X]), values::ParseFloat(of[Z])); };
        if (isSame(Mount) && isSame(Looks) && isSame(Speed)
            && glm::distance(place(reported), place(fields)) < metresPerWatcher * float(watchers))
            return false;
    }
    session["reported"] = session["move"];
    return true;
}

/// Chooses the players whom a newcomer sees, and sends them to the newcomer's client.
void LookRound(Player& player, int64_t room)
{
    ToRoom(player, room, [&](Player& other) { Remember(player, other); });
    for (const json::value& each : json::array(SeenBy(player)))
        player.Push("SR", { { "d", "B@" + Record(player.Other(each.at("uid"))) } });
}

/// Removes the player from the town, and notifies the clients of everybody who saw the player.
void Leave(Player& player)
{
    const int64_t room = RoomOf(player);
    player.Session("town").clear();
    if (room == 0)
        return;
    ToRoom(player, room, [&](Player& other) {
        json::array& seen = SeenBy(other);
        if (const auto place = Place(seen, player.Uid()); place != seen.end()) {
            seen.erase(place);
            other.Push("SL", { { "uid", player.Uid() } });
        }
    });
}

// Residents

constexpr int64_t pause = 3; // seconds between two steps of a resident
constexpr size_t walkers = 5; // the number of residents who walk about in each town

/// Returns whether this is a resident who walks about in the town with this number. Their ids distribute the residents among the three
/// towns.
bool IsWalker(Player& player, int64_t room) { return player.IsResident() && player.IsHere() && player.Uid() % 3 + 1 == room; }

/// Plans a resident's next step on a ring around the middle of the square, inside the benches. Steps are short, as clients move residents
/// in a straight line. Does nothing if a step is planned already.
void Stroll(Player& resident, int64_t room)
{
    if (resident.HasPutOff("W.B"))
        return;
    constexpr glm::vec2 middle(0, -4);
    constexpr float innerRadius = 6, outerRadius = 7.4f, widestAngle = 0.78f; // The radii are in metres, the angle is in radians.
    const std::string last = values::TextIn(resident.Session("town"), "move");
    Random& chance = resident.Chance();
    glm::vec2 from = middle;
    float angle = chance.Share() * 6.28f;
    if (!last.empty()) {
        const std::vector<std::string> fields = FieldsOf(last);
        from = { values::ParseFloat(fields[X]), values::ParseFloat(fields[Z]) };
        angle = std::atan2(from.x - middle.x, from.y - middle.y) + (chance.Share() * 2 - 1) * widestAngle;
    }
    const glm::vec2 to
        = middle + glm::vec2(std::sin(angle), std::cos(angle)) * (innerRadius + chance.Share() * (outerRadius - innerRadius));
    const float facing = glm::degrees(std::atan2(to.x - from.x, to.y - from.y));
    const std::string move = fmt::format("{}|{:.1f}|0|{:.1f}||{}||0|{:.0f}|0|2", room, to.x, to.y, LooksOf(resident), facing);
    resident.Later(pause + int64_t(resident.Chance().Below(6)), "W.B", { { "d", move } });
}

/// Lets the residents of that town appear and walk when a player enters it.
void WakeResidents(Player& player, int64_t room)
{
    size_t count = 0;
    for (Player& other : player.Everybody()) {
        if (!IsWalker(other, room) || ++count > walkers)
            continue;
        if (RoomOf(other) == room)
            player.Push("SR", { { "d", "B@" + Record(other) } });
        Stroll(other, room); // Calls Stroll for those who walk already, too: the server may have dropped their next step under load.
    }
}

/// Returns whether a move may be sent. That limits how often a player's appearance changes, since all clients nearby have to create the
/// character again. After a refusal, a later move contains the change.
bool MayShow(Player& player, const std::vector<std::string>& fields)
{
    const json::value figure(fmt::format("{}|{}|{}|{}", fields[Town], fields[Mount], fields[Looks], BodyOf(player)));
    json::value& shown = player.Session("town")["figure"];
    if (shown == figure)
        return true;
    if (!player.IsResident() && !player.Pay(Budget::Joins))
        return false;
    shown = figure;
    return true;
}

/// Handles a movement of a player's hero, or of a resident: updates the position and forwards it to the players who see it.
json::object Move(Player& player, const json::object& params)
{
    std::string move = values::TextIn(params, "d");
    std::erase(move, '^'); // "^" separates the messages about several players.
    const std::vector<std::string> fields = FieldsOf(move);
    const int64_t room = Number(fields[Town]);
    const int64_t before = RoomOf(player);
    if (before != room && before != 0)
        Leave(player);
    if (!MayShow(player, fields))
        return {};
    json::object& session = player.Session("town");
    session["room"] = room;
    session["move"] = move;
    bool isSeen = false;
    server::Players watchers;
    ToRoom(player, room, [&](Player& other) {
        isSeen = true;
        if (NoticesStep(other, player, before != room))
            watchers.emplace_back(other);
    });
    if (!watchers.empty() && IsWorthTelling(player, fields, watchers.size())) {
        const json::object news { { "d", "B@" + Record(player) } };
        for (Player& other : watchers)
            other.Push("SR", news);
    }
    if (before != room && !player.IsResident())
        LookRound(player, room);
    if (player.IsResident())
        isSeen ? Stroll(player, room) : session.clear(); // Without a player who sees the resident, its walk ends.
    else if (before != room)
        WakeResidents(player, room);
    return {};
}

/// W.B moves the player, W.L leaves the town, W.P stores the player's position, and W.A shows an action of the player to the others.
const server::Answers answers {
    { "W.B", "d text 300", Move },
    { "W.L", "",
        [](Player& player, const json::object&) -> json::object {
            fights::See(player);
            Leave(player);
            return {};
        } },
    { "W.P", "d text 200",
        [](Player& player, const json::object& params) -> json::object {
            player.Record("user")["pos"] = params.at("d");
            return {};
        } },
    { "W.A", "d text",
        [](Player& player, const json::object& params) -> json::object {
            const std::string action = values::TextIn(params, "d");
            if (action.size() == 2
                && action[0] == 'C'
                // Each action plays a sound on all clients in the room, so their number is limited.
                && !server::IsFlood(player, fmt::format("town {}", RoomOf(player))))
                ToRoom(player, RoomOf(player), [&](Player& other) {
                    if (Sees(other, player) && !server::HasBlocked(other, player.Uid()))
                        other.Push("SR", { { "d", fmt::format("B@{}|{}", player.Uid(), action) } });
                });
            return {};
        } },
    { "Main.GotoTown", "town 1-3",
        [](Player& player, const json::object& params) -> json::object {
            const int64_t town = Number(values::TextIn(params, "town"));
            if (town < 1 || town > 3)
                throw server::Refusal({ "There is no such town.", "没有这个城镇" });
            player.Record("user")["town"] = town;
            return {};
        } },
};
const server::Farewell farewell([](Player& player) {
    if (RoomOf(player) != 0)
        fights::LeaveUnseen(player);
    Leave(player);
});

}
