#include "net/replykeys.h"

#include "core/log.h"
#include "core/theworld.h"
#include "net/playernews.h"
#include "net/replyloader.h"
#include "platform/guard.h"

#include <fmt/format.h>

#include <set>
#include <unordered_map>

namespace {

/// A key that a reply may contain. `keyword` names the source of hero attributes that its records change.
struct ReplyKey {
    std::string_view name, keyword = "";
};

/// All keys, in the order in which they are loaded, whatever their order in the reply. For example, goods come before purchases, and the
/// player before the heroes.
constexpr ReplyKey replyKeys[] {
    { "baseInit" },
    { "base_box" },
    { "shop_SilverRefresh" },
    { "shop_LadderRefresh" },
    { "shop_GuildRefresh" },
    { "openfunc" },
    { "base_copyactivity_num" },
    { "user_copyactivity_num" },
    { "user_teamboss_show" },
    { "user_teamboss" },
    { "user" },
    { "guides" },
    { "updateEquips", "equip" },
    { "updateUser" },
    { "teachID" },
    { "user_gem" },
    { "user_equip", "equip" },
    { "user_social_black" },
    { "user_equip_chip" },
    { "user_equip_book" },
    { "user_title", "title" },
    { "user_dress", "dress" },
    { "user_rewardorder" },
    { "user_dress_discount" },
    { "user_dress_pieces" },
    { "user_ride", "ride" },
    { "user_ride_chip" },
    { "user_ride_beast" },
    { "user_item" },
    { "user_fetters", "fetters" },
    { "delete_user_experience_dig" },
    { "user_experience_dig" },
    { "user_maid_travelDel" },
    { "omaid" },
    { "user_maid" },
    { "user_maid_travel" },
    { "user_maid_snatch_log" },
    { "user_pet_star_item", "petStar" },
    { "highladder" },
    { "user_pet" },
    { "runeUserpet" },
    { "user_artifact_wish" },
    { "user_artifact_wish_log" },
    { "user_artifact", "artifact" },
    { "user_copy" },
    { "user_copyActivity" },
    { "user_copyActNum" },
    { "user_copyactivity_outcast" },
    { "user_copyactivity_campaign" },
    { "user_options" },
    { "mailInfo" },
    { "user_mission" },
    { "user_mission_drama" },
    { "user_npc" },
    { "updateMission" },
    { "user_mission_daily" },
    { "user_action_get" },
    { "updateMissionDaily" },
    { "user_mission_box" },
    { "activeCodeInfo" },
    { "user_raids" },
    { "delectMissions" },
    { "user_achieve" },
    { "user_sign" },
    { "banktime" },
    { "user_activity" },
    { "user_activity_snatch" },
    { "user_activity_snatch_log" },
    { "my_activity_snatch_log" },
    { "user_activity_treasure" },
    { "user_activity_treasure_log" },
    { "activity_treasure_log" },
    { "base_activity_shop" },
    { "user_activity_shop" },
    { "user_plan" },
    { "user_activity_bank" },
    { "user_activity_action" },
    { "newActivityDays" },
    { "base_activity" },
    { "user_plan_betting" },
    { "user_star_box" },
    { "user_copyactivity_outcast_box" },
    { "user_box_free" },
    { "user_gift" },
    { "showRBt" },
    { "showCBt" },
    { "notice" },
    { "user_vip" },
    { "user_charge_card" },
    { "user_gold_pointing" },
    { "user_box" },
    { "user_box_pump" },
    { "user_box_show" },
    { "user_box_points" },
    { "user_box_points_shop" },
    { "getWays" },
    { "way_point_shop" },
    { "user_farm" },
    { "openServerTime" },
    { "user_social_visit" },
    { "user_social" },
    { "socialBlack" },
    { "ratingInit" },
    { "Match" },
    { "user_ladder" },
    { "firstCharge" },
    { "user_note" },
    { "user_pk_match" },
    { "user_copyActivity_tower" },
    { "user_tower" },
    { "user_puzzle" },
    { "user_buyback" },
    { "user_guild" },
    { "user_dresss" },
    { "fisrtEveryTime" },
    { "user_guild_member" },
    { "guildlist" },
    { "user_guild_apply" },
    { "user_guild_log" },
    { "user_guild_fight_period" },
    { "user_guild_fight_ranking" },
    { "user_guild_fight_city" },
    { "user_guild_manito" },
    { "manitoList" },
    { "user_noticeAct" },
    { "NoticeActList" },
    { "user_rune" },
    { "user_chest" },
    { "uboss" },
    { "guildbosslist" },
    { "user_craps" },
    { "user_mission_addup" },
    { "user_snatch" },
    { "user_plan_snatch" },
    { "user_plan_snatch_log" },
    { "my_plan_snatch_log" },
    { "base_plan_shop" },
    { "user_plan_shop" },
    { "inSignActivity" },
    { "base_charge" },
    { "user_purse" },
    { "base_seven" },
    { "user_seven" },
    { "base_plan_seven" },
    { "user_plan_seven" },
    { "user_seven_games_shop" },
    { "sevenActEndTime" },
    { "sevenActAwardTime" },
    { "user_newRank" },
    { "user_plan_treasure" },
    { "user_plan_treasure_log" },
    { "user_plan_exchange" },
    { "cGift_sdkKey" },
    { "EggFreshTime" },
    { "base_plan_egg" },
    { "user_plan_egg_item" },
    { "user_plan_egg" },
    { "user_chat_guild" },
    { "user_flourish_shop" },
    { "user_flourish_mask", "wulinPro" },
    { "user_flourish" },
    { "base_worldboss" },
    { "base_worldboss_award" },
    { "user_worldboss" },
    { "user_worldboss_ranking" },
    { "user_worldboss_ranking_list" },
    { "user_worldboss_invite" },
    { "user_worldboss_boss" },
    { "user_copyactivity_famous" },
    { "user_copyactivity_famous_show" },
    { "cGift_ggid" },
    { "cGift_timeEnd" },
    { "user_charge_gift" },
    { "worldchat" },

    // These keys come last, because loading them uses the records of all others.
    { "(hero keywords)" },
    { "redspot" },
    { "redspot2" },
    { "PlanSevenAct" },
    { "(red dots)" },
    { "(prices)" },
};

/// Keys that are loaded even if the reply contains an error.
constexpr std::string_view alwaysLoaded[] { "bankfirsttime" };
/// Members of replies that other code reads, so that they aren't reported as unknown.
constexpr std::string_view otherKeys[] { "serverTime", "timezone", "dayZero", "err", "err1", "tipC", "syserr", "newuser", "addWards" };

struct Registry {
    std::unordered_map<std::string_view, size_t> places;
    std::unordered_map<std::string_view, LoadReplyKey> loads;
    std::unordered_map<std::string_view, LoadBroadcast> broadcasts;

    Registry()
    {
        for (size_t i = 0; i < std::size(replyKeys); ++i)
            places[replyKeys[i].name] = i;
        for (const std::string_view key : alwaysLoaded)
            places[key] = SIZE_MAX;
    }
};

Registry& TheRegistry()
{
    static Registry registry;
    return registry;
}

/// Counts the replies that are being loaded, because loading one may load another. PlayerNews::changed is sent once, after the last one.
struct Loading {
    explicit Loading(World&) { }

    int32_t depth = 0;
    bool hasNews = false;
};

/// Calls the function that is registered for this key, if there is one.
void Load(std::string_view key, const json::value& value, const json::object& reply)
{
    if (const auto load = TheRegistry().loads.find(key); load != TheRegistry().loads.end())
        Guard(nullptr, fmt::format("reply key {}", key), [&] { load->second(value, reply); });
}

/// Logs a key that no port loads, but only once. This isn't an error, because many requests have results of their own.
void NoteUnknown(std::string_view key)
{
    static std::set<std::string, std::less<>> seen;
    if (std::ranges::find(otherKeys, key) == std::end(otherKeys) && seen.emplace(key).second)
        spdlog::debug("no port for the reply key {}", key);
}

/// Returns the indices of a reply's keys in `replyKeys`, in ascending order.
std::vector<size_t> PlacesOf(const json::object& reply)
{
    std::vector<size_t> places;
    for (const auto& member : reply) {
        const auto known = TheRegistry().places.find(member.key());
        if (known == TheRegistry().places.end())
            NoteUnknown(member.key());
        else if (known->second != SIZE_MAX)
            places.push_back(known->second);
    }
    std::ranges::sort(places);
    return places;
}

void AddOnce(json::array& words, std::string_view word)
{
    if (!word.empty() && std::ranges::find(words, json::value(word)) == words.end())
        words.emplace_back(word);
}

}

bool OnReplyKey(std::string_view key, LoadReplyKey load)
{
    if (!TheRegistry().places.contains(key))
        throw std::logic_error(fmt::format("the reply key {} has no place in the order of net/replykeys.cpp", key));
    if (!TheRegistry().loads.emplace(key, std::move(load)).second)
        throw std::logic_error(fmt::format("the reply key {} is loaded twice", key));
    return true;
}

bool OnBroadcast(std::string_view sigType, LoadBroadcast load)
{
    if (!TheRegistry().broadcasts.emplace(sigType, std::move(load)).second)
        throw std::logic_error(fmt::format("the broadcast {} is taken twice", sigType));
    return true;
}

void LoadAlways(const json::object& reply)
{
    for (const std::string_view key : alwaysLoaded)
        if (const json::value* value = reply.if_contains(key))
            Load(key, *value, reply);
}

void LoadReplyKeys(const json::object& reply)
{
    Loading& loading = TheWorld().Get<Loading>();
    ++loading.depth;
    static const size_t afterHeroes = TheRegistry().places.at("(hero keywords)");
    json::array keywords;
    const std::vector<size_t> places = PlacesOf(reply);
    size_t next = 0;
    const auto loadUntil = [&](size_t end) {
        for (; next < places.size() && places[next] < end; ++next) {
            const ReplyKey& key = replyKeys[places[next]];
            Load(key.name, reply.at(key.name), reply);
            AddOnce(keywords, key.keyword);
        }
    };
    loadUntil(afterHeroes);
    Load("(hero keywords)", keywords, reply);
    loadUntil(SIZE_MAX);
    Load("(red dots)", !places.empty(), reply);
    if (reply.contains("base_charge") || reply.contains("cGift_sdkKey"))
        Load("(prices)", true, reply);
    loading.hasNews |= !places.empty();
    if (--loading.depth == 0 && std::exchange(loading.hasNews, false))
        TheWorld().Get<PlayerNews>().changed();
}

void TakeBroadcast(const json::object& push)
{
    const json::value* type = push.if_contains("sigType");
    if (!type || !type->is_string())
        return;
    if (const auto taker = TheRegistry().broadcasts.find(type->get_string()); taker != TheRegistry().broadcasts.end())
        taker->second(push);
}

std::vector<std::string_view> Broadcasts()
{
    std::vector<std::string_view> names;
    for (const auto& [name, load] : TheRegistry().broadcasts)
        names.push_back(name);
    return names;
}

std::vector<std::string_view> ReplyKeys()
{
    std::vector<std::string_view> names;
    for (const ReplyKey& key : replyKeys)
        if (!key.name.starts_with('(') && TheRegistry().loads.contains(key.name))
            names.push_back(key.name);
    return names;
}
