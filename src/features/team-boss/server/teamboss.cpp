#include "servers/fights.h"
#include "servers/matches.h"
#include "servers/present.h"
#include "servers/residents.h"
#include "servers/roomguests.h"
#include "servers/speaker.h"
#include "servers/speaking.h"

#include "core/globaldata.h"
#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/fightsofaday.h"
#include "data/team-boss/teambosses.h"
#include "data/team-boss/teambossteams.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"

// The server's part of fights of teams against a boss: which boss is available, whom a player can invite, and what a victory brings.

namespace {

using server::Player;

constexpr int64_t day = 86'400, showDays = 3;
constexpr size_t robots = TeamBosses::Places - 1; // the number of robots that fill a team

/// Returns which boss is there at this time, as a value of Base_teamboss::bossid. Each one stays for three days.
int64_t BossAt(int64_t time)
{
    int64_t bosses = 1;
    for (const auto& row : Rows<Base_teamboss>().All())
        bosses = std::max<int64_t>(bosses, row->bossid);
    return 1 + time / (showDays * day) % bosses;
}

/// Tells the client which boss is available.
void Show(Player& player)
{
    const int64_t turn = player.Now() / (showDays * day);
    // "et" is when the last day of this boss begins.
    player.Record("user_teamboss_show") = { { "id", 1 }, { "bossid", BossAt(player.Now()) }, { "et", (turn + 1) * showDays * day - day } };
}

/// Returns the record of the player's fights against a boss today. Creates it if there is none.
json::object& Fought(Player& player, int64_t cid)
{
    if (!player.HasRow("user_teamboss", cid, "cid"))
        player.Add("user_teamboss", { { "cid", cid }, { "roomid", 0 }, { "lead", 0 }, { "num", 0 }, { "buynum", 0 } });
    return player.Row("user_teamboss", cid, "cid");
}

/// Stores the available boss in a new player's records.
const server::Share show("teamboss", Show);

/// Runs each day: updates the available boss, and gives back the fights.
const server::Daily newDay("teamboss", [](Player& player) {
    Show(player);
    for (json::value& row : player.Rows("user_teamboss")) {
        row.as_object()["num"] = 0;
        row.as_object()["buynum"] = 0;
    }
});

/// The player has bought one more fight. `deed.id` is the boss.
const server::Watch bought("attempt TeamBoss", [](Player& player, const server::Deed& deed) {
    json::object& fought = Fought(player, deed.id);
    fought["num"] = std::max<int64_t>(0, fought["num"].to_number<int64_t>() - 1);
    fought["buynum"] = fought["buynum"].to_number<int64_t>() + 1;
});

Ptr<Base_teamboss> BossOf(const json::object& params, std::string_view key)
{
    if (const auto boss = Rows<Base_teamboss>().Find(values::ParsedInt(params.at(key))))
        return boss;
    throw server::Refusal({ "There is no such boss.", "没有这个首领" });
}

/// Returns the data of a player for the lists of those who can be invited.
json::object Brief(Player& player)
{
    const json::object& user = player.All().at("user").as_object();
    return { { "uid", player.Uid() }, { "status", player.IsHere() ? 1 : 0 }, { "fight", user.at("fight") }, { "lv", user.at("lv") },
        { "name", user.at("name") }, { "dressid", player.Coat() }, { "roleId", user.at("roleId") } };
}

bool AreInOneGuild(const Player& player, const Player& other) { return player.Has("gid") > 0 && other.Has("gid") == player.Has("gid"); }

/// Returns the friends and guild members whom the player can invite, with real players before residents (players simulated by the server).
json::object Ready(Player& player, const json::object&)
{
    json::array near, guild;
    server::Players all = player.Everybody();
    std::stable_partition(all.begin(), all.end(), [](const Player& each) { return !each.IsResident(); });
    for (Player& each : all) {
        if (&each == &player)
            continue;
        if (server::NearnessOf(player, each) == server::Nearness::Friend)
            near.push_back(Brief(each));
        if (AreInOneGuild(player, each))
            guild.push_back(Brief(each));
    }
    return { { "user_teamBoss_friends_list", near }, { "user_guild_teamBoss_friends_list", guild } };
}

/// Returns the room of a team, as a stop of residents.
server::RoomStop StopAt(const std::string& room) { return { .room = room, .lobby = "TeamBoss" + GlobalData::I()->roomnetPVELobby() }; }

/// Invites another player or a resident into a team.
json::object Invite(Player& player, const json::object& params)
{
    server::RefuseFlood(player);
    Player& other = player.Other(params.at("invite_uid"));
    if (server::NearnessOf(player, other) < server::Nearness::GuildMate)
        throw server::Refusal({ "Only friends and members of the guild can be invited.", "只能召集好友和公会成员" });
    server::RoomStop stop = StopAt(values::TextForm(params.at("room_id")));
    stop.hesitation = player.Chance().Between(2, 6); // as a real player would need some time to react
    server::GoToRoom(other, player, { stop });
    if (server::MayAsk(player, other)) // A caller on somebody's blacklist gets the same answer as others, and doesn't learn about it.
        other.Push("sig_boUser",
            { { "sigType", "inviteTeamBoss" }, { "uid", player.Uid() }, { "name", player.Record("user")["name"] },
                { "type", values::TextForm(params.at("type")) }, { "invite_uid", params.at("invite_uid") },
                { "room_id", params.at("room_id") } });
    return { { "ok", 1 } };
}

/// Sends the invitation as a line of the world chat; a tap on it leads into the room. Without `show`, only the player sees it.
json::object InviteAll(Player& player, const json::object& params)
{
    constexpr int32_t teamBoss = 5; // the chat's code for invitations to a team boss
    server::RefuseFlood(player, server::everybody);
    const auto boss = BossOf(params, "id");
    const auto callFor = [&boss](const Player& reader) {
        const server::Speaking language(reader); // for the boss's name, too
        return fmt::format(
            fmt::runtime(server::Say({ "Who'll fight {} with me?", "谁和我一起挑战{}？" })), Rows<Base_teamboss>().Find(boss->id)->name);
    };
    if (values::ParsedBool(params.at("show"))) {
        server::CallInChat(player, player.Everybody(), teamBoss, params.at("prote"), callFor);
        const std::string room = TeamBosses::ReadInvitation(values::TextForm(params.at("prote"))).first;
        server::AnswerCall(player, player.Everybody(), StopAt(room));
    }
    return { { "name", server::Speaker(player) }, { "msg", callFor(player) } };
}

/// Returns robots for the player's team: the residents whose level is nearest to the player's.
json::object Robots(Player& player, const json::object& params)
{
    BossOf(params, "id");
    server::Players all = server::ResidentsNear(player);
    all.erase(all.begin() + std::ptrdiff_t(std::min(all.size(), 2 * robots)), all.end());
    json::array players;
    while (players.size() < robots && !all.empty()) {
        const size_t next = player.Chance().Below(all.size());
        json::object card = all[next].get().Card();
        card.erase("fight"); // The card's power is that of all the resident's heroes, but only one of them fights here.
        card["coe"] = server::teamMateFactors;
        players.push_back(std::move(card));
        all.erase(all.begin() + std::ptrdiff_t(next));
    }
    return { { "players", players } };
}

/// Throws a Refusal if the player has no fights against this boss left today.
void CheckFights(Player& player, int64_t cid)
{
    if (Fought(player, cid)["num"].to_number<int64_t>() >= FightsOfADay::TeamBoss)
        throw server::Refusal({ "No fights against this boss are left today.", "今日对该首领的挑战次数已用完" });
}

using Prizes = std::vector<std::pair<const char*, std::string>>;

/// Returns what a victory brings, with the keys under which the client expects each prize. Larger teams and the best player of a team get
/// more.
Prizes PrizesOf(const Base_teamboss& boss, const matches::Team& team)
{
    const std::string* awards[] { &boss.award1, &boss.award2, &boss.award3, &boss.award4 };
    const std::string* extras[] { nullptr, &boss.extra_award2, &boss.extra_award3, &boss.extra_award4 };
    const size_t others = size_t(std::clamp<int64_t>(team.others, 0, std::ssize(awards) - 1));
    Prizes prizes { { "nol_award", *awards[others] } };
    if (extras[others] && !extras[others]->empty())
        prizes.emplace_back("extra_award", *extras[others]);
    if (team.isBest && others > 0 && !boss.mvp_award.empty())
        prizes.emplace_back("mvp_award", boss.mvp_award);
    return prizes;
}

/// Gives the attempt back that a fight has used up. Does nothing without a fight, or if it began yesterday (see fights::Ended).
void GiveBack(Player& player, const Base_teamboss& boss, const std::optional<fights::Ended>& fight)
{
    if (fight && fight->isOfToday)
        Fought(player, boss.id)["num"] = Fought(player, boss.id)["num"].to_number<int64_t>() - 1;
}

/// Ends a fight, and returns what the player has won. The attempt was used up at the beginning; the player gets it back only if the battle
/// server was lost.
Prizes Close(Player& player, const Base_teamboss& boss, matches::End end, const matches::Team& team)
{
    const auto fight = fights::Take(player, matches::boss);
    if (end == matches::End::Gone)
        GiveBack(player, boss, fight);
    const bool isAnother = team.boss != 0 && team.boss != boss.id; // a client may name a greater boss than that of its room
    if (end != matches::End::Won || isAnother)
        return {};
    player.Did("teamboss", 1, boss.id);
    return PrizesOf(boss, team);
}

/// Ends a fight whose result the player hasn't seen, for example because the client was closed. After a victory, the prize comes by mail. A
/// fight beside robots doesn't count if it never began on the player's screen.
void CloseUnseen(Player& player)
{
    const json::value begun = fights::Open(player, matches::boss);
    const auto boss = begun.is_null() ? nullptr : Rows<Base_teamboss>().Find(values::ParsedInt(begun));
    if (boss && !matches::IsInRoom(player, matches::boss))
        GiveBack(player, *boss, fights::ForgetUnseen(player, matches::boss));
    const matches::End end = matches::Of(player, matches::boss);
    if (!boss || end == matches::End::Unknown)
        return;
    std::vector<std::string> prizes;
    for (const auto& [name, prize] : Close(player, *boss, end, matches::TeamOf(player, matches::boss)))
        prizes.push_back(prize);
    if (!prizes.empty())
        player.Mail({ "Your team has won", "你的队伍获胜了" }, { "{} is defeated. Here is your share.", "{}已被击败，这是你的奖励。" },
            values::Join(prizes), boss->name);
}

/// Calls CloseUnseen for a fight whose result the player doesn't see.
const matches::WhenLeft left(matches::boss, CloseUnseen);
/// Gives the attempt back as soon as the battle server has failed, since clients send no request after such a fight.
const server::Watch gone("PK.fightGone", [](Player& player, const server::Deed&) {
    if (matches::Of(player, matches::boss) == matches::End::Gone)
        CloseUnseen(player);
});

/// Refuses a fight against a boss who isn't there, or whom the player's level hasn't opened yet. The bosses in the areas of robots have the
/// `bossid` 0 and are always there. A team may have gathered before its boss left, so that one can be fought for another hour.
void CheckIsThere(const Player& player, const Base_teamboss& boss)
{
    constexpr int64_t hour = 3600;
    const bool isThere = boss.bossid == 0 || boss.bossid == BossAt(player.Now()) || boss.bossid == BossAt(player.Now() - hour);
    if (player.Has("lv") < boss.openlv)
        throw server::Refusal({ "Your level is too low.", "等级不足" });
    if (!isThere)
        throw server::Refusal({ "This boss isn't there now.", "该首领现在不在" });
}

/// Handles the request to start a fight against a team boss, which uses up an attempt.
json::object Begin(Player& player, const json::object& params)
{
    const auto boss = BossOf(params, "cid");
    CheckIsThere(player, *boss);
    CloseUnseen(player);
    CheckFights(player, boss->id);
    json::object& fought = Fought(player, boss->id);
    fought["num"] = fought["num"].to_number<int64_t>() + 1;
    matches::Begin(player, matches::boss, params, boss->id);
    return { { "ok", 1 }, { "FT", 1 } }; // "FT": the fight's number, which the client sends back
}

/// Returns the team as the client describes it. Fights beside robots run on the player's own machine, so the server can't check it.
matches::Team ToldTeam(const json::object& params)
{
    return { std::ssize(values::Split(values::TextIn(params, "UidList"))), values::LongIn(params, "mvp") == 1 };
}

/// The client's request for the result of its fight. It counts only once, and only if the fight was begun. In a room with other players, a
/// victory counts only when the battle server has confirmed it, but a player may give up at any time. Players whose hero has fallen
/// ("fell") leave before the others, and still get a share if those win.
json::object End(Player& player, const json::object& params)
{
    using enum matches::End;
    const auto boss = BossOf(params, "cid");
    fights::Require(player, matches::boss, boss->id);
    const bool isInRoom = matches::IsInRoom(player, matches::boss), saysWon = params.at("win") == 1,
               hasFallen = values::LongIn(params, "fell") == 1;
    const matches::End end = matches::Of(player, matches::boss);
    // The battle server hasn't reported a victory yet. When it does, the prize comes by mail.
    if (matches::LeaveIfEarly(player, matches::boss, saysWon || hasFallen ? 1 : 0))
        return { { "ok", 1 } };
    const matches::Team team = isInRoom ? matches::TeamOf(player, matches::boss) : ToldTeam(params);
    json::object reply { { "ok", 1 } };
    for (const auto& [name, prize] : Close(player, *boss, end != Unknown ? end : saysWon ? Won : Lost, team))
        reply[name] = player.Give(prize);
    return reply;
}

const server::Answers answers {
    { "TeamBoss.GetShowTime", "",
        [](Player& player, const json::object&) -> json::object {
            Show(player);
            return { { "user_teamboss_show", player.Record("user_teamboss_show") } };
        } },
    { "TeamBoss.readyFight", "", Ready },
    { "TeamBoss.inviteFight", "invite_uid player, room_id text, type number", Invite },
    { "TeamBoss.GetRobotPet", "id number", Robots },
    { "PK.inviteOther", "id number, prote text 300, show flag", InviteAll },
    { "PK.startPVE", "cid number, unique_code? text 128", Begin },
    { "PK.endPVE", "cid number, win 0-2, UidList? ids, mvp? 0-1, fell? 0-1", End },
};

}
