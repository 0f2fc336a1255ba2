#include "servers/game.h"

#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/dots/redtype.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/fightsofaday.h"
#include "data/fights/rows.h"
#include "data/player/rows.h"
#include "data/unlocks/btnfunccelltype.h"
#include "features/dungeons/model/rankingplaces.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/fights.h"
#include "servers/levels.h"
#include "servers/power.h"
#include "servers/present.h"
#include "servers/reds.h"
#include "servers/residents.h"
#include "servers/speaker.h"

// Requests for the world boss, which changes every day. Each player has a boss of his own, and up to two others may help him. The day's
// damage decides about the places in a ranking.

namespace {

using server::Player;

constexpr int32_t helpsOfADay = 3, mostHelpers = 2, dayLength = 86400;

// player.Notes("worldboss") contains, since the beginning of the day ("day"):
//   times, total        the number of fights against the player's own boss, and all damage to it
//   helpers, coming     the players who have helped, with their damage; those who are on their way, with the end of their reservation
//   log, seen           the messages about helpers, and when the player last read them
//   invitations         the players who ask for help; "unheard" are those who were removed to make room for others
//   invite              how often the player has helped somebody
//   lastDay, lastTotal  the same damage on the day before, for the ranking of that day

/// The texts are keys of texts that the client knows. The `enemy` also stands in the stage `battleData`, and as the figure that
/// worldboss.cpp and worldbossready.cpp of the screens show (`figures`).
struct Boss {
    int32_t id, enemy;
    const char *name, *info, *awardShow, *battleData;
};
constexpr Boss bosses[] { { 1, 2201, "dungeons/kraken", "dungeons/krakeninfo", "gold:1,spar:1", "Chapter_WorldBoss1" },
    { 2, 2202, "dungeons/stormcrow", "dungeons/stormcrowinfo", "gold:1,spar:1", "Chapter_WorldBoss2" } };

const Boss& BossOf(int64_t dayZero) { return bosses[size_t(dayZero / dayLength) % std::size(bosses)]; }

/// Returns the bosses in the form in which the client stores them.
json::array BossRows()
{
    json::array rows;
    for (const Boss& boss : bosses)
        rows.push_back({ { "id", boss.id }, { "type", boss.id }, { "name", boss.name }, { "conditionInfo", "dungeons/bosstask" },
            { "award", "gold:1" }, { "award2", "gold:1" }, { "awardShow", boss.awardShow }, { "passTime", 60 },
            { "times", FightsOfADay::WorldBoss }, { "invite", helpsOfADay }, { "battleData", boss.battleData }, { "buffs", "" },
            { "info", boss.info }, { "pet", "" } });
    return rows;
}

/// Returns the prizes for the places in the ranking, in the form in which the client stores them.
json::array BandRows()
{
    json::array rows;
    for (const auto& band : Rows<Base_worldboss_award>().All())
        rows.push_back(
            { { "id", band->id }, { "start", band->start }, { "end", band->end }, { "award", band->award }, { "type", band->type } });
    return rows;
}

/// Returns the usual damage of a team in one fight. The factor was measured with ordinary teams.
int64_t UsualDamage(int64_t power) { return power * 8 / 5; }

/// Returns the highest damage that counts for a fight: the life of a boss of the player's level and a quarter more, since the last hit may
/// exceed the remaining life.
int64_t MostDamage(const Player& player)
{
    const auto enemy = DBH().GetBaseData<Base_enemy>(BossOf(player.DayZero()).enemy);
    return int64_t(1.25 * (enemy->hp + enemy->hpAdvanceRate * double(player.Has("lv") - 1)));
}

/// Returns the damage to a player's boss on the day that began at `dayZero`. Residents, who are played by the server, fight up to three
/// times a day.
int64_t Total(const Player& player, int64_t dayZero)
{
    const json::object& notes = player.Notes("worldboss");
    // the damage in tenths of three usual fights; residents with less than 3 don't fight on this day
    const int64_t mood = (player.Uid() * 7 + dayZero / dayLength) % 11;
    const bool hasFought = player.IsResident() && mood > 2;
    const int64_t own = values::LongIn(notes, "day") == dayZero ? values::LongIn(notes, "total")
        : values::LongIn(notes, "lastDay") == dayZero           ? values::LongIn(notes, "lastTotal")
                                                                : 0;
    const int64_t power = dayZero == player.DayZero() ? player.Has("fight") : server::FightYesterday(player);
    return own + (hasFought ? 3 * mood * UsualDamage(power) / 10 : 0);
}

/// Returns pairs of damage and player id for the day that began at `dayZero`, the highest damage first.
std::vector<std::pair<int64_t, int32_t>> Ranking(Player& player, int64_t dayZero)
{
    std::vector<std::pair<int64_t, int32_t>> ranking;
    for (Player& each : player.Everybody())
        if (const int64_t total = Total(each, dayZero); total > 0)
            ranking.emplace_back(total, each.Uid());
    std::ranges::sort(ranking, std::greater());
    return ranking;
}

/// Returns what other players see of a player.
json::object Person(Player& player)
{
    const json::object& user = player.All().at("user").as_object();
    return { { "uid", player.Uid() }, { "name", user.at("name") }, { "lv", user.at("lv") }, { "roleId", user.at("roleId") },
        { "fight", user.at("fight") }, { "timeLogin", player.Now() } };
}

/// Returns a row of the ranking with the player and his helpers.
json::object Line(Player& player, int64_t rank)
{
    json::object& notes = player.Notes("worldboss");
    std::vector<int64_t> helpers, shares;
    json::array people { Person(player) };
    for (const json::value& helper : values::AsList(notes["helpers"]))
        for (Player& each : server::Present(player, { helper.at("uid").to_number<int32_t>() })) {
            helpers.push_back(each.Uid());
            shares.push_back(helper.at("hurt").to_number<int64_t>());
            people.push_back(Person(each));
        }
    return { { "id", player.Uid() }, { "uid", player.Uid() }, { "fid", values::Join(helpers) }, { "friend", people }, { "rank", rank },
        { "total", Total(player, player.DayZero()) }, { "hurt", values::Join(shares) }, { "times", values::LongIn(notes, "times") },
        { "invite", values::LongIn(notes, "invite") } };
}

/// Returns a player's place in the ranking, or 0 if he isn't in it.
int64_t PlaceOf(const std::vector<std::pair<int64_t, int32_t>>& ranking, int32_t uid)
{
    const auto found = std::ranges::find(ranking, uid, &std::pair<int64_t, int32_t>::second);
    return found == ranking.end() ? 0 : found - ranking.begin() + 1;
}

/// Returns whether another player can help: fewer than two have helped or are on their way. A place is reserved for some minutes after the
/// start of a fight.
bool HasPlace(const json::object& notes, const Player& helper)
{
    std::set<int64_t> others;
    for (const json::value& each : values::RowsIn(notes, "helpers"))
        others.insert(each.at("uid").to_number<int64_t>());
    if (others.contains(helper.Uid()))
        return true;
    for (const json::value& each : values::RowsIn(notes, "coming")) {
        if (each.at("until").to_number<int64_t>() > helper.Now())
            others.insert(each.at("uid").to_number<int64_t>());
    }
    others.erase(helper.Uid());
    return others.size() < mostHelpers;
}

/// Returns whether a player can help the caller. Residents accept any number of helpers.
bool MayHelp(const Player& caller, const Player& helper) { return caller.IsResident() || HasPlace(caller.Notes("worldboss"), helper); }

/// Returns the requests for help that the player can still accept.
json::array Calls(const Player& player)
{
    json::array calls = values::RowsIn(player.Notes("worldboss"), "invitations");
    const auto isOver = [&](json::value& call) {
        const auto uid = call.at("uid").to_number<int64_t>();
        if (!player.Knows(uid) || server::HasBlocked(player, uid)) // the caller's account no longer exists, or the player blocked it
            return true;
        const Player& from = player.Other(uid);
        call.as_object()["status"] = from.IsHere() ? 1 : 0;
        return !MayHelp(from, player);
    };
    values::EraseIf(calls, isOver);
    return calls;
}

/// Limits the number of open calls for help, because all of them are checked in each request of the player, and one person may have a
/// hundred accounts. If there are too many, the oldest call by a stranger is removed, and this caller is ignored for the rest of the day.
/// Returns whether there is room for the new call.
bool MakeRoomForCall(json::object& notes, bool isNear)
{
    constexpr size_t most = 20;
    json::array& calls = values::AsList(notes["invitations"]);
    if (calls.size() < most)
        return true;
    const auto stranger
        = std::ranges::find_if(calls, [](const json::value& call) { return values::LongIn(call.as_object(), "near") == 0; });
    const auto first = stranger == calls.end() && isNear ? calls.begin() : stranger;
    if (first == calls.end())
        return false;
    const json::value caller = first->at("uid");
    calls.erase(first);
    values::AsList(notes["unheard"]).push_back(caller);
    return true;
}

/// Sends a request for help against a player's boss. A resident who is asked fights after `patience` seconds, or earlier if the day ends
/// before.
void Invite(Player& from, Player& whom, int64_t patience = 20)
{
    constexpr int64_t fight = 10; // a resident fights at least so many seconds before midnight
    json::object& notes = whom.Notes("worldboss");
    const auto isSame = [&](const json::value& each) { return each.at("uid") == from.Uid(); };
    const bool isNear = server::NearnessOf(whom, from) >= server::Nearness::GuildMate;
    if (std::ranges::any_of(values::AsList(notes["invitations"]), isSame) || server::HasBlocked(whom, from.Uid())
        || std::ranges::count(values::AsList(notes["unheard"]), json::value(from.Uid())) > 0 || !MakeRoomForCall(notes, isNear))
        return;
    values::AsList(notes["invitations"])
        .push_back(json::object { { "id", from.Uid() }, { "uid", from.Uid() }, { "fid", whom.Uid() }, { "accept", 0 },
            { "near", isNear ? 1 : 0 }, { "datetime", from.Now() }, { "status", 1 }, { "friend", Person(from) } });
    if (!whom.IsResident())
        whom.Push("sig_boUser", { { "sigType", "worldBoss" }, { "user_worldboss_invite", Calls(whom) } });
    else
        whom.Later(std::clamp<int64_t>(from.DayZero() + dayLength - fight - from.Now(), 0, patience), "WorldBoss.endfight",
            { { "uid", whom.Uid() }, { "fid", from.Uid() }, { "hurt", UsualDamage(whom.Has("fight")) } });
}

/// Once a day, the two residents whose levels are nearest to the player's ask him for help.
void AskForHelp(Player& player)
{
    json::object& notes = player.Notes("worldboss");
    if (std::exchange(notes["asked"], true) == json::value(true))
        return;
    constexpr size_t askers = 2;
    const server::Players residents = server::ResidentsNear(player);
    for (size_t i = 0; i < std::min(askers, residents.size()); ++i)
        Invite(residents[i], player);
}

/// Returns the members of the player's guild, or his friends.
server::Players Near(Player& player, bool isGuild)
{
    server::Players near = player.Everybody();
    std::erase_if(near, [&](const Player& each) {
        return &each == &player
            || (isGuild ? each.Has("gid") != player.Has("gid") : server::NearnessOf(player, each) != server::Nearness::Friend);
    });
    return near;
}

/// Returns everything that the screen of the world boss shows.
json::object Enter(Player& player, const json::object&)
{
    AskForHelp(player);
    const auto ranking = Ranking(player, player.DayZero());
    json::array list;
    for (size_t i = 0; i < std::min(PlacesInRankings, ranking.size()); ++i)
        list.push_back(Line(player.Other(ranking[i].second), int64_t(i) + 1));
    const json::array invitations = Calls(player), log = values::AsList(player.Notes("worldboss")["log"]);
    return { { "base_worldboss", BossRows() }, { "base_worldboss_award", BandRows() },
        { "user_worldboss_boss", BossOf(player.DayZero()).id }, { "user_worldboss_ranking", Line(player, PlaceOf(ranking, player.Uid())) },
        { "user_worldboss_ranking_list", list }, { "user_worldboss_invite", invitations }, { "user_worldboss", log } };
}

const server::Share boss("worldboss", [](Player& player) { player.Notes("worldboss") = { { "day", player.DayZero() }, { "total", 0 } }; });

/// On a new day, sends the prize for the ranking of the last one, also to players who are away.
const server::Daily newDay("worldboss", [](Player& player) {
    const int64_t day = values::LongIn(player.Notes("worldboss"), "day"), total = values::LongIn(player.Notes("worldboss"), "total");
    if (!player.IsResident() && total > 0) {
        const int64_t place = PlaceOf(Ranking(player, day), player.Uid());
        const int32_t type = BossOf(day).id;
        const auto band = Rows<Base_worldboss_award>().First(
            [&](const Base_worldboss_award& row) { return row.type == type && row.start <= place && place <= row.end; });
        if (band)
            player.Mail({ "The world boss", "世界首领" },
                { "Your damage earned you rank {}. Here is your share.", "你的伤害位列第{}名，这是你的奖励。" }, band->award, place);
    }
    // Who began to help before midnight can still end that fight, also long after the reservation. HasPlace ignores expired ones.
    json::array coming = values::AsList(player.Notes("worldboss")["coming"]);
    const auto isOver = [&](const json::value& each) { return each.at("until").to_number<int64_t>() + dayLength < player.Now(); };
    values::EraseIf(coming, isOver);
    player.Notes("worldboss")
        = { { "day", player.DayZero() }, { "total", 0 }, { "lastDay", day }, { "lastTotal", total }, { "coming", coming } };
});

/// When the player buys another fight, one of the used ones no longer counts.
const server::Watch bought("attempt WorldBoss", [](Player& player, const server::Deed&) {
    json::object& notes = player.Notes("worldboss");
    notes["times"] = values::LongIn(notes, "times") - 1;
});

/// Returns whether the player has helped others less often than is possible in a day.
bool HasHelpsLeft(const Player& player) { return values::LongIn(player.Notes("worldboss"), "invite") < helpsOfADay; }

/// Throws a Refusal if the player has already helped others as often as he may today.
void CheckHelps(const Player& player)
{
    if (!HasHelpsLeft(player))
        throw server::Refusal({ "You can't help anybody else today.", "今日协助次数已用完" });
}

/// Throws a Refusal if enough others have helped the player already, or if the player has helped others as often as allowed today.
void CheckPlaces(Player& player)
{
    if (!HasHelpsLeft(player))
        throw server::Refusal(
            { "You have helped as often as you can today, so you can't ask for help.", "今日协助次数已用完，无法再求助" });
    if (std::ssize(values::AsList(player.Notes("worldboss")["helpers"])) >= mostHelpers)
        throw server::Refusal({ "Two others have helped you already.", "已经有两个人帮过你了" });
}

/// Returns whether the player can help others today.
bool CanHelp(const Player& player) { return server::HasUnlocked(player, l历练世界首领) && HasHelpsLeft(player); }

/// Calls the members of the guild in the chat, with a link to the player's boss.
void CallGuild(Player& player, const server::Players& members)
{
    constexpr int32_t worldBoss = 1; // the chat's code for links to the world boss
    server::CallInChat(player, members, worldBoss, /*prote=*/"",
        [](const Player& reader) { return reader.Say({ "Who'll help me against the world boss?", "谁来帮我打世界首领？" }); });
}

/// Adds a player's help to the damage of the caller's boss, unless there are enough helpers already.
void NoteHelp(json::object& notes, Player& helper, int64_t hurt)
{
    if (!HasPlace(notes, helper))
        return;
    notes["total"] = values::LongIn(notes, "total") + hurt;
    json::array& helpers = values::AsList(notes["helpers"]);
    const auto before = std::ranges::find_if(helpers, [&](const json::value& each) { return each.at("uid") == helper.Uid(); });
    if (before == helpers.end())
        helpers.push_back(json::object { { "uid", helper.Uid() }, { "hurt", hurt } });
    else
        before->as_object()["hurt"] = before->at("hurt").to_number<int64_t>() + hurt;
    json::array& log = values::AsList(notes["log"]);
    log.insert(log.begin(),
        json::object { { "id", helper.Now() }, { "uid", helper.Uid() }, { "fid", helper.Uid() }, { "hurt", hurt },
            { "datetime", helper.Now() }, { "friend", Person(helper) } });
}

/// Removes a player who has done less than a quarter of the damage `hurt` if the list of helpers is full, so that a resident can take the
/// place. Otherwise somebody could help only to keep better helpers away.
void MakeRoomForHelp(json::object& notes, int64_t hurt)
{
    constexpr int64_t muchMore = 4;
    json::array& helpers = values::AsList(notes["helpers"]);
    const auto didNothing = [&](const json::value& each) {
        return !server::IsResident(each.at("uid").to_number<int64_t>()) && each.at("hurt").to_number<int64_t>() * muchMore < hurt;
    };
    const auto idle = std::ranges::find_if(helpers, didNothing);
    if (std::ssize(helpers) < mostHelpers || idle == helpers.end())
        return;
    notes["total"] = values::LongIn(notes, "total") - idle->at("hurt").to_number<int64_t>();
    helpers.erase(idle);
}

/// Gives an attempt back if the player has begun a fight today but never received the reply.
void GiveBackUnseen(Player& player)
{
    if (const auto unseen = fights::ForgetUnseen(player, "worldboss"); unseen && unseen->isOfToday)
        player.Notes("worldboss")["times"] = values::LongIn(player.Notes("worldboss"), "times") - 1;
}

/// Starts a fight against the player's own boss. The attempt is used up at once; otherwise a player could repeat a bad fight by closing the
/// program.
json::object BeginOwn(Player& player, const json::object&)
{
    GiveBackUnseen(player);
    json::object& notes = player.Notes("worldboss");
    if (values::LongIn(notes, "times") >= FightsOfADay::WorldBoss)
        throw server::Refusal({ "No fights left today.", "今日挑战次数已用完" });
    notes["times"] = values::LongIn(notes, "times") + 1;
    fights::Begin(player, "worldboss");
    return { { "ok", 1 } };
}

/// Ends a player's fight against the boss of another one, whose request for help the player must have accepted.
void Help(json::object& notes, Player& player, int64_t hurt)
{
    json::array& coming = values::AsList(notes["coming"]);
    const auto place = std::ranges::find_if(coming, [&](const json::value& each) { return each.at("uid") == player.Uid(); });
    if (place == coming.end())
        throw server::Refusal({ "There was no battle.", "没有进行中的战斗" });
    coming.erase(place);
    NoteHelp(notes, player, hurt);
}

/// Ends a resident's fight against the boss of a player. Too many residents may have been asked, so this one may find no place: then it
/// tries again later if another helper has reserved the place, but may not fight after all. Returns whether there was a place.
bool HelpAsResident(json::object& notes, Player& resident, int64_t hurt, const json::object& params)
{
    MakeRoomForHelp(notes, hurt);
    if (HasPlace(notes, resident)) {
        NoteHelp(notes, resident, hurt);
        return true;
    }
    constexpr int64_t again = 60; // seconds until the next try
    const bool isReserved = std::ssize(values::AsList(notes["helpers"])) < mostHelpers;
    if (isReserved && resident.Now() + again < resident.DayZero() + dayLength)
        resident.Later(again, "WorldBoss.endfight", params);
    return false;
}

/// Ends a fight. The damage counts even after a defeat, and the player gets gold for it. Damage to another player's boss counts for that
/// player.
json::object EndFight(Player& player, const json::object& params)
{
    const int64_t hurt = std::min(MostDamage(player), params.at("hurt").to_number<int64_t>()), fid = params.at("fid").to_number<int64_t>();
    const bool isOwn = fid == 0 || fid == player.Uid();
    json::object& notes = (isOwn ? player : player.Other(fid)).Notes("worldboss");
    if (isOwn) {
        fights::End(player, "worldboss");
        notes["total"] = values::LongIn(notes, "total") + hurt;
    } else if (!player.IsResident())
        Help(notes, player, hurt);
    else if (!HelpAsResident(notes, player, hurt, params))
        return {};
    json::object line = Line(player, PlaceOf(Ranking(player, player.DayZero()), player.Uid()));
    if (!isOwn)
        line["hurt"] = std::to_string(hurt); // a helper sees his own damage as the result
    if (!isOwn && !player.Other(fid).IsResident()) {
        json::object news = Enter(player.Other(fid), {});
        news["sigType"] = "worldBoss";
        player.Other(fid).Push("sig_boUser", std::move(news));
    }
    return { { "ok", 1 }, { "user_worldboss_ranking", line }, { "addWards", player.Give(fmt::format("gold:{}", 500 + hurt / 8)) } };
}

/// The red dot for requests for help that the player can still accept today.
const server::Red asked(
    RedMessage::RedType::WorldBossInvite, [](const Player& player) { return HasHelpsLeft(player) && !Calls(player).empty(); });

/// The red dot for new entries in the list of helpers.
const server::Red helped(RedMessage::RedType::WorldBossAccept, [](const Player& player) {
    const json::object& notes = player.Notes("worldboss");
    const json::array& log = values::RowsIn(notes, "log");
    return !log.empty() && log.front().at("datetime").to_number<int64_t>() > values::LongIn(notes, "seen");
});

const server::Answers answers {
    { "WorldBoss.init", "read? flag",
        [](Player& player, const json::object& params) {
            GiveBackUnseen(player);
            if (params.contains("read")) // the client has opened the list of helpers
                player.Notes("worldboss")["seen"] = player.Now();
            return Enter(player, params);
        } },
    { "WorldBoss.accept_self", "", BeginOwn },
    { "WorldBoss.invite", "fid player",
        [](Player& player, const json::object& params) -> json::object {
            CheckPlaces(player);
            Invite(player, player.Other(params.at("fid")));
            return {};
        } },
    { "WorldBoss.invite_once", "type number",
        [](Player& player, const json::object& params) -> json::object {
            const bool isGuild = params.at("type").to_number<int32_t>() == 0;
            if (isGuild && player.Has("gid") < 1)
                throw server::Refusal({ "Join a guild first.", "请先加入公会" });
            CheckPlaces(player);
            server::RefuseFlood(player, isGuild ? server::GuildOf(player) : "");
            const server::Players near = Near(player, isGuild);
            if (near.empty())
                throw server::Refusal(isGuild ? server::Words { "You are the only one in your guild.", "公会中没有其他成员" }
                                              : server::Words { "You have no friends yet.", "还没有好友" });
            // If friends are online who could help, residents wait for some minutes before they do.
            const bool isSomebodyHere
                = std::ranges::any_of(near, [](const Player& each) { return !each.IsResident() && each.IsHere() && CanHelp(each); });
            for (Player& each : near)
                Invite(player, each, isSomebodyHere ? 300 : 20);
            if (isGuild)
                CallGuild(player, near);
            return {};
        } },
    { "WorldBoss.accept", "fid player",
        [](Player& player, const json::object& params) -> json::object {
            CheckHelps(player);
            Player& caller = player.Other(params.at("fid"));
            const json::array& calls = values::AsList(player.Notes("worldboss")["invitations"]);
            if (std::ranges::none_of(calls, [&](const json::value& each) { return each.at("uid") == params.at("fid"); }))
                throw server::Refusal({ "There is no such invitation any more.", "该邀请已失效" });
            if (!MayHelp(caller, player))
                throw server::Refusal({ "Two others have helped already.", "已经有两个人帮忙了" });
            constexpr int64_t longest = 300; // seconds for which the helper's place is reserved
            values::AsList(caller.Notes("worldboss")["coming"])
                .push_back(json::object { { "uid", player.Uid() }, { "until", player.Now() + longest } });
            json::object& notes = player.Notes("worldboss");
            json::array& invitations = values::AsList(notes["invitations"]);
            const auto isTaken = [&](const json::value& each) { return each.at("uid") == params.at("fid"); };
            if (const auto taken = std::ranges::find_if(invitations, isTaken); taken != invitations.end())
                invitations.erase(taken);
            notes["invite"] = values::LongIn(notes, "invite") + 1;
            return { { "user_worldboss_invite", Calls(player) } };
        } },
    { "WorldBoss.clear_invite", "",
        [](Player& player, const json::object&) -> json::object {
            values::AsList(player.Notes("worldboss")["invitations"]).clear();
            return {};
        } },
    { "WorldBoss.clear_worldboss", "",
        [](Player& player, const json::object&) -> json::object {
            values::AsList(player.Notes("worldboss")["log"]).clear();
            return {};
        } },
    { "WorldBoss.endfight", "fid number, hurt number", EndFight },
};

}
