#include "features/guild/server/guilds.h"

#include "boot/role/rolenames.h"
#include "data/base/dbhandle.h"
#include "data/dots/redtype.h"
#include "data/guild/rows.h"
#include "data/texts/rows.h"
#include "data/unlocks/btnfunccelltype.h"
#include "platform/text/lines.h"
#include "platform/ui/richtext.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/greeting.h"
#include "servers/levels.h"
#include "servers/present.h"
#include "servers/reds.h"
#include "servers/residents.h"
#include "servers/speaker.h"

// Requests for searching, founding, joining and leaving a guild.

namespace {

using namespace guilds;
using server::Refusal;

constexpr size_t page = 50;

/// Returns the open applications to a guild, for changes.
json::array& Applicants(Guild& guild) { return values::AsList(guild.Notes("applications")["list"]); }

/// Returns a function that tells whether an application comes from this player.
auto IsOf(int64_t uid)
{
    return [uid](const json::value& application) { return application.at("uid") == uid; };
}
/// Returns the position of a player's application in the list, or the list's end.
auto Application(json::array& applicants, int64_t uid) { return std::ranges::find_if(applicants, IsOf(uid)); }

/// Returns a player's application to this guild, or null. It only reads, since it is called for all guilds, and changeable data would have
/// to be copied.
const json::value* ApplicationTo(const Guild& guild, int64_t uid)
{
    const json::value* notes = guild.Noted("applications");
    const json::value* list = notes ? notes->as_object().if_contains("list") : nullptr;
    if (!list)
        return nullptr;
    const json::array& applicants = list->as_array();
    const auto found = std::ranges::find_if(applicants, IsOf(uid));
    return found == applicants.end() ? nullptr : &*found;
}

/// Stores the number of open applications for every member, since any of them may become an elder, who can answer them.
void CountApplicants(Guild& guild)
{
    const int64_t waiting = std::ssize(Applicants(guild));
    for (Player& member : guild.Members())
        if (!member.IsResident())
            member.Notes("applicants")["waiting"] = waiting;
}

/// Updates the player's copies of the guild's data at the login, because the notice is in the language that the client has then.
const server::Greeting back([](Player& player, json::object&) {
    if (player.IsResident())
        return;
    ForgetLostGuild(player);
    if (player.Has("gid") < 1)
        return;
    Guild guild = Guild::Of(player);
    player.Record("user_guild") = guild.Shown(player);
    player.Notes("applicants")["waiting"] = std::ssize(Applicants(guild));
});

/// Removes a player's application. Returns whether there was one.
bool Withdraw(Guild& guild, int64_t uid)
{
    if (!ApplicationTo(guild, uid))
        return false;
    json::array& applicants = Applicants(guild);
    applicants.erase(Application(applicants, uid));
    CountApplicants(guild);
    return true;
}

/// Returns the applications of a player to all guilds.
json::array ApplicationsOf(Player& player)
{
    json::array all;
    for (const Guild& guild : Guild::All(player))
        if (const json::value* application = ApplicationTo(guild, player.Uid()))
            all.push_back(*application);
    return all;
}

/// Returns how many members the guild can have at its level.
int64_t MostMembers(const Guild& guild)
{
    const auto row = DBH().SelectFirstDB<Base_guild>("base_guild", fmt::format("lv={}", guild.Number("lv")));
    return row ? row->max : 0;
}
bool IsFull(const Guild& guild) { return guild.Number("num") >= MostMembers(guild); }

/// Throws if the player may not join a guild: because of his level, because he has one, or because he has left one too recently.
void CheckFree(Player& player)
{
    if (!server::HasUnlocked(player, g公会))
        throw Refusal({ "Your level is too low for guilds.", "等级不足，公会尚未开启" });
    if (player.Has("gid") > 0)
        throw Refusal({ "You belong to a guild already.", "你已加入公会" });
    if (const int64_t left = values::ParsedLong(OwnRow(player)["exitTime"]) - player.Now(); left > 0)
        throw Refusal({ "You can join a guild again in {:02}:{:02}.", "还需等待{:02}:{:02}才能再次加入或创建公会" }, "err1",
            (left + 59) / 3600, (left + 59) / 60 % 60);
}

/// Returns why a player can't apply, or null.
std::optional<server::Words> Objection(const Player& player, const Guild& guild)
{
    if (IsFull(guild))
        return server::Words { "This guild is full.", "公会人数已满" };
    if (player.Has("lv") < guild.Number("lvclaim") || player.Has("fight") < guild.Number("fightclaim"))
        return server::Words { "This guild wants stronger members.", "未达到该公会的入会要求" };
    return std::nullopt;
}

/// Returns whether a guild has this name, or one that looks like it.
bool IsTaken(const Player& player, const std::string& name)
{
    return std::ranges::any_of(player.AllShared("guild"), [looks = RoleNames::LooksOf(name)](const auto& guild) {
        return RoleNames::LooksOf(guild.second->at("record").at("name").as_string()) == looks;
    });
}

/// Returns whether the guild would accept this player at once.
bool IsOpenTo(const Player& player, const Guild& guild) { return guild.Record().at("auto") == true && !Objection(player, guild); }

/// Lets a resident leave his guild and found one that accepts everybody. Returns its id.
int64_t FoundOpen(Player& founder)
{
    if (founder.Has("gid") > 0)
        Guild::Of(founder).Leave(founder);
    const std::string name = values::TextForm(founder.Record("user")["name"]);
    std::string company = fmt::format("{} & Co", name);
    for (int32_t number = 2; IsTaken(founder, company); ++number)
        company = fmt::format("{} & Co {}", name, number);
    // "iconid", "border" and "bg" are the parts of the emblem
    Guild guild = Guild::Found(founder, { { "name", company }, { "iconid", 12 }, { "border", 22 }, { "bg", 32 }, { "auto", true } });
    guild.Write({ "{} founded the guild.", "{}创建了公会" }, name);
    return guild.Id();
}

/// Makes sure that a guild accepts this player at once, even if somebody has filled the residents' guilds with a hundred accounts. If there
/// is none, a resident founds one. When that is full too, its founder leaves it and founds the next, so that the other residents can still
/// join guilds of players. Guilds that players have founded don't count, because their elders may remove new members. Returns the guild's
/// id, or 0.
int64_t KeepAPlace(Player& player)
{
    // None: this resident has founded such a guild before. Member: another guild would lose him.
    enum class Loss : uint8_t { None, FreeResident, Member };
    Player* founder = nullptr;
    std::tuple<Loss, int64_t, int64_t> least;
    for (Player& each : player.Everybody()) {
        if (!each.IsResident())
            continue;
        ForgetLostGuild(each);
        Loss loss = Loss::FreeResident;
        if (each.Has("gid") > 0) {
            const Guild guild = Guild::Of(each);
            const int64_t by = guild.Number("createuid");
            const bool hasFounded = by == each.Uid();
            if (hasFounded && IsOpenTo(player, guild))
                return guild.Id();
            // the guilds that exist from the beginning keep their founders, and players' guilds their members
            if (hasFounded ? guild.Founded() == 0 : !server::IsResident(by))
                continue;
            loss = hasFounded ? Loss::None : Loss::Member;
        }
        // of several residents with the same loss, the member of the oldest guild, and then the one with the highest level
        if (const std::tuple own(loss, each.Has("gid"), -each.Has("lv")); !founder || own < least) {
            founder = &each;
            least = own;
        }
    }
    return founder ? FoundOpen(*founder) : 0;
}

/// Returns all guilds. The first one surely accepts the player.
std::vector<Guild> GuildsFor(Player& player)
{
    const int64_t sure = KeepAPlace(player);
    std::vector<Guild> guilds = Guild::All(player);
    std::ranges::stable_partition(guilds, [sure](const Guild& guild) { return guild.Id() == sure; });
    return guilds;
}

/// Makes the player a member, and withdraws all of his applications.
void Admit(Guild& guild, Player& player)
{
    for (Guild& each : Guild::All(player))
        Withdraw(each, player.Uid());
    guild.Join(player);
    guild.Write({ "{} has joined the guild.", "{}加入公会" }, values::TextForm(player.Record("user")["name"]), Line::Joined);
    guild.SettleLeader();
}

/// Returns what the guild's home shows: the guild's record and its members.
json::object Home(Player& player)
{
    Guild guild = Guild::Of(player);
    return { { "user_guild", guild.Shown(player) }, { "user_guild_member", guild.Rows() } };
}

/// Returns the player's guild or, if he has none, a page of guilds that his client doesn't know yet.
json::object Open(Player& player, const json::object& params)
{
    ForgetLostGuild(player);
    if (player.Has("gid") > 0)
        return Home(player);
    const std::vector<int32_t> known = values::Numbers(values::TextForm(params.at("idstr")));
    std::vector<Guild> guilds = GuildsFor(player);
    // the first guild stays at the top, as it could be missed if somebody has founded dozens
    const auto others = guilds.size() > page ? guilds.begin() + 1 : guilds.begin();
    std::ranges::stable_sort(others, guilds.end(), std::greater(), [](const Guild& guild) { return guild.Number("lv"); });
    json::array list;
    for (const Guild& guild : guilds)
        if (list.size() < page && std::ranges::find(known, guild.Id()) == known.end())
            list.push_back(guild.Shown(player));
    return { { "guildlist", std::move(list) }, { "user_guild_apply", ApplicationsOf(player) },
        { "user_guild_member", json::array { OwnRow(player) } } }; // contains the time from which the player may join a guild again
}

json::object Search(Player& player, const json::object& params)
{
    return { { "guild", Guild::ById(player, values::ParsedLong(params.at("id"))).Shown(player) } };
}

/// If the member is a resident and leads the guild, he accepts the application after some seconds.
void AnswerSoon(Player& leader, int64_t applicant)
{
    if (leader.IsResident() && DutyOf(leader) == Leader)
        leader.Later(6, "Guild.Audit", { { "fid", applicant }, { "type", 1 } });
}

/// Notifies the leader and the elders, who decide about applications.
void TellApplication(Guild& guild, const Player& applicant)
{
    for (Player& member : guild.Members()) {
        if (DutyOf(member) == Ordinary)
            continue;
        member.Push("sig_boUser", { { "sigType", "Guild_Apply_Red" } });
        AnswerSoon(member, applicant.Uid());
    }
}

/// When a member becomes an elder or the leader, he gets the open applications.
const server::Watch duties("guild duty", [](Player& player, const server::Deed&) {
    Guild guild = Guild::Of(player);
    CountApplicants(guild);
    for (const json::value& each : json::array(Applicants(guild)))
        AnswerSoon(player, values::ParsedLong(each.at("uid")));
});

/// Returns whether an invited player is accepted without an answer to the application: if he is a friend of the leader or of an elder, or
/// if none of these has been online for a week.
bool IsWelcome(Guild& guild, Player& player)
{
    constexpr int64_t week = 7 * 86'400;
    bool canAnswer = false;
    for (const Player& member : guild.Members()) {
        if (DutyOf(member) == Ordinary)
            continue;
        if (!member.IsResident() && server::NearnessOf(member, player) == server::Nearness::Friend)
            return true;
        canAnswer |= member.IsResident() ? DutyOf(member) == Leader : server::LastVisit(member) + week > player.Now();
    }
    return !canAnswer;
}

/// Applies to a guild. The player is accepted at once if he was invited, or if the guild accepts everybody and hasn't removed him before.
void ApplyTo(Guild& guild, Player& player)
{
    if (guild.HasCalled(player) || (IsOpenTo(player, guild) && !guild.HasSentAway(player)))
        return Admit(guild, player);
    json::array& applicants = Applicants(guild);
    if (Application(applicants, player.Uid()) != applicants.end()) {
        for (Player& member : guild.Members()) // asked again, since a resident may have forgotten an answer when he had too many
            AnswerSoon(member, player.Uid());
        return;
    }
    applicants.push_back({ { "gid", guild.Id() }, { "uid", player.Uid() }, { "time", player.Now() } });
    CountApplicants(guild);
    TellApplication(guild, player);
}

/// Applies to one guild. If it accepts the player at once, the reply contains the guild, otherwise the player's open applications.
json::object Apply(Player& player, const json::object& params)
{
    CheckFree(player);
    Guild guild = Guild::ById(player, values::ParsedLong(params.at("gid")));
    if (const auto objection = Objection(player, guild))
        throw Refusal(*objection);
    server::RefuseFlood(player, fmt::format("applicants of {}", guild.Id()));
    ApplyTo(guild, player);
    // some guilds take applicants at once
    return player.Has("gid") > 0 ? Home(player) : json::object { { "user_guild_apply", ApplicationsOf(player) } };
}

/// Applies to all guilds that the player can join, until one accepts him at once.
json::object ApplyToAll(Player& player, const json::object&)
{
    CheckFree(player);
    server::RefuseFlood(player);
    for (Guild& guild : GuildsFor(player))
        if (player.Has("gid") < 1 && !Objection(player, guild))
            ApplyTo(guild, player);
    json::object reply = player.Has("gid") > 0 ? Home(player) : json::object { { "user_guild_apply", ApplicationsOf(player) } };
    reply["inguild"] = player.Has("gid") > 0 ? 1 : 0;
    return reply;
}

/// Throws if a new guild can't have this name.
void CheckName(const Player& player, const std::string& name)
{
    if (!RoleNames::Fits(name))
        throw Refusal({ "A guild's name must have 4 to 12 characters.", "公会名称需为2至6个汉字或4至12个字母" });
    if (RoleNames().IsTextHasSensitiveKeyWord(name))
        throw Refusal({ "This name can't be used.", "该名称无法使用" });
    if (IsTaken(player, name))
        throw Refusal({ "There is already a guild with this name.", "该公会名称已被使用" });
}

/// Returns the id of a part of the new guild's emblem from the request: the picture (`kind` 1), the border (2) or the background (3). Only
/// parts for the first level are allowed.
int64_t Emblem(const json::object& params, const char* field, int32_t kind)
{
    const int64_t id = values::ParsedLong(params.at(field));
    const auto row = DBH().SelectFirstDB<Base_guildIcon>("base_guild_icon", fmt::format("id={}", id));
    if (!row || row->icon_type != kind || row->type != 0 || row->lv > 1)
        throw Refusal({ "This emblem has to be earned first.", "该图案尚未解锁" });
    return id;
}

/// Founds a guild, to which some residents then apply.
json::object Create(Player& player, const json::object& params)
{
    CheckFree(player);
    const std::string name(text::Trim(values::Text(params.at("name"))));
    CheckName(player, name);
    json::object record { { "name", name }, { "iconid", Emblem(params, "iconid", 1) }, { "border", Emblem(params, "border", 2) },
        { "bg", Emblem(params, "bg", 3) } };
    player.Take(values::TextForm(player.Record("baseInit")["guildCreate"]));
    for (Guild& guild : Guild::All(player))
        Withdraw(guild, player.Uid());
    Guild guild = Guild::Found(player, std::move(record));
    CountApplicants(guild); // updates the number that the founder may still have from a former guild
    guild.Write({ "{} founded the guild.", "{}创建了公会" }, values::TextForm(player.Record("user")["name"]));
    // Some residents without a guild apply to the new one.
    constexpr int64_t longest = 86'400;
    int64_t wait = 8;
    for (Player& other : player.Everybody())
        if (wait < longest && other.IsResident() && other.Has("gid") < 1 && server::HasUnlocked(other, g公会))
            other.Later(std::exchange(wait, wait * 20), "Guild.applyGuild", { { "gid", guild.Id() } });
    return Home(player);
}

/// Ends the player's membership. The last member's guild is dissolved.
json::object Exit(Player& player, const json::object&)
{
    Guild guild = Guild::Of(player);
    const bool isLast = guild.Number("num") <= 1;
    player.Did("guild day ends early"); // sends the prizes that the player has earned today
    if (!isLast)
        guild.Write({ "{} has left the guild.", "{}离开了公会" }, values::TextForm(player.Record("user")["name"]), Line::Gone);
    guild.Leave(player);
    return { { "deletguild", isLast ? 1 : 0 } };
}

// ---- Applications ----

/// Returns the player's guild if he may answer applications; otherwise throws a Refusal. Applications of accounts that no longer exist are
/// removed.
Guild Managed(Player& player)
{
    Guild guild = Guild::Of(player);
    if (DutyOf(player) == Ordinary)
        throw Refusal({ "Only the leader and the elders may do this.", "只有会长和长老可以操作" });
    for (const json::value& each : json::array(Applicants(guild)))
        if (const auto uid = each.at("uid").to_number<int32_t>(); server::Present(player, { uid }).empty())
            Withdraw(guild, uid);
    return guild;
}

/// Returns the open applications, with the data of the players who sent them.
json::object ListApplications(Player& player, const json::object&)
{
    Guild guild = Managed(player);
    const json::array applicants = Applicants(guild);
    json::array people;
    for (const json::value& each : applicants) {
        json::object& user = player.Other(each.at("uid")).Record("user");
        people.push_back({ { "uid", values::TextForm(user["uid"]) }, { "name", user["name"] }, { "lv", user["lv"] },
            { "fight", user["fight"] }, { "roleId", user["roleId"] } });
    }
    return { { "applylist", applicants }, { "userlist", std::move(people) } };
}

/// Accepts or refuses one application, or all of them. Acceptance ends when the guild is full.
json::object Decide(Player& player, const json::object& params)
{
    Guild guild = Managed(player);
    const bool isYes = values::ParsedInt(params.at("type")) == 1;
    const json::value* one = params.if_contains("fid");
    std::vector<std::string> added, deleted;
    if (one && Application(Applicants(guild), values::ParsedLong(*one)) == Applicants(guild).end())
        deleted.push_back(values::TextForm(*one)); // the player has withdrawn the application, or another elder has answered it
    const bool hadRoom = !IsFull(guild);
    const std::string name = guild.Text("name");
    for (const json::value& each : json::array(Applicants(guild))) {
        Player& applicant = player.Other(each.at("uid"));
        if (one && values::ParsedLong(*one) != applicant.Uid())
            continue;
        if (isYes && applicant.Has("gid") < 1 && IsFull(guild)) {
            if (one || (!hadRoom && deleted.empty()))
                throw Refusal({ "The guild is full.", "公会人数已满" });
            break;
        }
        Withdraw(guild, applicant.Uid());
        const bool joins = isYes && applicant.Has("gid") < 1;
        (joins ? added : deleted).push_back(std::to_string(applicant.Uid()));
        if (!joins)
            continue;
        Admit(guild, applicant);
        json::object news = Home(applicant);
        news["sigType"] = "joinGuild";
        news["user"] = { { "gid", guild.Id() } };
        applicant.Push("sig_boUser", std::move(news));
        if (!applicant.IsResident())
            applicant.Mail({ name.c_str(), name.c_str() }, { "Welcome to {}! You are one of us now.", "欢迎加入{}！" }, "", Escaped(name));
    }
    return { { "adduid", values::Join(added) }, { "deleteuid", values::Join(deleted) }, { "user_guild_member", guild.Rows() } };
}

/// A player has accepted a member's invitation. He joins at once if IsWelcome() says so, otherwise he only applies, because the member may
/// have a hundred accounts to bring in.
const server::Watch invited("accept guild", [](Player& player, const server::Deed& deed) {
    CheckFree(player);
    Guild guild = Guild::ById(player, deed.id);
    if (IsFull(guild))
        throw Refusal({ "The guild is full.", "公会人数已满" });
    !guild.HasSentAway(player) && IsWelcome(guild, player) ? Admit(guild, player) : ApplyTo(guild, player);
});

/// An invitation by the leader or an elder lets a player join without an application, even if he was removed before.
const server::Watch called("Social.guildInvite", [](Player& player, const server::Deed& deed) {
    if (DutyOf(player) != Ordinary)
        Guild::Of(player).Call(player.Other(deed.request->at("fid")));
});

/// The red dot for open applications, for the leader and the elders.
const server::News applications(RedMessage::RedNodeType::Guild_Info_Duty, [](Player& player) -> int64_t {
    const Player& known = player;
    return known.Has("gid") > 0 && DutyOf(known) != Ordinary ? values::LongIn(known.Notes("applicants"), "waiting") : 0;
});

const server::Answers answers { { "Guild.open", "idstr ids", Open }, { "Guild.search", "id number", Search },
    { "Guild.applyGuild", "gid number", Apply }, { "Guild.oneKeyApplyGuild", "", ApplyToAll },
    { "Guild.createGuild", "name text, iconid number, border number, bg number", Create }, { "Guild.exitGuild", "", Exit },
    { "Guild.applyMember", "", ListApplications }, { "Guild.Audit", "type 0-1, fid? number", Decide } };

}
