#include "servers/world.h"

#include "servers/speaking.h"

namespace server {

namespace {

/// Returns a parameter that is a text, or an empty text if it is missing or of another type.
std::string Text(const json::object& params, std::string_view key)
{
    const json::value* value = params.if_contains(key);
    return value && value->is_string() ? std::string(value->as_string()) : "";
}

/// Returns the record "user" of an account's player, or null if the player has chosen no role yet.
const json::value* UserOf(Game& game, const std::string& account)
{
    const json::value* user = game.Knows(account) ? game.Find(account).All().if_contains("user") : nullptr;
    return user && user->as_object().contains("roleId") ? user : nullptr;
}

/// Returns the announcement that the login screen shows.
json::object News()
{
    return {
        { "id", 1 }, { "title", Say({ "The Lantern Festival begins", "灯节开幕" }) },
        { "content",
            Say({ "[size=16px][color=#FFD36E]Harbour folk and travellers![/color][/size]\n\nTonight a thousand lanterns drift out to sea. "
                  "Check in each day for a gift from the lamplighters: the third and seventh gifts of each week are doubled. The stalls around "
                  "the fountain are open until late.\n\n"
                  "[color=#FFD36E]A gift[/color]\nEnter the gift code WELCOMETIDES in the settings.\n\n"
                  "[color=#FFD36E]Fixed[/color]\nThe stags in the stable no longer walk backwards.",
                "[size=16px][color=#FFD36E]港口的居民与旅人们！[/color][/size]\n\n今夜，千盏明灯将漂向大海。每天签到，点灯人都会送你礼物，每周第三次和第七次翻倍；"
                "喷泉旁的摊位营业至深夜。\n\n[color=#FFD36E]礼物[/color]\n在设置中输入礼包码WELCOMETIDES即可领取。\n\n[color=#FFD36E]修复[/color]\n马厩里的鹿不再倒着走路了。" }) }
    };
}

}

const std::vector<Zones::Zone>& Zones::All()
{
    // the last two values: whether the server is marked as new, and whether it can be entered
    static const std::vector<Zone> zones { { 1, { "Lantern Harbour", "灯港" }, true, true },
        { 2, { "Amber Pass", "琥珀山口" }, true, true }, { 3, { "Old Watch", "旧望楼" }, false, false } };
    return zones;
}

json::object Zones::Answer(std::string_view request, const json::object& params, uint16_t gamePort)
{
    const Speaking language(params);
    try {
        if (request == "World.servers")
            return List(Who(params), gamePort);
        if (request == "World.enterZone")
            return Enter(Who(params), Text(params, "zoneid"));
        if (request == "Main.socket_hold_link")
            return {};
        throw Refusal({ "The local world server has no answer to {}.", "本地世界服务器无法处理请求{}" }, "err1", request);
    } catch (const Refusal& refusal) {
        return { { refusal.key, refusal.what() } };
    }
}

/// Returns the list of game servers, with the roles that the player has on them.
json::object Zones::List(const std::string& player, uint16_t gamePort)
{
    json::array servers, roles;
    for (const Zone& zone : All()) {
        const std::string id = std::to_string(zone.id);
        servers.push_back({ { "id", id }, { "name", Say(zone.name) }, { "isNew", zone.isNew ? "1" : "0" }, { "o", id },
            { "ip", "127.0.0.1" }, { "port", std::to_string(gamePort) } });
        if (const json::value* user = UserOf(game_, DataOf(player, id)))
            roles.push_back({ { "zoneid", id }, { "career", user->at("roleId") }, { "lv", user->at("lv") } });
    }
    const json::value& last = game_.Find(player).Notes("world")["lastzone"];
    return { { "dsessionkey", NewLogin() }, { "lastzone", last.is_string() ? last : json::value("") }, { "accounts", roles },
        { "channel", { { "sids", "1,4" } } }, { "servers", servers }, { "notice", { { "baseNotice", News() } } } };
}

/// Returns the number of a new login. It is higher than all before, even after a restart, so that the game server can tell an account's
/// newest login from that of a device which was logged out.
std::string Zones::NewLogin()
{
    const auto now = std::chrono::system_clock::now().time_since_epoch() / std::chrono::milliseconds(1);
    return std::to_string(lastLogin_ = std::max<int64_t>(lastLogin_ + 1, now));
}

/// Notes which game server a player has chosen, and returns the player's id there with the number of a new login.
json::object Zones::Enter(const std::string& player, const std::string& zone)
{
    for (const Zone& known : All()) {
        if (std::to_string(known.id) != zone)
            continue;
        if (!known.isOpen)
            throw Refusal({ "{} is full. Please choose another server.", "{}已爆满，请选择其他服务器" }, "err", Say(known.name));
        game_.Find(player).Notes("world")["lastzone"] = zone;
        // A new login number, as another device may have logged in since the servers were listed.
        return { { "uid", std::to_string(game_.Find(DataOf(player, zone)).Uid()) }, { "dsessionkey", NewLogin() } };
    }
    throw Refusal({ "There is no such server.", "该服务器不存在" }, "err");
}

std::string Zones::PlayerOf(const json::object& params) const
{
    const std::string player = Who(params), zone = Text(params, "zoneid");
    const auto isThis = [&zone](const Zone& known) { return known.isOpen && std::to_string(known.id) == zone; };
    if (std::ranges::none_of(All(), isThis))
        throw Refusal({ "There is no such server.", "该服务器不存在" }, "syserr");
    return DataOf(player, zone);
}

std::optional<std::string> Zones::Find(const json::object& params) const
{
    return accounts_.WhoIs(Text(params, "openid"), Text(params, "sessionkey"));
}

std::vector<std::string> Zones::AllOf(const std::string& player)
{
    std::vector<std::string> all;
    for (const Zone& zone : All())
        all.push_back(DataOf(player, std::to_string(zone.id)));
    return all;
}

bool Zones::HasRole(const std::string& player) const
{
    return std::ranges::any_of(AllOf(player), [this](const std::string& account) { return game_.HasRole(account); });
}

/// Returns the account whose login a request carries. Refuses the request if the login is wrong or missing.
std::string Zones::Who(const json::object& params) const
{
    if (const auto player = Find(params))
        return *player;
    throw Refusal({ "Your session has expired. Please log in again.", "登录已失效，请重新登录" }, "syserr");
}

/// Returns the key of an account's player data on one game server: "anna" on the first one, and "anna@2" on the second.
std::string Zones::DataOf(const std::string& player, const std::string& zone)
{
    return zone == "1" ? player : fmt::format("{}@{}", player, zone);
}

}
