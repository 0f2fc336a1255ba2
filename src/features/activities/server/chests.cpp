#include "servers/game.h"
#include "servers/levels.h"

#include "data/activities/gamerecords.h"
#include "data/base/dbhandle.h"
#include "data/dungeons/challengerows.h"
#include "data/player/rows.h"
#include "data/unlocks/btnfunccelltype.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"

#include <cmath>

/// The chest hunt in the gulf. A new one begins each hour, and all players in the gulf look for the same chests. When a chest is opened,
/// another one appears elsewhere.
namespace {

using server::Player;

/// lockSeconds: how long a player can reserve a chest; tideSeconds: how long nobody else can call big chests (see CallTide); room: the
/// gulf; places: chests with an id of their own; shown: how many can be opened at any time
constexpr int64_t huntSeconds = 3600, lockSeconds = 180, tideSeconds = 300;
constexpr int32_t room = 101, places = 60, shown = 18;

enum Status : int32_t { Free, Taken, Opened }; // Free: closed, and reserved by nobody

/// Returns the hunt that all players share.
json::object& Hunt(Player& player) { return player.Shared("hunt"); }
json::array& Chests(Player& player) { return Hunt(player)["chests"].as_array(); }
int64_t Number(const json::object& row, std::string_view key) { return row.at(key).to_number<int64_t>(); }

/// Returns whether this place is too close to a chest that hasn't been opened yet.
bool IsBeside(const json::object& chest, float x, float z)
{
    constexpr double apart = 1.9;
    return Number(chest, "status") != Opened
        && std::hypot(chest.at("x").to_number<double>() - x, chest.at("z").to_number<double>() - z) < apart;
}

/// Returns a random place for a chest. Rocks and the place where players arrive are left out, and places beside other chests are used only
/// if there is hardly any room left.
std::pair<float, float> Place(Player& player)
{
    // Each has x, z and a radius.
    constexpr std::array<std::array<float, 3>, 5> blocked { { { -5.5f, -7.5f, 3.6f }, { 7.6f, -5.6f, 2.8f }, { -9.5f, 3.4f, 2.6f },
        { 3.2f, -12, 2.4f }, { 0, 6, 1.9f } } };
    for (int32_t tries = 0;; ++tries) {
        const float way = player.Chance().Share() * 6.283f, far = 2 + player.Chance().Share() * 10.5f;
        const float x = std::sin(way) * far, z = std::cos(way) * far;
        const bool isFree
            = std::ranges::none_of(blocked, [x, z](const auto& rock) { return std::hypot(x - rock[0], z - rock[1]) < rock[2]; });
        const auto isBeside = [x, z](const json::value& chest) { return IsBeside(chest.as_object(), x, z); };
        if (isFree && (tries > 50 || std::ranges::none_of(Chests(player), isBeside)))
            return { x, z };
    }
}

/// Returns a random kind of chest, with the probabilities of the table. The "tide" (see CallTide) brings only big chests.
int32_t Kind(Player& player, bool isFine)
{
    const auto rows = DBH().SelectDB<Base_chest>("base_chest", isFine ? "id >= 3" : "", "id");
    int32_t all = 0;
    for (const auto& row : rows)
        all += row->appear;
    auto left = int32_t(player.Chance().Below(size_t(all)));
    const auto found = std::ranges::find_if(rows, [&left](const auto& row) { return (left -= row->appear) < 0; });
    return (*found)->id;
}

/// Replaces a chest that was opened by a new one elsewhere. The one that was opened last is avoided if possible, because its effect may
/// still be visible. If no chest was opened, one that a player has reserved is replaced; that player gets it nevertheless. Returns null if
/// all chests are closed and reserved by nobody.
json::object* Bring(Player& player, bool isFine)
{
    const auto emptyFirst = [](const json::value& chest) {
        const int64_t status = Number(chest.as_object(), "status");
        return std::tuple(status == Free, status == Taken, Number(chest.as_object(), "until"));
    };
    json::object& chest = std::ranges::min_element(Chests(player), {}, emptyFirst)->as_object();
    if (Number(chest, "status") == Free)
        return nullptr;
    const auto [x, z] = Place(player);
    const int32_t kind = Kind(player, isFine);
    const bool isGuarded = !isFine && player.Chance().Below(6) == 0;
    chest["cid"] = kind;
    chest["x"] = std::round(x * 10) / 10;
    chest["z"] = std::round(z * 10) / 10;
    chest["fightid"] = isGuarded ? kind : 0;
    chest["status"] = int32_t(Free);
    return &chest;
}

/// Starts the hunt of this hour if it hasn't been started yet.
void Begin(Player& player)
{
    json::object& hunt = Hunt(player);
    const int64_t round = player.Now() / huntSeconds;
    if (hunt.contains("round") && Number(hunt, "round") == round)
        return;
    hunt["round"] = round;
    json::array chests;
    for (int32_t id = 1; id <= places; ++id)
        chests.push_back({ { "id", id }, { "cid", 1 }, { "x", 0 }, { "z", 0 }, { "fightid", 0 }, { "status", int32_t(Opened) }, { "by", 0 },
            { "until", 0 } });
    hunt["chests"] = std::move(chests);
    for (int32_t i = 0; i < shown; ++i)
        Bring(player, /*isFine=*/false); // false: not only big chests
}

/// Returns the player's record, updated to the current time: "integral" and "oldIntegral" are the points in this hunt and in the last one,
/// "num" is the number of chests opened today.
json::object& Own(Player& player)
{
    json::object& notes = player.Notes("hunt");
    json::object& own = player.Record("user_chest");
    const int64_t round = player.Now() / huntSeconds;
    if (own.empty())
        own = { { "id", 1 }, { "uid", player.Uid() }, { "integral", 0 }, { "oldIntegral", 0 }, { "num", 0 } };
    if (notes.contains("round") && Number(notes, "round") != round) {
        own["oldIntegral"] = Number(notes, "round") == round - 1 ? Number(own, "integral") : 0;
        own["integral"] = 0;
    }
    if (std::exchange(notes["day"], player.DayZero()) != player.DayZero())
        own["num"] = 0;
    notes["round"] = round;
    return own;
}

/// Returns a chest as clients read it: its id, kind, position (x, height, z), guards and status.
std::string Record(const json::object& chest)
{
    return fmt::format("{}|{}|{}|0|{}|{}|{}", Number(chest, "id"), Number(chest, "cid"),
        values::Fixed(chest.at("x").to_number<double>(), 1), values::Fixed(chest.at("z").to_number<double>(), 1), Number(chest, "fightid"),
        Number(chest, "status"));
}

bool IsInGulf(Player& player)
{
    const json::object& town = player.Session("town");
    return town.contains("room") && Number(town, "room") == room;
}

/// Returns the chests that this player still sees although others have taken them (see LeaveToOthers), by id.
json::object& Kept(Player& player) { return values::AsObject(player.Session("hunt")["kept"]); }
std::string KeyOf(const json::object& chest) { return std::to_string(Number(chest, "id")); }

/// Sends the state of a chest to one player. "D@" begins a list of chests.
void Show(Player& player, const json::object& chest) { player.Push("SR", { { "d", "D@" + Record(chest) } }); }

/// Sends the state of a chest to all players in the gulf, except those who may still open it themselves.
void Tell(Player& player, const json::object& chest)
{
    for (Player& other : player.Everybody())
        if (other.IsHere() && IsInGulf(other) && !Kept(other).contains(KeyOf(chest)))
            Show(other, chest);
}

/// When a player takes a chest, the other players still see it and can open it for 20 seconds. Otherwise somebody with many accounts could
/// always be first. Whoever has called the tide keeps its chests until it ends.
void LeaveToOthers(Player& player, const json::object& chest)
{
    constexpr int64_t longest = 20;
    const json::object& hunt = Hunt(player);
    for (Player& other : player.Everybody()) {
        if (&other == &player || !other.IsHere() || !IsInGulf(other))
            continue;
        const int64_t tide = values::LongIn(hunt, "caller") == other.Uid() ? values::LongIn(hunt, "tide") : 0;
        json::object kept = chest;
        kept["until"] = std::max(player.Now() + longest, tide);
        Kept(other).emplace(KeyOf(chest), std::move(kept));
    }
}

/// Ends the time for chests that this player could still open although others had taken them, and sends their real state.
void ShowTaken(Player& player)
{
    std::vector<std::string> old;
    for (const auto& [id, chest] : Kept(player))
        if (Number(chest.as_object(), "until") < player.Now())
            old.emplace_back(id);
    for (const std::string& id : old) {
        Kept(player).erase(id);
        Show(player, Chests(player).at(values::ParseInt(id) - 1).as_object());
    }
}

/// Frees a chest that a player has taken but not opened, so that others can try it.
void Release(Player& player, json::object& chest)
{
    chest["status"] = int32_t(Free);
    Tell(player, chest);
}

/// Adds chests until enough are closed and reserved by nobody, so that players who reserve chests for long, or open many at once, leave
/// enough for the others.
void BringEnough(Player& player)
{
    const auto isFree = [](const json::value& chest) { return Number(chest.as_object(), "status") == Free; };
    for (auto free = std::ranges::count_if(Chests(player), isFree); free < shown; ++free)
        if (const json::object* next = Bring(player, /*isFine=*/false))
            Tell(player, *next);
}

bool IsHeldBy(const Player& player, const json::object& chest)
{
    return Number(chest, "status") == Taken && Number(chest, "by") == player.Uid();
}

/// Frees the chest that this player has taken, since each player can have only one at a time. The player also loses it by returning to the
/// gulf without having beaten its guards.
void FreeLost(Player& player)
{
    player.Notes("hunt").erase("taken");
    for (json::value& each : Chests(player))
        if (json::object& chest = each.as_object(); IsHeldBy(player, chest))
            Release(player, chest);
}

/// Returns the server time until which nobody can call the tide again.
int64_t TideEnd(Player& player)
{
    const json::object& hunt = Hunt(player);
    return hunt.contains("tide") ? Number(hunt, "tide") : 0;
}

/// Sends the chests to a player who enters the gulf, and again when a new hunt has begun.
void Enter(Player& player)
{
    if (!IsInGulf(player))
        return player.Session("hunt").clear();
    Begin(player);
    json::object& seen = player.Session("hunt");
    const int64_t round = Number(Hunt(player), "round");
    if (seen.contains("round") && Number(seen, "round") == round)
        return ShowTaken(player);
    seen.erase("kept");
    if (!seen.contains("round"))
        FreeLost(player);
    seen["round"] = round;
    player.Push("sig_boUser", { { "sigType", "Hunt" }, { "user_chest", Own(player) }, { "buyChestET", TideEnd(player) } });
    std::vector<std::string> chests;
    for (const json::value& chest : Chests(player))
        chests.push_back(Record(chest.as_object()));
    player.Push("SR", { { "d", "D@" + values::Join(chests, "^") } });
    // "E@" begins the time at which the hunt ends.
    player.Push("SR", { { "d", fmt::format("E@{}", (round + 1) * huntSeconds) } });
    player.Later((round + 1) * huntSeconds - player.Now() + 1, "Chest.Begin"); // so that players who don't move get the next hunt, too
}
/// Players enter the gulf with their first step there ("W.B"), and leave the hunt with the town ("W.L").
const server::Watch moves("W.B", [](Player& player, const server::Deed&) {
    if (!player.IsResident())
        Enter(player);
});
const server::Watch leaves("W.L", [](Player& player, const server::Deed&) { player.Session("hunt").clear(); });

/// Returns the chest with the "id" of a request.
json::object& ChestOf(Player& player, const json::object& params)
{
    Begin(player);
    const int64_t id = values::ParsedInt(params.at("id"));
    if (id < 1 || id > places)
        throw server::Refusal({ "There is no such chest.", "没有这个宝箱" });
    return Chests(player).at(size_t(id - 1)).as_object();
}

/// Reserves the chest for the player for some seconds, so that nobody else can open it. "ok" is 0 in the reply if that isn't possible.
json::object Lock(Player& player, const json::object& params)
{
    json::object& chest = ChestOf(player, params);
    if (Number(Own(player), "num") >= User_chest::mostADay || !IsInGulf(player))
        return { { "ok", 0 } };
    const json::value* kept = Kept(player).if_contains(KeyOf(chest));
    // Others have taken this chest, but the player still sees it and may open it as well.
    if (kept && Record(kept->as_object()) != Record(chest)) {
        const json::object seen = kept->as_object();
        FreeLost(player);
        player.Notes("hunt")["taken"] = seen;
        return { { "ok", 1 } };
    }
    const bool isLate = Number(chest, "status") == Taken && Number(chest, "until") < player.Now();
    if (Number(chest, "status") != Free && !isLate && !IsHeldBy(player, chest))
        return { { "ok", 0 } };
    Kept(player).erase(KeyOf(chest));
    FreeLost(player);
    player.Notes("hunt")["taken"] = chest;
    if (Number(chest, "status") == Free)
        LeaveToOthers(player, chest);
    chest["status"] = int32_t(Taken);
    chest["by"] = player.Uid();
    chest["until"] = player.Now() + lockSeconds;
    Tell(player, chest);
    BringEnough(player);
    if (!player.HasPutOff("Chest.GiveUp"))
        player.Later(lockSeconds + 1, "Chest.GiveUp");
    return { { "ok", 1 } };
}

/// Called when the time for opening a chest may be over: frees the chest, or waits on if the player has taken another one since.
json::object GiveUp(Player& player, const json::object&)
{
    Begin(player);
    for (json::value& each : Chests(player)) {
        json::object& chest = each.as_object();
        if (!IsHeldBy(player, chest))
            continue;
        if (const int64_t left = Number(chest, "until") - player.Now(); left < 0)
            Release(player, chest);
        else
            player.Later(left + 1, "Chest.GiveUp");
    }
    return {};
}

/// A player pays for a "tide": ten big chests that all players can open.
json::object CallTide(Player& player, const json::object&)
{
    const auto vip = server::RightsOf(player);
    if (!vip || vip->goldBoxOpen < 1)
        throw server::Refusal({ "Your VIP level is too low for this.", "VIP等级不足" });
    Begin(player);
    if (TideEnd(player) > player.Now())
        throw server::Refusal({ "The tide was called a moment ago. Wait until it has gone.", "大宝箱仍在，请稍后再召唤" });
    for (auto& [id, chest] : Kept(player)) // the tide may bring new chests to the same places
        chest.as_object()["until"] = 0;
    ShowTaken(player);
    int32_t brought = 0;
    for (int32_t i = 0; i < 10; ++i)
        if (const json::object* chest = Bring(player, /*isFine=*/true)) {
            ++brought;
            Tell(player, *chest);
        }
    if (brought == 0)
        throw server::Refusal({ "The bay is full of chests. Open some first.", "海湾中已满是宝箱，请先开启一些" });
    player.Take(fmt::format("spar:{}", values::ParsedInt(player.Record("baseInit").at("rainCost"))));
    Hunt(player)["tide"] = player.Now() + tideSeconds;
    Hunt(player)["caller"] = player.Uid();
    const json::object end { { "sigType", "Hunt" }, { "buyChestET", TideEnd(player) } };
    const json::object news { { "sigType", "Chest" }, { "name", player.Record("user")["name"] } };
    for (const json::object& push : { end, news }) {
        player.Push("sig_boUser", push);
        player.PushToOthers("sig_boUser", push);
    }
    return {};
}

/// Marks a chest as opened and brings another one. For two seconds its place stays empty if possible, since clients still show it.
void Clear(Player& player, json::object& chest)
{
    chest["status"] = int32_t(Opened);
    chest["until"] = player.Now() + 2;
    Tell(player, chest);
    BringEnough(player);
}

/// Gives the player the content of a chest of the kind `cid`, and the points for it, which are doubled if it was guarded.
json::object Pay(Player& player, int64_t cid, bool isGuarded)
{
    const auto kind = DBH().GetBaseData<Base_chest>(int32_t(cid));
    json::object& own = Own(player);
    own["num"] = Number(own, "num") + 1;
    own["integral"] = Number(own, "integral") + kind->integral * (isGuarded ? 2 : 1);
    return { { "addWards", player.Give(isGuarded ? kind->saward + "," + kind->monsterAward : kind->saward) } };
}

/// Gives the player the content of the chest that he has taken, even if the fight with its guards has lasted longer than the time for
/// opening it, or than the hunt.
json::object Open(Player& player, const json::object& params)
{
    json::object& chest = ChestOf(player, params);
    const json::value* taken = player.Notes("hunt").if_contains("taken");
    if (!taken || taken->at("id") != chest["id"])
        throw server::Refusal({ "Somebody else was quicker.", "已被他人抢先" });
    const int64_t cid = Number(taken->as_object(), "cid");
    const bool isGuarded = Number(taken->as_object(), "fightid") != 0;
    player.Notes("hunt").erase("taken");
    if (IsHeldBy(player, chest))
        Clear(player, chest);
    else if (Kept(player).erase(KeyOf(chest)) > 0)
        Show(player, chest);
    return Pay(player, cid, isGuarded);
}

/// Returns whether the player's level is high enough for the trials, through which players reach the hunt.
bool IsOpenFor(const Player& player) { return server::HasUnlocked(player, l历练); }

/// Returns the points of a player in a hunt. Residents, who are played by the server, get some that grow with time, if they may take part.
int64_t PointsOf(Player& player, int64_t round)
{
    if (!player.IsResident()) {
        const bool isLately = values::LongIn(std::as_const(player).Notes("hunt"), "round") + 1 >= player.Now() / huntSeconds;
        return !isLately ? 0 : Number(Own(player), round == player.Now() / huntSeconds ? "integral" : "oldIntegral");
    }
    if (!IsOpenFor(player))
        return 0;
    const int64_t share = round == player.Now() / huntSeconds ? player.Now() % huntSeconds : huntSeconds;
    return (player.Uid() * 7 + round * 13) % 60 * 10 * share / huntSeconds;
}

/// Returns the 50 best hunters of the round, and the player's own place (0 without points).
json::object Ranking(Player& player, int64_t round, const char* key)
{
    std::vector<std::pair<int64_t, Player*>> hunters;
    for (Player& each : player.Everybody())
        if (const int64_t points = PointsOf(each, round); points > 0)
            hunters.emplace_back(points, &each);
    std::ranges::stable_sort(hunters, std::greater(), [](const auto& hunter) { return hunter.first; });
    json::array players;
    int64_t own = 0;
    for (const auto& [points, hunter] : hunters) {
        const json::object& user = hunter->All().at("user").as_object();
        if (hunter->Uid() == player.Uid())
            own = int64_t(players.size()) + 1;
        if (players.size() < 50)
            players.push_back({ { "uid", hunter->Uid() }, { "name", user.at("name") }, { "lv", user.at("lv") }, { key, points },
                { "fight", hunter->Has("fight") }, { "roleId", hunter->Has("roleId") }, { "dressid", hunter->Coat() } });
    }
    return { { "players", std::move(players) }, { "myRank", own } };
}

const server::Answers answers {
    { "Chest.LockBox", "id number", Lock },
    { "Chest.OpenBox", "id number", Open },
    { "Chest.GiveUp", "", GiveUp },
    { "Chest.Begin", "",
        [](Player& player, const json::object&) -> json::object {
            Enter(player);
            return {};
        } },
    { "Chest.Rain", "", CallTide },
    { "Chest.CheckNowLog", "",
        [](Player& player, const json::object&) -> json::object { return Ranking(player, player.Now() / huntSeconds, "integral"); } },
    { "Chest.CheckLastLog", "",
        [](Player& player, const json::object&) -> json::object {
            return Ranking(player, player.Now() / huntSeconds - 1, "oldIntegral");
        } },
};

}
