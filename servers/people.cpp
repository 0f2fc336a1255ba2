#include "servers/people.h"

#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/present.h"
#include "servers/residents.h"

namespace social {

using server::Player;

namespace {

/// Returns the ids of the player's friends as stored in the record, such as "12,15".
std::string TextOf(const Player& player) { return values::TextIn(player.Record("user_social"), "fids"); }
void SetFriends(Player& player, const std::vector<int32_t>& uids) { player.Record("user_social")["fids"] = values::Join(uids); }

}

json::object Brief(const Player& who)
{
    json::object brief;
    const json::object& user = who.All().at("user").as_object();
    for (const char* key : { "uid", "name", "lv", "vip", "fight", "roleId", "flower", "tid" }) {
        const json::value* value = user.if_contains(key);
        brief[key] = value ? *value : json::value(0);
    }
    brief["status"] = who.IsHere() ? 1 : 0;
    brief["timeLogin"] = server::LastSeen(who);
    brief["dressid"] = who.Coat();
    return brief;
}

json::array Briefs(Player& player, const std::vector<int32_t>& uids)
{
    json::array people;
    for (const Player& each : server::Present(player, uids))
        people.push_back(Brief(each));
    return people;
}

std::vector<int32_t> FriendsOf(const Player& player) { return values::Numbers(TextOf(player)); }
bool AreFriends(const Player& one, int32_t uid) { return values::NamesId(TextOf(one), uid); }

void MakeFriends(Player& one, Player& other)
{
    for (auto [player, uid] : { std::pair(&one, other.Uid()), std::pair(&other, one.Uid()) }) {
        if (AreFriends(*player, uid))
            continue;
        auto friends = FriendsOf(*player);
        friends.push_back(uid);
        SetFriends(*player, friends);
    }
}

void EndFriendship(Player& one, Player& other)
{
    for (auto [player, uid] : { std::pair(&one, other.Uid()), std::pair(&other, one.Uid()) }) {
        auto friends = FriendsOf(*player);
        std::erase(friends, uid);
        SetFriends(*player, friends);
    }
}

std::vector<int32_t> ArenaPlaces(Player& anybody)
{
    std::set<int32_t> present;
    for (const Player& each : anybody.Everybody())
        present.insert(each.Uid());
    std::vector<int32_t> uids;
    if (const json::value* places = anybody.Shared("arena").if_contains("places"))
        for (const json::value& uid : places->as_array())
            if (present.contains(uid.to_number<int32_t>()))
                uids.push_back(uid.to_number<int32_t>());
    return uids;
}

namespace {

/// Adds the name of the player's guild, and the player's position in it, to a reply.
void AddGuild(const Player& other, json::object& reply)
{
    const json::object& guild = other.Record("user_guild");
    if (!guild.contains("name") || other.Has("gid") == 0)
        return;
    reply["guildName"] = guild.at("name");
    reply["guildDuty"] = other.HasRow("user_guild_member", other.Uid(), "uid")
        ? other.Row("user_guild_member", other.Uid(), "uid").at("duty")
        : json::value(0);
}

/// Returns whether other players may see this player's heroes. Players can switch that off in their options.
bool IsOpen(const Player& other) { return values::TextIn(other.Record("user_options"), "personaldata") != "0"; }

/// Returns another player's guild and flowers and, if the player allows it, the heroes of the adventure team.
json::object Details(Player& player, const json::object& params)
{
    Player& other = player.Other(params.at("ouid"));
    other.Did("shown"); // The guild's server code handles this deed by updating the player's guild record.
    json::object reply { { "flower", other.Has("flower") }, { "personalData", IsOpen(other) ? 1 : 0 } };
    AddGuild(other, reply);
    if (!IsOpen(other))
        return reply;
    if (const json::value* parts = other.All().if_contains("user_pet_star_item"))
        reply["petSatr"] = *parts;
    const std::string places = json::value_to<std::string>(other.Record("user")["adventureFormation"]);
    reply["adventureFormation"] = places;
    json::array heroes;
    for (const json::value& hero : other.Rows("user_pet"))
        if (values::NamesId(places, hero.at("pid").to_number<int32_t>()))
            heroes.push_back(hero);
    reply["adventureFormationList"] = std::move(heroes);
    return reply;
}

/// Removes everything from a player's data except what is visible in town: the main hero and the costume.
void Hide(json::object& card)
{
    card["pets"].as_array().resize(1);
    for (const char* list : { "equips", "rides", "titles", "maids", "artifacts", "userFetter", "petStar", "mwulin" })
        card.erase(list);
}

/// Returns the data of another player, or "noPlayer" if nobody has this id.
json::object ChatCard(Player& player, const json::object& params)
{
    try {
        const Player& other = player.Other(params.at("ouid"));
        json::object card = CardFor(player, other);
        card["captain"] = other.Has("roleId");
        return card;
    } catch (const server::Refusal&) {
        return { { "noPlayer", 1 } };
    }
}

/// Returns the data of another player. The hero `pid` or, without one, the main role comes first among the heroes. `random` says for which
/// kind of fight the data is needed. Only 2, a team mate against a boss, changes the answer.
json::object CardWithHero(Player& player, const json::object& params)
{
    constexpr int64_t againstBoss = 2;
    const Player& other = player.Other(params.at("fid"));
    json::object card = CardFor(player, other, values::LongIn(params, "pid"));
    if (values::LongIn(params, "random") == againstBoss && other.IsResident())
        card["coe"] = server::teamMateFactors; // weakens the team mate
    return { { "player", std::move(card) } };
}

const server::Answers answers { { "Oplayer.OplayerData", "ouid player", Details }, { "Chat.GetChatPlayerData", "ouid number", ChatCard },
    { "PK.getPlayersData", "fid player, pid? number, random? 0-2", CardWithHero },
    { "PK.getPvPPlayersData", "fid player, pid number", CardWithHero } };

}

json::object CardFor(Player& player, const Player& other, int64_t firstHero)
{
    const bool isWhole = IsOpen(other) || other.Uid() == player.Uid() || player.IsInBattleWith(other);
    json::object card = other.Card(isWhole ? firstHero : 0);
    if (!isWhole)
        Hide(card);
    card["friend"] = AreFriends(player, other.Uid()) ? 1 : 0;
    return card;
}

}
