#include "features/guild/server/guilds.h"

#include "data/base/dbhandle.h"
#include "data/guild/rows.h"
#include "features/guild/model/guildrules.h"
#include "features/guild/server/founders.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "servers/present.h"
#include "servers/residents.h"

#include <set>

namespace guilds {

namespace {

constexpr int64_t day = 86'400;
/// How long players who have left a guild can't join or found another. The texts 18035, 18036 and 713010 and
/// docs/hosting.md name the time, too. It doesn't hold for those who were removed (members.cpp).
constexpr int64_t waitAfterLeaving = day;
constexpr std::string_view sentAway = "sentAway", called = "called"; // lists of player ids, the latest at the end

/// Returns the functions that are called for each guild at the beginning of a day (see EachDay).
std::vector<std::function<void(Guild&)>>& Resets()
{
    static std::vector<std::function<void(Guild&)>> resets;
    return resets;
}

/// Removes two fields that versions before 2026-12-29 stored in the player's own row. They belong only into the list of all members.
const server::Repair ownRows(2, [](Player& player) {
    for (json::value& row : player.Rows("user_guild_member"))
        for (const char* field : { "dressid", "timeLogin" })
            row.as_object().erase(field);
});

constexpr std::string_view kept = "guild"; // the name under which the server stores the guilds

/// Returns all guilds by their ids. If there are none yet, the residents' guilds are created.
std::map<int64_t, const json::object*> Store(Player& anybody)
{
    auto store = anybody.AllShared(kept);
    if (!store.empty())
        return store;
    for (auto& [id, guild] : ResidentsGuilds(anybody.Now()))
        anybody.Shared(kept, id) = std::move(guild);
    return anybody.AllShared(kept);
}

/// Returns the data of a guild, which is empty if there is no such guild.
const json::object& Find(Player& anybody, int64_t id)
{
    const Player& known = anybody;
    if (known.Shared(kept, id).empty())
        Store(anybody); // creates the residents' guilds if there are none yet
    return known.Shared(kept, id);
}

/// Returns an id that no guild has ever had. Otherwise a new guild could get data that is still stored for a dissolved one.
int64_t NewId(Player& anybody)
{
    json::value& last = anybody.Shared("guildIds")["last"];
    int64_t highest = last.is_int64() ? last.get_int64() : 0;
    if (const auto store = Store(anybody); !store.empty())
        highest = std::max(highest, store.rbegin()->first);
    last = highest + 1;
    return highest + 1;
}

}

EachDay::EachDay(std::function<void(Guild&)> reset) { Resets().push_back(std::move(reset)); }

/// Creates the residents' guilds with the first player, since rankings show them even if nobody has opened the list of guilds.
const server::Share founded("guild.founded", [](Player& player) { Store(player); });

// ---- Finding guilds ----

Guild::Guild(Player& world, int64_t id)
    : world_(&world)
    , id_(id)
{
}

Guild Guild::Of(Player& player)
{
    const int64_t id = player.Has("gid");
    if (id < 1)
        throw server::Refusal({ "Join a guild first.", "请先加入公会" });
    return ById(player, id);
}

Guild Guild::ById(Player& anybody, int64_t id)
{
    if (Find(anybody, id).empty())
        throw server::Refusal({ "There is no such guild.", "没有这个公会" });
    Guild guild(anybody, id);
    guild.BeginDay();
    return guild;
}

std::vector<Guild> Guild::All(Player& anybody)
{
    std::vector<Guild> all;
    for (const auto& [id, guild] : Store(anybody))
        all.push_back(Guild(anybody, id));
    for (Guild& each : all)
        each.BeginDay();
    return all;
}

Guild Guild::Found(Player& leader, json::object record)
{
    const int64_t id = NewId(leader);
    record["id"] = id;
    record["createuid"] = leader.Uid();
    leader.Shared(kept, id) = NewGuild(std::move(record));
    Guild guild(leader, id);
    guild.Part("members")["founded"] = leader.Now();
    guild.BeginDay();
    guild.Join(leader, Leader);
    return guild;
}

// ---- The record ----

/// Returns a part of the guild's data for changes: "record", "members" or "notes".
json::object& Guild::Part(std::string_view name) { return values::AsObject(world_->Shared(kept, id_)[name]); }
const json::object& Guild::PartNow(std::string_view name) const { return std::as_const(*world_).Shared(kept, id_).at(name).as_object(); }
json::object& Guild::Notes(std::string_view feature) { return values::AsObject(Part("notes")[feature]); }
const json::value* Guild::Noted(std::string_view feature) const
{
    const json::value* notes = std::as_const(*world_).Shared(kept, id_).if_contains("notes");
    return notes ? notes->as_object().if_contains(feature) : nullptr;
}
json::array& Guild::Uids() { return Part("members")["uids"].as_array(); }
json::object Guild::Shown(const Player& reader) const
{
    json::object shown = Record();
    shown["note"] = NoteOf(reader, id_, Text("note"));
    return shown;
}

int64_t Guild::Number(std::string_view field) const { return values::LongIn(Record(), field); }

void Guild::Keep(std::string_view what, int64_t day, const json::value& end)
{
    constexpr size_t mostDays = 14;
    if (day == 0) // a guild that was founded today has no last day
        return;
    json::object& days = values::AsObject(Notes("kept")[what]);
    days[std::to_string(day)] = end;
    if (days.size() > mostDays)
        days.stable_erase(days.begin());
}

const json::value* Guild::Kept(std::string_view what, int64_t day)
{
    return values::AsObject(Notes("kept")[what]).if_contains(std::to_string(day));
}

std::string Guild::Text(std::string_view field) const { return values::TextIn(Record(), field); }

void Guild::Tell()
{
    for (Player& member : Members())
        member.Record("user_guild") = Shown(member);
}

/// Returns whether the member was online in the last two weeks.
static bool Comes(const Player& member) { return server::LastVisit(member) + 14 * day > member.Now(); }

/// Returns the member who becomes the next leader. Players come before residents, then members who were online in the last two weeks, then
/// those with a higher duty, then those who joined earlier. Leaders can remove members, so nothing counts that a new member could buy.
static Player& Successor(const server::Players& members)
{
    return *std::ranges::max_element(members, {}, [](Player& each) {
        const json::object& own = OwnRow(each);
        return std::tuple(!each.IsResident(), Comes(each), values::LongIn(own, "duty"), -values::ParsedLong(own.at("timeJoin")));
    });
}

// An absent player doesn't replace a resident, who at least answers applicants.
void Guild::SettleLeader()
{
    const server::Players members = Members();
    const auto leader = std::ranges::find(members, int64_t(Leader), DutyOf);
    const bool hasLeader = leader != members.end();
    if (members.empty() || (hasLeader && !leader->get().IsResident()))
        return;
    if (server::IsResident(Number("createuid"))) {
        if (!hasLeader)
            Record()["leadername"] = "";
        return;
    }
    if (Player& heir = Successor(members); !hasLeader || (!heir.IsResident() && Comes(heir)))
        Lead(heir);
}

/// Removes members whose accounts no longer exist.
void Guild::ForgetLost()
{
    if (std::ranges::all_of(MemberIds(), [this](int32_t uid) { return world_->Knows(uid); }))
        return;
    const server::Players members = Members();
    if (members.empty() || members.size() == Uids().size())
        return;
    Uids().clear();
    for (const Player& member : members)
        Uids().push_back(member.Uid());
    Record()["num"] = int64_t(members.size());
}

/// Resets the counts of the day, if this hasn't happened today.
void Guild::BeginDay()
{
    const int64_t today = world_->DayZero(), last = values::LongIn(PartNow("members"), "day");
    if (last == today)
        return;
    Part("members")["day"] = today;
    ForgetLost();
    SettleLeader();
    Keep("signs", last, Number("signNum"));
    json::object& record = Record();
    record["signNum"] = 0;
    record["todayExp"] = 0;
    record["embrave"] = "";
    for (const auto& reset : Resets())
        reset(*this);
    Tell();
}

int64_t Guild::GainExperience(int64_t exp, Limit limit)
{
    const auto level = [this] { return DBH().SelectFirstDB<Base_guild>("base_guild", fmt::format("lv={}", Number("lv"))); };
    auto row = level();
    if (limit == Limit::OfDay)
        exp = row ? std::min(exp, row->todayExp - Number("todayExp")) : 0;
    if (exp <= 0)
        return 0;
    json::object& record = Record();
    if (limit == Limit::OfDay)
        record["todayExp"] = values::LongIn(record, "todayExp") + exp;
    record["exp"] = values::LongIn(record, "exp") + exp;
    for (; row && row->exp > 0 && Number("exp") >= row->exp; row = level()) {
        record["exp"] = values::LongIn(record, "exp") - row->exp;
        record["lv"] = row->lv + 1;
        if (DBH().SelectFirstDB<Base_guildIcon>(
                "base_guild_icon", fmt::format("icon_type={} and type=0 and lv={}", int32_t(GuildRules::Picture), row->lv + 1)))
            record["newicon"] = true;
        Write({ "{0}The guild has reached level {1}.", "{0}公会升至{1}级" }, "", Line::Grown, row->lv + 1);
    }
    Tell();
    return exp;
}

int64_t Guild::Founded() const { return values::LongIn(PartNow("members"), "founded"); }

// ---- Members ----

std::vector<int32_t> Guild::MemberIds() const { return json::value_to<std::vector<int32_t>>(PartNow("members").at("uids")); }
server::Players Guild::Members() { return server::Present(*world_, MemberIds()); }

json::object Guild::RowOf(Player& member)
{
    json::object row = OwnRow(member);
    row["dressid"] = member.Coat();
    row["timeLogin"] = server::LastSeen(member);
    return row;
}

json::array Guild::Rows()
{
    json::array rows;
    for (Player& member : Members())
        rows.push_back(RowOf(member));
    return rows;
}

void Guild::Join(Player& player, Duty duty)
{
    player.Did("guild changes");
    for (const std::string_view list : { sentAway, called })
        TakeOff(list, player);
    Uids().push_back(player.Uid());
    player.Record("user")["gid"] = id_;
    json::object& row = OwnRow(player);
    row["gid"] = id_;
    row["duty"] = int64_t(duty);
    row["timeJoin"] = player.Now();
    row["exitTime"] = 0;
    row["devote"] = 0;
    row["todayDevote"] = 0;
    Record()["num"] = int64_t(Uids().size());
    if (duty == Leader)
        Record()["leadername"] = player.Record("user")["name"];
    Tell();
}

/// Updates the records of a player who no longer belongs to a guild.
static void SetFree(Player& player)
{
    player.Record("user")["gid"] = 0;
    player.Record("user")["hitBoss"] = 0; // reminders of the former guild's boss are no longer valid
    player.Record("user_guild").clear();
    json::object& row = OwnRow(player);
    row["gid"] = 0;
    row["duty"] = 0;
}

void Guild::Leave(Player& player)
{
    player.Did("guild changes");
    Deliver(player);
    json::array& uids = Uids();
    uids.erase(std::remove(uids.begin(), uids.end(), json::value(player.Uid())), uids.end());
    if (DutyOf(player) != Ordinary)
        ForgetCalled();
    SetFree(player);
    player.Record("user")["exitTime"] = player.Now(); // when the player left
    OwnRow(player)["exitTime"] = player.Now() + waitAfterLeaving; // when the player may join another guild
    if (Members().empty()) {
        player.Shared(kept, id_).clear();
        player.Did("dissolve guild", 1, id_);
        return;
    }
    Record()["num"] = int64_t(Uids().size());
    SettleLeader();
    Tell();
}

void Guild::SendAway(Player& member)
{
    Leave(member);
    PutOn(sentAway, member);
}

void Guild::Call(const Player& player)
{
    TakeOff(sentAway, player);
    PutOn(called, player);
}

bool Guild::HasSentAway(const Player& player) const { return IsOn(sentAway, player); }
bool Guild::HasCalled(const Player& player) const { return IsOn(called, player); }
void Guild::ForgetCalled() { Part("notes").erase(called); }

bool Guild::IsOn(std::string_view list, const Player& player) const
{
    const json::value* notes = PartNow("notes").if_contains(list);
    return notes && std::ranges::count(notes->at("uids").as_array(), json::value(player.Uid())) > 0;
}

/// Adds a player to one of the lists `sentAway` and `called`, which contain at most 100 players.
void Guild::PutOn(std::string_view list, const Player& player)
{
    constexpr size_t most = 100;
    TakeOff(list, player);
    json::array& uids = values::AsList(Notes(list)["uids"]);
    uids.push_back(player.Uid());
    if (uids.size() > most)
        uids.erase(uids.begin());
}

/// Removes a player from one of the lists `sentAway` and `called`.
void Guild::TakeOff(std::string_view list, const Player& player)
{
    if (!IsOn(list, player))
        return;
    json::array& uids = Notes(list)["uids"].as_array();
    uids.erase(std::remove(uids.begin(), uids.end(), json::value(player.Uid())), uids.end());
}

void Guild::Lead(Player& heir)
{
    for (Player& member : Members())
        if (DutyOf(member) == Leader)
            OwnRow(member)["duty"] = int64_t(Ordinary);
    OwnRow(heir)["duty"] = int64_t(Leader);
    Record()["leadername"] = heir.Record("user")["name"];
    Write({ "{} leads the guild now.", "{}成为会长" }, Text("leadername"), Line::Promoted);
    Tell();
    heir.Did("guild duty");
}

json::object& OwnRow(Player& member)
{
    json::array& rows = member.Rows("user_guild_member");
    if (rows.empty())
        rows.push_back({ { "id", member.Uid() }, { "gid", 0 }, { "uid", member.Uid() }, { "duty", 0 }, { "devote", 0 },
            { "todayDevote", 0 }, { "exitTime", 0 }, { "signTime", 0 }, { "timeJoin", 0 }, { "signAward", "0,0,0,0" },
            { "active", "0,0,0,0,0" }, { "num", 0 }, { "thumbs", "" }, { "score", "0" }, { "devotenum", 0 } });
    json::object& row = rows.front().get_object();
    // these fields can't be sent alone, because clients get the whole row after each change
    for (const char* field : { "name", "lv", "fight", "roleId" })
        if (const json::value* now = member.Record("user").if_contains(field))
            row[field] = *now;
    return row;
}

int64_t DutyOf(const Player& member)
{
    const json::array& rows = member.Rows("user_guild_member");
    return rows.empty() ? int64_t(Ordinary) : values::LongIn(rows.front().as_object(), "duty");
}

void ForgetLostGuild(Player& player)
{
    if (player.Has("gid") < 1)
        return;
    const json::object& guild = Find(player, player.Has("gid"));
    const json::value* uids = guild.empty() ? nullptr : &guild.at("members").at("uids");
    if (!uids || std::ranges::find(uids->as_array(), json::value(player.Uid())) == uids->as_array().end())
        SetFree(player);
}

// ---- Awards for members ----

std::string Give(Player& member, std::string_view awards, Limit limit)
{
    std::vector<std::string> others, given;
    int64_t devote = 0;
    for (const std::string& award : values::Split(awards)) {
        const int64_t count = values::ParseLong(values::Entry(award, 1, ':'));
        if (award.starts_with("gexp:")) {
            const int64_t gained = Guild::Of(member).GainExperience(count, limit);
            if (gained > 0)
                given.push_back(fmt::format("gexp:{}", gained));
            continue;
        }
        given.push_back(award);
        if (award.starts_with("devote:"))
            devote += count;
        else
            others.push_back(award);
    }
    member.Give(values::Join(others));
    json::object& row = OwnRow(member);
    row["devote"] = values::LongIn(row, "devote") + devote;
    row["todayDevote"] = values::LongIn(row, "todayDevote") + devote;
    return values::Join(given);
}

bool IsPaidFor(const Player& member, int64_t dayZero)
{
    constexpr int64_t most = 14 * day;
    return !member.IsResident() && dayZero <= server::LastVisit(member) + most;
}

void Count(Player& member, Activity activity)
{
    json::object& row = OwnRow(member);
    std::vector<int32_t> counters = values::Numbers(values::TextForm(row["active"]));
    counters.resize(5);
    ++counters[size_t(activity)];
    row["active"] = values::Join(counters);
}

}
