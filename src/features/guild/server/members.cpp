#include "features/guild/server/guilds.h"

#include "data/base/dbhandle.h"
#include "data/guild/records.h"
#include "data/guild/rows.h"
#include "features/guild/model/guildrules.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "servers/present.h"
#include "servers/unclaimed.h"

// Requests about the members of a guild: duties, sign-ins, and the leader's decisions.

namespace {

using namespace guilds;
using server::Refusal;

constexpr int64_t day = 86'400;

json::object Members(Player& player, const json::object&)
{
    Guild guild = Guild::Of(player);
    return { { "user_guild", guild.Shown(player) }, { "user_guild_member", guild.Rows() } };
}

json::object CountOnline(Player& player, const json::object&)
{
    Guild guild = Guild::Of(player);
    const server::Players members = guild.Members();
    return { { "num", std::ranges::count_if(members, [](const Player& member) { return member.IsHere(); }) } };
}

// ---- Duties ----

enum class Order : int32_t { HandOver, Dismiss, Appoint, Remove };

void CheckLeader(Player& player)
{
    if (DutyOf(player) != Leader)
        throw Refusal({ "Only the leader may do this.", "只有会长可以操作" });
}

/// Makes a member an elder, if the guild's level allows another one.
void Appoint(Guild& guild, Player& member)
{
    const auto level = DBH().SelectFirstDB<Base_guild>("base_guild", fmt::format("lv={}", guild.Number("lv")));
    const server::Players members = guild.Members();
    if (!level || std::ranges::count_if(members, [](const Player& each) { return DutyOf(each) == Elder; }) >= level->elders)
        throw Refusal({ "There are enough elders.", "长老人数已满" });
    OwnRow(member)["duty"] = int64_t(Elder);
    member.Did("guild duty");
    guild.Write({ "{} is an elder now.", "{}成为长老" }, values::TextForm(member.Record("user")["name"]), Line::Promoted);
}

/// Returns whether a member has taken part in any activity of the guild today. If so, he can't join another guild until tomorrow, where he
/// could get the same awards again.
bool HasTakenPart(Player& member)
{
    const std::vector<int32_t> counters = values::Numbers(values::TextForm(OwnRow(member)["active"]));
    return std::ranges::any_of(counters, [](int32_t count) { return count > 0; });
}

/// Removes a member from the guild. `by` must have a higher duty.
void Remove(Guild& guild, Player& by, Player& member)
{
    if (DutyOf(member) >= DutyOf(by))
        throw Refusal({ "You may not remove this member.", "无权将该成员移出公会" });
    guild.Write({ "{} was removed from the guild.", "{}被请出公会" }, values::TextForm(member.Record("user")["name"]), Line::Gone);
    // 0 lets him join another guild at once; otherwise one guild could accept and remove new players to keep them from all others
    const int64_t today = HasTakenPart(member) ? member.DayZero() : 0;
    if (IsPaidFor(member, member.DayZero()))
        member.Did("guild day ends early"); // sends the prizes of today
    guild.SendAway(member);
    member.Record("user")["exitTime"] = today;
    OwnRow(member)["exitTime"] = today > 0 ? today + day : 0;
    member.Push("sig_boUser", { { "sigType", "evict" } });
    if (!member.IsHere() && !member.IsResident()) { // the message above reaches only members who are online
        const std::string name = guild.Text("name");
        member.Mail({ name.c_str(), name.c_str() }, { "You no longer belong to the guild.", "你已离开公会。" });
    }
}

/// Carries out an order about another member: to hand the guild over to him, to make him an elder, to end that, or to remove him.
json::object Manage(Player& player, const json::object& params)
{
    Guild guild = Guild::Of(player);
    Player& member = player.Other(params.at("fid"));
    const auto order = static_cast<Order>(values::ParsedInt(params.at("type")));
    if (&member == &player || member.Has("gid") != guild.Id())
        throw Refusal({ "There is no such member.", "没有这个成员" });
    if (order != Order::Remove) // elders may remove members, too
        CheckLeader(player);
    switch (order) {
    case Order::HandOver:
        guild.Lead(member);
        guild.ForgetCalled();
        break;
    case Order::Dismiss:
        OwnRow(member)["duty"] = int64_t(Ordinary);
        guild.ForgetCalled();
        break;
    case Order::Appoint: Appoint(guild, member); break;
    case Order::Remove: Remove(guild, player, member); break;
    default: throw Refusal({ "There is no such order.", "没有这项操作" });
    }
    json::array rows = guild.Rows();
    if (order == Order::Remove)
        rows.push_back(Guild::RowOf(member)); // a row without a guild, so that the client removes the member from its list
    return { { "user_guild_member", std::move(rows) } };
}

// ---- Sign-ins ----

/// Returns the settings of the guild's sign-in.
Base_guild_sign SignRow()
{
    const auto row = DBH().SelectFirstDB<Base_guild_sign>("base_guild_sign");
    return row ? *row : Base_guild_sign();
}

/// Returns what the guild's information and its sign-in show: the guild's record and all members.
json::object OpenSign(Player& player, const json::object&) { return Members(player, {}); }

/// Returns the awards for a sign-in, raised by the guild's research in sign-ins.
std::string WithBonus(Guild& guild, std::string_view awards)
{
    User_guild record;
    record.SetData(guild.Record());
    const auto science = record.GetUserGuildScience(GuildScienceType::ATTEND);
    const int64_t bonus = science ? science->Count() : 0;
    std::vector<std::string> more;
    for (const std::string& award : values::Split(awards))
        more.push_back(
            fmt::format("{}:{}", values::Entry(award, 0, ':'), values::ParseLong(values::Entry(award, 1, ':')) * (100 + bonus) / 100));
    return values::Join(more);
}

/// Signs the player in for today, and pays the award. With "type", he has chosen the expensive way.
json::object Sign(Player& player, const json::object& params)
{
    Guild guild = Guild::Of(player);
    json::object& row = OwnRow(player);
    if (values::ParsedLong(row["signTime"]) >= player.DayZero())
        throw Refusal({ "You have already checked in today.", "今日已签到" });
    const Base_guild_sign sign = SignRow();
    const size_t kind = params.contains("type") ? 1 : 0;
    const std::string cost(values::EntryOfAll(sign.cost, kind, '|'));
    player.Take(cost);
    row["signTime"] = player.Now();
    guild.Record()["signNum"] = guild.Number("signNum") + 1;
    Count(player, Activity::Sign);
    const std::string awards = Give(player, WithBonus(guild, values::EntryOfAll(sign.signAward, kind, '|')), LimitFor(cost));
    guild.Tell();
    return { { "addWards", awards } };
}

/// Opens a reward box, once enough members have signed in.
json::object OpenBox(Player& player, const json::object& params)
{
    Guild guild = Guild::Of(player);
    const Base_guild_sign sign = SignRow();
    const auto index = static_cast<size_t>(values::ParsedLong(params.at("index")));
    std::vector<std::string> flags = values::SplitAll(values::TextForm(OwnRow(player)["signAward"]));
    const std::vector<int32_t> needed = values::Numbers(sign.signNum);
    flags.resize(needed.size(), "0");
    if (index >= flags.size() || flags[index] != "0" || guild.Number("signNum") < needed[index])
        throw Refusal({ "This chest can't be opened now.", "该宝箱现在无法开启" });
    flags[index] = "1";
    OwnRow(player)["signAward"] = values::Join(flags);
    return { { "addWards", Give(player, values::EntryOfAll(sign.award, index, '|')) } };
}

/// Sends the boxes that the player could have claimed for this number of sign-ins.
void SendBoxes(Player& player, int32_t count)
{
    const Base_guild_sign sign = SignRow();
    std::vector<std::string> states
        = values::Split(GuildRules::BoxStates(values::TextForm(OwnRow(player)["signAward"]), sign.signNum, count));
    std::vector<std::string> prizes;
    for (size_t i = 0; i < states.size(); ++i) {
        if (states[i] == "1") // can be claimed
            prizes.emplace_back(values::EntryOfAll(sign.award, i, '|'));
        states[i] = states[i] == "0" ? "0" : "1"; // the record has "1" for a claimed box
    }
    OwnRow(player)["signAward"] = values::Join(states);
    server::SendUnclaimed(player, { "Guild check-in chests", "公会签到宝箱" }, values::Join(prizes));
}

/// Sends the boxes that stood open at the end of the player's last day in the game, unless that was done before.
void SendBoxes(Player& player, Guild& guild)
{
    const int64_t last = server::LastVisit(player);
    const json::value* count = guild.Kept("signs", last);
    const bool wasMember = values::ParsedLong(OwnRow(player).at("timeJoin")) < last + day;
    if (!count || !wasMember || values::LongIn(player.Notes("signs"), "paid") == last)
        return;
    player.Notes("signs")["paid"] = last;
    SendBoxes(player, int32_t(values::ParsedLong(*count)));
}

/// A member who leaves the guild gets the boxes for today's sign-ins at once.
const server::Watch removed("guild day ends early", [](Player& player, const server::Deed&) {
    if (server::LastVisit(player) >= player.DayZero())
        SendBoxes(player, int32_t(Guild::Of(player).Number("signNum")));
});

/// Residents, who are played by the server, sign in each day and donate gold three times. This is what both bring together.
constexpr int64_t devoteOfResident = 40, experienceOfResident = 340;

bool IsActiveResident(const Player& member) { return member.IsResident() && member.IsHere(); }

const server::Daily today("guild", [](Player& player) {
    ForgetLostGuild(player);
    if (player.Has("gid") > 0 && !player.IsResident()) {
        Guild guild = Guild::Of(player);
        SendBoxes(player, guild);
        guild.Deliver(player);
    }
    json::object& row = OwnRow(player);
    row["todayDevote"] = 0;
    row["devotenum"] = 0;
    row["signAward"] = "0,0,0,0";
    row["active"] = "0,0,0,0,0";
    if (IsActiveResident(player))
        Give(player, fmt::format("devote:{}", devoteOfResident));
});

/// Starts a guild's new day with what the residents do for it.
const EachDay signs([](Guild& guild) {
    const server::Players members = guild.Members();
    const int64_t count = std::ranges::count_if(members, IsActiveResident);
    guild.Record()["signNum"] = count;
    guild.GainExperience(count * experienceOfResident);
});

// ---- The leader's decisions ----

json::object ChangeNote(Player& player, const json::object& params)
{
    Guild guild = Guild::Of(player);
    CheckLeader(player);
    guild.Record()["note"] = GuildRules::Notice(values::Text(params.at("note")));
    guild.Tell();
    return {};
}

json::object ChangeIcon(Player& player, const json::object& params)
{
    Guild guild = Guild::Of(player);
    CheckLeader(player);
    const auto part = DBH().SelectFirstDB<Base_guildIcon>("base_guild_icon", fmt::format("id={}", values::ParsedInt(params.at("iconid"))));
    User_guild record;
    record.SetData(guild.Record());
    if (!part || part->icon_type != GuildRules::Picture || !GuildRules::IsUnlocked(*part, &record))
        throw Refusal({ "This emblem has to be earned first.", "该图案尚未解锁" });
    guild.Record()["iconid"] = part->id;
    guild.Record()["newicon"] = false;
    guild.Tell();
    return { { "user_guild", guild.Shown(player) } };
}

/// Changes the conditions for joining the guild. Those that `params` doesn't contain stay as they are.
json::object ChangeClaim(Player& player, const json::object& params)
{
    Guild guild = Guild::Of(player);
    CheckLeader(player);
    json::object& record = guild.Record();
    if (const json::value* lv = params.if_contains("lv"))
        record["lvclaim"] = std::clamp<int64_t>(values::ParsedLong(*lv), 0, 99);
    if (const json::value* fight = params.if_contains("fight"))
        record["fightclaim"] = std::clamp<int64_t>(values::ParsedLong(*fight), 0, 99'999'999);
    if (const json::value* isOpen = params.if_contains("auto"))
        record["auto"] = values::ParsedInt(*isOpen) == 1;
    guild.Tell();
    return {};
}

json::object Log(Player& player, const json::object&) { return { { "user_guild_log", Guild::Of(player).Log() } }; }

/// Updates the guild's data before others see this player, who may not have opened the guild today.
const server::Watch shown("shown", [](Player& player, const server::Deed&) {
    if (player.Has("gid") > 0)
        Guild::Of(player);
});

/// Updates the name of the leader in the guild's record when he changes it.
const server::Watch renamed("Main.ResetName", [](Player& player, const server::Deed&) {
    if (player.Has("gid") < 1 || DutyOf(player) != Leader)
        return;
    Guild guild = Guild::Of(player);
    guild.Record()["leadername"] = player.Record("user")["name"];
    guild.Tell();
});

const server::Answers answers { { "Guild.guildMember", "", Members }, { "Guild.onlineNum", "", CountOnline },
    { "Guild.manageGuild", "fid player, type 0-3", Manage }, { "Guild.openSign", "", OpenSign }, { "Guild.sign", "type? number", Sign },
    { "Guild.AddAward", "index number", OpenBox }, { "Guild.changeNote", "note text 1000", ChangeNote },
    { "Guild.changeIcon", "iconid number", ChangeIcon }, { "Guild.changeClaim", "lv? number, fight? number, auto? 0-1", ChangeClaim },
    { "Guild.guildLog", "", Log } };

}
