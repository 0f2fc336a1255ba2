#include "features/guild/server/bossranks.h"
#include "features/guild/server/figures.h"
#include "features/guild/server/guilds.h"

#include "data/base/dbhandle.h"
#include "data/dots/redtype.h"
#include "data/guild/rows.h"
#include "data/heroes/rows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "servers/fights.h"
#include "servers/present.h"
#include "servers/reds.h"
#include "servers/unclaimed.h"

// The guild bosses. All members of a guild fight against the same boss, and its life is stored between the fights. At midnight all bosses
// have their full life again.

namespace {

using guilds::Guild;
using server::Player;

constexpr size_t mostCheers = 3; // the page has a place for each (GuildBoss.xml), and the texts guild/cheerinfo and 713008 say so, too
constexpr size_t featured = 3;
constexpr auto bossFight = "guild boss"; // the name under which fights against guild bosses are registered

std::vector<Ptr<Base_guild_boss>> Chain() { return DBH().SelectDB<Base_guild_boss>("base_guild_boss"); }

// ---- The life of the bosses ----

/// Returns how much life each boss has left. Those that the list doesn't contain have their full life.
std::vector<int64_t> LifeOf(std::string_view bosshp)
{
    const std::vector<std::string> left = values::Split(bosshp);
    std::vector<int64_t> life;
    for (const auto& boss : Chain())
        life.push_back(life.size() < left.size() ? values::ParseLong(left[life.size()]) : boss->hp);
    return life;
}

std::vector<int64_t> LifeOf(const Guild& guild) { return LifeOf(guild.Text("bosshp")); }

/// Stores how much life each boss has left, also in percent.
void SetLife(Guild& guild, const std::vector<int64_t>& life)
{
    std::vector<int64_t> percent;
    for (const auto& boss : Chain())
        percent.push_back((life[percent.size()] * 100 + boss->hp - 1) / boss->hp); // rounded up, since 0 means that the boss is dead
    guild.Record()["bosshp"] = values::Join(life);
    guild.Record()["bossblood"] = values::Join(percent);
}

/// Returns the index of the boss that can be attacked: the first one that is alive. Returns nothing if all are dead.
std::optional<size_t> Present(const Guild& guild)
{
    const std::vector<int64_t> life = LifeOf(guild);
    const auto alive = std::ranges::find_if(life, [](int64_t left) { return left > 0; });
    return alive == life.end() ? std::nullopt : std::optional(size_t(alive - life.begin()));
}

/// Returns the boss that the client shows: the one that can be attacked, or the last one if all are dead.
Ptr<Base_guild_boss> Shown(const Guild& guild)
{
    const auto chain = Chain();
    return chain.at(Present(guild).value_or(chain.size() - 1));
}

// ---- Damage ----

/// A member's fight against the boss with the index `place`.
struct Fight {
    size_t place = 0;
    int64_t life = 0; // the boss's life when the fight began
};

/// Returns a new fight against the boss that can be attacked, or nothing if all are dead.
std::optional<Fight> Begun(const Guild& guild)
{
    const auto place = Present(guild);
    return place ? std::optional(Fight { *place, LifeOf(guild)[*place] }) : std::nullopt;
}

/// Returns the highest damage in a fight that is possible at the member's level. Ordinary teams do a third of it; the program `balance`
/// measures that with "battle guildboss".
int64_t MostDamage(const Player& member, const Base_guild_boss& boss)
{
    const int64_t lv = std::max<int64_t>(10, member.All().at("user").at("lv").to_number<int64_t>());
    return 5 * boss.passTime * lv * lv;
}

/// Subtracts a member's damage from the life of the boss, and returns how much of it counts. The damage counts for the boss that was
/// attacked, even if other members have killed it during the fight.
int64_t Strike(Guild& guild, Player& member, const Fight& fight, int64_t hurt)
{
    hurt = std::clamp<int64_t>(hurt, 0, fight.life);
    std::vector<int64_t> life = LifeOf(guild);
    life[fight.place] = std::max<int64_t>(0, life[fight.place] - hurt);
    SetLife(guild, life);
    guilds::CountHurt(member, guild, Chain()[fight.place]->id, hurt);
    return hurt;
}

constexpr auto ofBosses = "bosses"; // key for Guild::Keep

/// Gives all bosses of a guild their full life for a new day. Most of the residents, who are played by the server, fight at once.
void StandUp(const Player& anybody, Guild& guild)
{
    guild.Record()["bosshp"] = "";
    guild.Record()["bossblood"] = "";
    guilds::ForgetHurt(guild);
    for (Player& member : guild.Members()) {
        const int64_t lv = member.FirstLevel(), mood = (member.Uid() * 7 + anybody.DayZero() / 86'400) % 5;
        if (const auto fight = member.IsResident() && mood > 1 ? Begun(guild) : std::nullopt)
            Strike(guild, member, *fight, lv * lv * (8 + mood));
    }
    guild.Tell();
}

/// When a new day begins, sends the prizes for the last one, also to absent players, and gives all bosses their full life.
void BeginDay(Player& anybody)
{
    json::object& shared = anybody.Shared("guildboss");
    if (values::LongIn(shared, "day") == anybody.DayZero())
        return;
    const json::object last = guilds::HurtsOfToday(anybody);
    const int64_t lastDay = values::LongIn(shared, "day");
    shared["day"] = anybody.DayZero();
    guilds::HurtsOfToday(anybody).clear();
    // This is done for all guilds first, because the day of other features may begin during PayPrizes.
    for (Guild& guild : Guild::All(anybody))
        guild.Keep(ofBosses, lastDay, guild.Record()["bosshp"]);
    guilds::PayPrizes(anybody, last, lastDay);
    for (Guild& guild : Guild::All(anybody))
        StandUp(anybody, guild);
}

// ---- The player's own record ----

/// Returns the ids of some heroes, chosen at random, who give a bonus in fights against the boss.
std::string Heroes(Random& chance)
{
    auto heroes = DBH().SelectDB<Base_pet>("base_pet", "isShow = 1 and lead = 0");
    std::vector<int32_t> chosen;
    while (chosen.size() < featured && !heroes.empty()) {
        const auto one = heroes.begin() + ptrdiff_t(chance.Below(heroes.size()));
        chosen.push_back((*one)->id);
        heroes.erase(one);
    }
    return values::Join(chosen);
}

/// Returns the player's record, which is created again each day. Attempts and claimed boxes stay when the player joins another guild, or
/// two accounts could get the awards without end. If the day of all guild bosses hasn't begun yet, this begins it, such as when a resident
/// fights first after midnight. So requests call this before they use the record "uboss" or the bosses.
json::object& Own(Player& player)
{
    BeginDay(player);
    json::object& notes = player.Notes("guildboss");
    if (values::LongIn(notes, "day") != player.DayZero()) {
        notes["day"] = player.DayZero();
        std::vector<std::string> claims;
        for (const auto& boss : Chain())
            claims.push_back(values::Zeros(values::Split(boss->blood).size()));
        const json::value name = player.Record("user")["name"];
        Random chance(uint32_t(player.DayZero()));
        const std::string heroes = Heroes(chance);
        player.Record("uboss") = { { "gid", 0 }, { "uid", player.Uid() }, { "name", name }, { "count", 0 },
            { "num", Chain().front()->count }, { "rank", 0 }, { "challenge", heroes }, { "bossaward", values::Join(claims, "|") } };
    }
    notes["gid"] = player.Record("uboss")["gid"] = player.Has("gid");
    return player.Record("uboss");
}

/// Gives an attempt back if the player has begun a fight today but never received the reply.
void GiveBackUnseen(Player& player)
{
    json::object& own = Own(player);
    const auto unseen = fights::ForgetUnseen(player, bossFight);
    if (unseen && unseen->isOfToday && values::LongIn(unseen->what.as_object(), "gid") == player.Has("gid"))
        own["num"] = values::LongIn(own, "num") + 1;
}

/// Returns the members who have cheered today, with the figures that the client shows for them.
json::array Cheers(Player& player, const Guild& guild)
{
    json::array cheers;
    for (Player& member : server::Present(player, values::Numbers(guild.Text("embrave")))) {
        json::object cheer = guilds::FigureOf(member);
        cheer["name"] = member.All().at("user").at("name");
        cheers.push_back(std::move(cheer));
    }
    return cheers;
}

// ---- Requests ----

/// Returns what the boss's screen shows: the current boss, the player's fights, the ranking of members, and the cheers.
json::object Config(Player& player, const json::object&)
{
    GiveBackUnseen(player);
    const json::object own = Own(player);
    Guild guild = Guild::Of(player);
    const auto shown = Shown(guild);
    const Base_guild_boss& boss = *shown;
    json::object reply = guilds::Ranks(player, guilds::Ranked::Members);
    reply["uboss"] = own;
    reply["user_guild"] = guild.Shown(player);
    reply["inspire"] = Cheers(player, guild);
    player.Notes("guildboss")["seenCheers"] = int64_t(values::Numbers(guild.Text("embrave")).size());
    reply["config"] = { { "id", boss.id }, { "fid", boss.fid }, { "count", boss.count }, { "award", boss.award }, { "cost", boss.cost },
        { "info", boss.info } };
    return reply;
}

/// Returns the factor for the damage in a battle. It depends on how many members have cheered today, on the guild's research in "courage",
/// and on the featured heroes in the player's line-up.
double Bonus(Player& player, const Guild& guild)
{
    constexpr int32_t courage = 3; // the id in base_guild_science
    const size_t cheers = values::Numbers(guild.Text("embrave")).size();
    const auto cheer = DBH().SelectFirstDB<Base_embrave>("base_embrave", fmt::format("id={}", cheers));
    const auto science = DBH().GetBaseData<Base_guild_science>(courage);
    const std::vector<int32_t> levels = values::Numbers(guild.Text("slv"));
    const size_t level = levels.size() < courage ? 0 : size_t(levels[courage - 1]);
    const std::string_view percent = science ? values::Entry(science->count, level) : "";
    const double strength = 1 + (percent.empty() ? 0 : values::ParseInt(percent)) / 100.;
    const std::vector<int32_t> heroes = values::Numbers(values::TextForm(player.Record("uboss")["challenge"]));
    const auto placed = std::ranges::count_if(player.Rows("user_pet"), [&](const json::value& hero) {
        return values::LongIn(hero.as_object(), "position") > 0 && std::ranges::count(heroes, values::LongIn(hero.as_object(), "pid")) > 0;
    });
    return 1 + (cheer ? values::ParseDouble(cheer->buff) * strength : 0) + 0.05 * double(placed);
}

/// Starts a fight. The attempt is used up at once; otherwise a player could repeat a bad fight by closing the program.
json::object BeginFight(Player& player, const json::object& params)
{
    GiveBackUnseen(player);
    const int64_t left = values::LongIn(Own(player), "num");
    if (left < 1)
        throw server::Refusal({ "No fights left today.", "今日挑战次数已用完" });
    const Guild guild = Guild::Of(player);
    const auto fight = Begun(guild);
    if (!fight || Chain()[fight->place]->id != params.at("id"))
        throw server::Refusal({ "Others have just defeated this boss.", "这个首领刚刚被其他人击败了" });
    player.Record("uboss")["num"] = left - 1;
    fights::Begin(player, bossFight, { { "gid", guild.Id() }, { "place", int64_t(fight->place) }, { "life", fight->life } });
    return { { "ok", 1 }, { "user_guild", guild.Shown(player) } };
}

/// Returns the fight that the player has begun in this guild, and removes it. If midnight has passed since, the fight counts for the first
/// boss, because all have their full life again. Residents don't begin fights in advance; each has one a day.
Fight TakeFight(Player& player, const Guild& guild)
{
    const auto begun = fights::Take(player, bossFight);
    const bool isBegun = begun && values::LongIn(begun->what.as_object(), "gid") == guild.Id();
    if (isBegun && begun->isOfToday)
        return { size_t(values::LongIn(begun->what.as_object(), "place")), values::LongIn(begun->what.as_object(), "life") };
    const bool isDue = isBegun || (player.IsResident() && guilds::TotalOfToday(player) == 0);
    const auto fight = isDue ? Begun(guild) : std::nullopt;
    if (!fight)
        throw server::Refusal({ "There was no battle.", "没有进行中的战斗" });
    return *fight;
}

/// A player who was removed from the guild during the fight still gets the award for it. Returns nothing if there was no such fight.
std::optional<json::object> EndWithoutGuild(Player& player, int64_t hurt)
{
    const auto begun = player.Has("gid") < 1 && hurt > 0 ? fights::Take(player, bossFight) : std::nullopt;
    if (!begun)
        return std::nullopt;
    return json::object { { "ok", 1 }, { "rank", 0 }, { "hurt", 0 },
        { "addWards", player.Give(Chain().at(size_t(values::LongIn(begun->what.as_object(), "place")))->award) } };
}

/// Ends a fight and pays the award. The damage that the client reports only counts up to what the player can do.
json::object EndFight(Player& player, const json::object& params)
{
    if (auto reply = EndWithoutGuild(player, values::ParsedLong(params.at("num"))))
        return *reply;
    Own(player);
    Guild guild = Guild::Of(player);
    const Fight fight = TakeFight(player, guild);
    const Ptr<Base_guild_boss> boss = Chain()[fight.place];
    const int64_t reported = std::min(values::ParsedLong(params.at("num")), MostDamage(player, *boss));
    const int64_t hurt = Strike(guild, player, fight, std::llround(double(reported) * Bonus(player, guild)));
    guild.Tell();
    player.Record("user")["hitBoss"] = 0;
    guilds::Count(player, guilds::Activity::Boss);
    const int64_t rank = guilds::PlaceInGuild(player, guild);
    json::object& mine = player.Record("uboss");
    mine["count"] = guilds::TotalOfToday(player);
    mine["rank"] = rank;
    return { { "ok", 1 }, { "rank", rank }, { "hurt", hurt },
        { "addWards", hurt > 0 ? guilds::Give(player, boss->award) : std::string() } };
}

/// Returns how much of a boss's life is gone, in percent.
int64_t DamageTo(const Base_guild_boss& boss, int64_t life) { return 100 - (life * 100 + boss.hp - 1) / boss.hp; }

/// Opens a reward box, once the guild has done the damage that the box needs.
json::object Claim(Player& player, const json::object& params)
{
    Own(player);
    const std::vector<int64_t> life = LifeOf(Guild::Of(player));
    const auto chain = Chain();
    const auto boss = std::ranges::find(chain, values::ParsedInt(params.at("id")), [](const auto& each) { return each->id; });
    const int64_t box = values::ParsedLong(params.at("index"));
    const std::vector<std::string> needed = boss == chain.end() ? std::vector<std::string>() : values::Split((*boss)->blood);
    if (box < 0 || size_t(box) >= needed.size())
        throw server::Refusal({ "There is no such box.", "没有这个宝箱" });
    const auto place = size_t(boss - chain.begin());
    json::object& own = player.Record("uboss");
    std::vector<std::string> claims = values::Split(values::TextForm(own["bossaward"]), '|');
    std::vector<std::string> flags = values::Split(claims.at(place));
    if (DamageTo(**boss, life[place]) < values::ParseInt(needed[size_t(box)]) || flags.at(size_t(box)) != "0")
        throw server::Refusal({ "This chest can't be opened now.", "该宝箱现在无法开启" });
    flags[size_t(box)] = "1";
    claims[place] = values::Join(flags);
    own["bossaward"] = values::Join(claims, "|");
    return { { "addWards", guilds::Give(player, values::Split((*boss)->bloodaward, '|').at(size_t(box))) } };
}

/// Adds the player to the members who have cheered today, which gives all members a bonus against the boss.
json::object Cheer(Player& player, const json::object&)
{
    Own(player);
    Guild guild = Guild::Of(player);
    std::vector<int32_t> cheers = values::Numbers(guild.Text("embrave"));
    if (cheers.size() >= mostCheers || std::ranges::count(cheers, player.Uid()) > 0)
        throw server::Refusal({ "The guild has had its three cheers for today.", "今日助威次数已满" });
    // Each cheer costs more than the last. If another member has been faster, the player still pays the price that was shown.
    const auto seen = std::min(int64_t(cheers.size()), values::LongIn(player.Notes("guildboss"), "seenCheers"));
    const auto row = DBH().SelectFirstDB<Base_embrave>("base_embrave", fmt::format("id={}", seen + 1));
    player.Take(fmt::format("spar:{}", row ? row->cost : 0));
    cheers.push_back(player.Uid());
    guild.Record()["embrave"] = values::Join(cheers);
    guild.Tell();
    return { { "inspire", Cheers(player, guild) } };
}

/// Reminds another member of the fight against the boss.
json::object Remind(Player& player, const json::object& params)
{
    Player& member = player.Other(params.at("fid"));
    if (guilds::DutyOf(player) < guilds::Elder || member.Has("gid") != player.Has("gid"))
        throw server::Refusal({ "Only the leader and the elders can remind members.", "只有会长和长老可以提醒成员" });
    if (member.Has("hitBoss") == 1) // the member hasn't seen the last reminder yet
        return {};
    member.Record("user")["hitBoss"] = 1;
    member.Push("sig_boUser", { { "sigType", "remindBoss" }, { "updateUser", { { "hitBoss", 1 } } } });
    const int64_t lv = member.FirstLevel();
    if (member.IsResident()) // a resident, whom the server plays, fights soon after the reminder
        member.Later(20, "GuildBoss.fightEnd", { { "num", lv * lv * 9 }, { "atkMax", 0 } });
    return {};
}

/// The red dot of the guild boss is shown if the player has attempts left and a boss is alive.
const server::Red fights(RedMessage::RedType::GuildBoss, [](const Player& player) {
    if (player.Has("gid") < 1)
        return false;
    const bool hasLooked = values::LongIn(player.Notes("guildboss"), "day") == player.DayZero();
    if (hasLooked && values::LongIn(player.Record("uboss"), "num") < 1)
        return false;
    // This reads the player's copy of the guild's record, which is in memory already. It is called at each request, so loading the guild
    // would be slow.
    const std::vector<std::string> life = values::Split(values::TextIn(player.Record("user_guild"), "bosshp"));
    return life.empty() || std::ranges::any_of(life, [](const std::string& left) { return left != "0"; });
});

/// The red dot for reward boxes on the first day in a guild. Later, clients find these boxes in the player's record of the day, but whoever
/// has joined today only gets one when the bosses' screen opens.
const server::News boxes(RedMessage::RedNodeType::Guild_Act_Enemy, [](Player& player) -> int64_t {
    const Player& known = player;
    if (known.Has("gid") < 1 || values::LongIn(known.Notes("guildboss"), "day") == known.DayZero())
        return 0;
    const auto first = Chain().front(); // its first box can be opened before all others
    const int64_t life = LifeOf(values::TextIn(known.Record("user_guild"), "bosshp")).front();
    return DamageTo(*first, life) >= values::ParseInt(values::Entry(first->blood, 0));
});

const server::Answers answers {
    { "GuildBoss.config", "", Config },
    { "GuildBoss.GetRank", "type number",
        [](Player& player, const json::object& params) {
            Own(player);
            return guilds::Ranks(player, values::ParsedInt(params.at("type")) == 1 ? guilds::Ranked::Guilds : guilds::Ranked::Members);
        } },
    { "GuildBoss.fightBegin", "id number", BeginFight },
    { "GuildBoss.fightEnd", "num number", EndFight },
    { "GuildBoss.getBossRank", "id number",
        [](Player& player, const json::object& params) -> json::object {
            Own(player);
            return { { "ranklist", guilds::BestAgainst(player, values::TextForm(params.at("id"))) } };
        } },
    { "GuildBoss.getBloodAward", "id number, index number", Claim },
    { "Embrave.embrave", "", Cheer },
    { "GuildBoss.remind", "fid player", Remind },
    { "GuildBoss.checkRemind", "",
        [](Player& player, const json::object&) -> json::object {
            player.Record("user")["hitBoss"] = 0;
            return {};
        } },
    { "GuildBoss.refresh", "",
        [](Player& player, const json::object&) -> json::object {
            Own(player);
            player.Take(fmt::format("spar:{}", Shown(Guild::Of(player))->cost));
            const std::string heroes = Heroes(player.Chance());
            player.Record("uboss")["challenge"] = heroes;
            return {};
        } },
};

/// Begins the first day of a new world, too, so that rankings show what residents have done.
const server::Share boss("guild.plays.boss", server::After { "guild.plays" }, [](Player& player) {
    if (player.IsResident())
        return;
    BeginDay(player);
    if (player.Has("gid") > 0)
        Own(player);
});

// ---- Sending prizes that weren't claimed ----

/// Sends the boxes for damage that the player could have claimed when the bosses had this life left.
void SendBoxes(Player& player, const std::vector<int64_t>& life)
{
    std::vector<std::string> claims = values::Split(values::TextForm(player.Record("uboss")["bossaward"]), '|');
    const auto chain = Chain();
    std::vector<std::string> prizes;
    for (size_t place = 0; place < std::min(chain.size(), claims.size()); ++place) {
        std::vector<std::string> flags = values::Split(claims[place]);
        const std::vector<std::string> needed = values::Split(chain[place]->blood);
        for (size_t box = 0; box < std::min(flags.size(), needed.size()); ++box)
            if (flags[box] == "0" && DamageTo(*chain[place], life[place]) >= values::ParseInt(needed[box])) {
                prizes.emplace_back(values::EntryOfAll(chain[place]->bloodaward, box, '|'));
                flags[box] = "1";
            }
        claims[place] = values::Join(flags);
    }
    player.Record("uboss")["bossaward"] = values::Join(claims, "|");
    server::SendUnclaimed(player, { "Guild boss chests", "公会首领宝箱" }, values::Join(prizes));
}

/// Sends the boxes that the player could have claimed at the end of the last day on which he opened the bosses' screen.
void SendBoxes(Player& player)
{
    json::object& notes = player.Notes("guildboss");
    Guild guild = Guild::Of(player);
    const json::value* end = values::LongIn(notes, "gid") == guild.Id() ? guild.Kept(ofBosses, values::LongIn(notes, "day")) : nullptr;
    if (!end || !guilds::IsPaidFor(player, values::LongIn(notes, "day")))
        return;
    notes["day"] = 0;
    SendBoxes(player, LifeOf(values::TextForm(*end)));
}

/// A player who leaves the guild gets the prizes at once, since they are sent only to members at midnight.
const server::Watch removed("guild day ends early", [](Player& player, const server::Deed&) {
    Own(player);
    Guild guild = Guild::Of(player);
    SendBoxes(player, LifeOf(guild));
    guilds::PayPrizeEarly(player, guild);
});

/// Resets the damage to the bosses, for which "cheers.places" sends prizes first. "guild" takes players out of guilds whose data were lost.
const server::Daily morning("guildboss", server::After { "cheers.places", "guild" }, [](Player& player) {
    if (player.IsResident())
        return;
    BeginDay(player); // also for players without a guild, so that yesterday's damage doesn't count if they join one today
    if (player.Has("gid") < 1)
        return;
    SendBoxes(player);
    Own(player); // creates the record of the new day
});

}
