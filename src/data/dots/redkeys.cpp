#include "data/dots/redkeys.h"

#include <fmt/format.h>

#include <algorithm>

namespace RedMessage {

namespace {

/// A key whose red dots show its own state.
constexpr PathKey Own(std::string_view name) { return { name }; }
/// A key without red dots of its own, which is only a part of the keys above it.
constexpr PathKey Part(std::string_view name) { return { name, name, "" }; }
/// A key whose red dots disappear when the player clicks them.
constexpr PathKey Seen(std::string_view name) { return { name, name, name, true, true }; }

/// All keys. Entries in braces contain the members of PathKey in their order: name, check, shows, isAsked.
constexpr PathKey keys[] {
    Own("actSeven"),
    Own("actionGet"),
    Own("activity"),
    Own("activity/firstCharge"),
    Own("activity/new"),
    Own("activity/new/addCharge"),
    Own("activity/new/addCost"),
    Own("activity/new/feats"),
    Own("activity/new/limitBuy"),
    Own("activity/new/limitTimeActivity"),
    Seen("activity/new/luckMoney"),
    Own("activity/new/moneyBowl"),
    Own("activity/new/onePieceBuy"),
    Seen("activity/new/powerGift"),
    Own("activity/new/puzzle"),
    Own("activity/new/rankList"),
    Own("activity/new/serverSign"),
    Own("activity/plan"),
    Own("activity/plan/daySign"),
    Own("artifact"),
    Part("artifact/active"),
    Part("artifact/input"),
    // These two are checked only together with all other keys, since "artifact/input" shows whether the player can use them.
    { "artifact/input/buy", "artifact/input/buy", "", false },
    { "artifact/input/max", "artifact/input/max", "", false },
    Part("artifact/upgrade"),
    Part("artifact/wish"),
    Own("card"),
    Own("card/draw"),
    Seen("card/equip"),
    Seen("card/hero"),
    Part("chat"),
    { "chat/guild", "", "guild/chat/gline", false },
    Part("chat/guildBoss"),
    Part("chat/notice"),
    Part("chat/private"),
    Part("chat/sys"),
    Part("copyAct"),
    Part("copyAct/chest"),
    Part("copyAct/ladder"),
    Part("copyAct/tower"),
    Part("copyAct/tower/getWeek"),
    Own("copyAct/tower/getWeek/awards"),
    Part("copyAct/tower/sweep"),
    Part("copyAct/worldBoss"),
    Own("copyAct/worldBoss/apply"),
    Own("copyAct/worldBoss/apply/battle"),
    Own("copyAct/worldBoss/apply/record"),
    Own("guild"),
    Own("guild/chat"),
    Own("guild/chat/gline"),
    Own("guild/game"),
    Own("guild/game/mantio"),
    Own("guild/game/worldBoss"),
    Own("guild/info"),
    Own("guild/info/box"),
    Own("guild/info/sign"),
    Own("guild/member"),
    Own("guild/member/apply"),
    Own("hero"),
    { "hero/addFightPower", "hero/addFightPower", "hero" },
    Part("hero/rune"),
    Seen("ladder/record"),
    Part("maid/forGift"),
    Part("maid/freeHighGift"),
    Part("maid/freeSuperGift"),
    Part("maid/new"),
    Part("maid/out"),
    Part("maid/out/getAward"),
    Part("maid/out/onekey"),
    Part("maid/out/record"),
    Seen("mail"),
    Part("menu"),
    { "menu/maid", "role/maid", "" },
    Own("menu/ride"),
    Own("menu/ride/hatch"),
    Own("menu/ride/rise"),
    Part("menu/social"),
    Own("menu/social/flowerRecord"),
    Own("menu/social/flowerRecord/page1"),
    Own("menu/social/flowerRecord/page99"),
    Own("menu/social/flowerRecord/weekAward"),
    Part("menu/social/flowerRecord/weekAward/get"),
    Part("menu/social/makeFriend"),
    Part("menu/social/num"),
    Own("menu/social/request"),
    Part("menu/title"),
    Own("menu/title/flower"),
    Own("mission"),
    Own("mission/buyBack"),
    Own("mission/normal"),
    Own("mission/today"),
    Part("role"),
    Own("role/bag"),
    Own("role/bag/card"),
    Own("role/bag/card/call"),
    Own("role/bag/material"),
    Part("role/equip"),
    Part("role/equip/refine"),
    Part("role/equip/stone"),
    Part("role/equip/strengthen"),
    Part("role/maid"),
    // An update of one of these two keys runs the check of the other one, since the names of their checks are swapped.
    { "role/oneEquip", "role/oneStrengthen", "" },
    { "role/oneStrengthen", "role/oneEquip", "" },
    Part("role/property"),
    Part("role/property/grow"),
    Own("role/property/title"),
    Part("role/recommonEquip"),
    { "role/ride", "menu/ride", "menu/ride" },
    Part("role/upgradeSkill"),
    Part("role/upgradeSkill/study"),
    { "shop", "shop", "shop", false },
    { "shop/ladder", "shop/ladder", "shop/ladder", false },
    { "shop/silver", "shop/silver", "shop/silver", false },
    Own("social"),
    Own("social/friend"),
    Own("vip"),
};

std::map<std::string_view, KeyCheck>& Checks()
{
    static std::map<std::string_view, KeyCheck> checks;
    return checks;
}

/// The entries of the server's list that concern a key: the type, `isKept`, and the keys to update.
const ServerNews serverNews[] {
    { RedType::Mail, false, { "mail" } },
    { RedType::Ladder, true, { "ladder/record", "copyAct/ladder" } },
    { RedType::MonthSign, false, { "activity/plan/daySign", "activity/new", "activity" } },
    { RedType::Bank, true, { "activity/new/luckMoney", "activity/new", "activity" } },
    { RedType::MaidLog, true, { "maid/out/record", "maid/out", "menu/maid" } },
    { RedType::FriendApply, false, { "social/friend", "social" } },
    { RedType::Flower1, true, { "menu/social/flowerRecord/page1", "menu/social/flowerRecord", "menu/social", "menu" } },
    { RedType::Flower99, true, { "menu/social/flowerRecord/page99", "menu/social/flowerRecord", "menu/social", "menu" } },
    { RedType::Charge, true, { "activity/new/addCharge", "activity/new", "activity" } },
    { RedType::Consumption, true, { "activity/new/addCost", "activity/new", "activity" } },
    { RedType::GuildJoine, true, { "guild" } },
    { RedType::GuildApply, true, { "guild/member/apply", "guild/member", "guild" } },
    { RedType::GuildScience, false, { "guild" } },
    { RedType::GuildBoss, false, { "guild/game/worldBoss", "guild/game", "guild" } },
    { RedType::GuildGuess, false, { "guild/game", "guild" } },
    { RedType::GuildWorship, false, { "guild/game/mantio", "guild/game", "guild" } },
    { RedType::Plan, false, { "activity/plan", "activity" } },
    { RedType::ActionGet, false, { "actionGet" } },
    { RedType::SevenAct, false, { "actSeven" } },
    { RedType::WorldBossInvite, false, { "copyAct/worldBoss/apply/battle", "copyAct/worldBoss/apply", "copyAct/worldBoss", "copyAct" } },
    { RedType::WorldBossAccept, false, { "copyAct/worldBoss/apply/record", "copyAct/worldBoss/apply", "copyAct/worldBoss", "copyAct" } },
};

}

const PathKey* FindKey(std::string_view key)
{
    const auto found = std::ranges::find(keys, key, &PathKey::name);
    return found == std::end(keys) ? nullptr : found;
}

std::vector<std::string_view> PartsOf(std::string_view key)
{
    std::vector<std::string_view> parts;
    for (const PathKey& each : keys)
        if (each.name.size() > key.size() && each.name.starts_with(key) && each.name[key.size()] == '/')
            parts.push_back(each.name);
    std::ranges::stable_sort(parts, std::greater(), [](std::string_view part) { return std::ranges::count(part, '/'); });
    return parts;
}

bool CheckKey(std::string_view key, KeyRule rule, std::function<std::optional<int32_t>()> check)
{
    if (!FindKey(key))
        throw std::logic_error(fmt::format("there is no red dot {}", key));
    if (!Checks().emplace(key, KeyCheck { std::move(rule), std::move(check) }).second)
        throw std::logic_error(fmt::format("the red dot {} has two checks", key));
    return true;
}

std::string KeysWithoutCheck()
{
    std::string missing;
    for (const PathKey& key : keys)
        if (!key.check.empty() && !Checks().contains(key.check))
            missing.append(key.name).append(" ");
    return missing;
}

const KeyCheck* FindCheck(std::string_view key)
{
    const auto found = Checks().find(key);
    return found == Checks().end() ? nullptr : &found->second;
}

const ServerNews* FindServerNews(RedType type)
{
    const auto found = std::ranges::find(serverNews, type, &ServerNews::type);
    return found == std::end(serverNews) ? nullptr : found;
}

}
