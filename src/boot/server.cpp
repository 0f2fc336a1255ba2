#include "boot/role/rolenames.h"
#include "platform/ui/richtext.h"
#include "servers/game.h"
#include "servers/greeting.h"

#include "data/base/baseidset.h"
#include "platform/text/lines.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/utf8.h"

namespace {

using server::Player;

std::string Text(const json::object& params, std::string_view key)
{
    const json::value* value = params.if_contains(key);
    return value && value->is_string() ? std::string(value->as_string()) : "";
}

/// Estimates the fight power of a team at that level. The client of a real player soon reports the exact value.
int32_t PowerAt(int32_t lv, bool isResident)
{
    if (lv < 15) // below this level, residents have only one hero besides the main one
        return 4'563 + 40 * lv * lv;
    constexpr int32_t famous = 70; // residents above this level have better equipment
    return isResident ? 38'000 + 450 * lv + 27 * lv * lv / 2 + 1'900 * std::max(0, lv - famous) : 8'000 + 2'000 * lv;
}

constexpr int64_t daysBefore = 40; // for how long players with HasHeadStart() have already played at their first login

/// Fills the record "user" of a new player.
void MakeUser(Player& player, const std::string& name, int64_t roleId)
{
    const bool isKnown = player.HasHeadStart();
    const int32_t lv = player.FirstLevel();
    // A "teachID" of 17 means that the player has finished the tutorial.
    player.Record("user") = { { "uid", player.Uid() }, { "name", name }, { "lv", lv }, { "oldLv", lv }, { "exp", isKnown ? 3120 : 0 },
        { "roleId", roleId }, { "town_roleID", roleId }, { "avatar", "" }, { "action", 100 }, { "actionTime", player.Now() },
        { "timeLogin", player.Now() }, { "createtime", player.Now() - (isKnown ? daysBefore * 86'400 : 0) },
        { "spar", isKnown ? 12'450 : 50 }, { "gold", isKnown ? 3'860'000 : 1'000 }, { "badge", 0 },
        { "teachID", isKnown || player.IsResident() ? 17 : 0 }, { "fight", PowerAt(lv, player.IsResident()) }, { "vip", lv / 14 },
        { "town", 1 }, { "haverole", std::to_string(roleId) }, { "adventureFormation", "1" }, { "mid", "" }, { "reds", "" } };
}

/// Returns a name that no other player has: if the wished one is taken, with a number added, or if it is empty, the uid.
std::string FreeName(Player& player, const std::string& wished)
{
    if (player.IsResident()) // Names() gives these simulated players their roles, so calling it here would never end
        return wished;
    constexpr size_t longest = 20; // leaves room for the number
    const std::string name = text::Trim(wished).empty() ? std::to_string(player.Uid()) : std::string(text::Trim(wished));
    std::set<std::string> taken;
    for (const auto& [uid, each] : player.Names())
        taken.insert(RoleNames::LooksOf(each));
    std::string free = name;
    for (int32_t number = 2; taken.contains(RoleNames::LooksOf(free)); ++number)
        free = fmt::format("{} {}", values::Utf16Prefix(name, longest), number);
    return free;
}

/// Creates a player who has already played for weeks, for demonstrations. Each one gets another name.
void MakeKnownUser(Player& player)
{
    constexpr const char* names[] { "Marisol", "Ronan", "Ysolde", "Bastian" };
    json::value& count = player.Shared("known")["count"];
    const int64_t number = count.is_int64() ? count.get_int64() : 0;
    count = number + 1;
    player.Notes("known")["number"] = number;
    const auto name = size_t(number);
    MakeUser(player, FreeName(player, name < std::size(names) ? names[name] : fmt::format("Marisol {}", number)), 1001);
}

/// Returns all data of a player, as the reply to his login.
json::object Everything(Player& player)
{
    player.TakeShares();
    player.Record("user")["timeLogin"] = player.Now() - (player.IsHere() ? 0 : 20'000); // some hours ago for residents who begin offline
    json::object greeting;
    // called first, because it checks for waiting events and updates the player's records, which All() then returns
    server::Greet(player, greeting);
    json::object all = player.All();
    all["mailInfo"] = { { "list", player.Mails() } };
    all["dayZero"] = player.DayZero();
    all["timezone"] = std::to_string(player.TimeZone() / 3600);
    // Each day's first login says so, too, for players who were there at midnight already.
    if (std::exchange(player.Notes("login")["day"], player.DayZero()) != player.DayZero())
        all["fisrtEveryTime"] = 1;
    for (auto& [key, value] : greeting)
        all[key] = std::move(value);
    return all;
}

/// Stores the time of the logout, which other players can see.
const server::Farewell lastSeen([](Player& player) {
    if (player.All().contains("user"))
        player.Record("user")["timeLogin"] = player.Now();
});

bool IsMainRole(int64_t pid) { return std::ranges::find(BaseIDSet::MAIN_ROLE, pid) != BaseIDSet::MAIN_ROLE.end(); }

/// Refuses the request if the player may not choose this role or this name.
void CheckChoice(const std::string& name, int64_t roleId)
{
    if (!IsMainRole(roleId))
        throw server::Refusal({ "There is no such character.", "没有这个主角" });
    const bool fits = name.empty() || RoleNames::FitsAtFirst(name); // without a name, the player is called by the uid
    if (!fits || RoleNames().IsTextHasSensitiveKeyWord(name))
        throw server::Refusal({ "This name can't be used.", "该名称无法使用" });
}

/// Replaces the id of one hero by another in a list.
std::string WithRole(std::string_view list, int64_t before, int64_t now)
{
    std::vector<std::string> pids = values::SplitAll(list);
    std::ranges::replace(pids, std::to_string(before), std::to_string(now));
    return values::Join(pids);
}

/// Repairs players whose role or name is invalid, because versions before 2026-12-28 accepted any that a client sent.
const server::Repair mended(2, [](Player& player) {
    json::object& user = player.Record("user");
    if (const std::string name = values::TextForm(user["name"]); !values::IsVisible(name) || values::Utf16Length(name) > 24)
        user["name"] = std::to_string(player.Uid());
    const int64_t before = player.Has("roleId"), now = BaseIDSet::MAIN_ROLE.front();
    if (IsMainRole(before))
        return;
    user["roleId"] = user["town_roleID"] = now;
    for (auto& [member, value] : user)
        if (value.is_string() && (member == "haverole" || std::string_view(member).ends_with("Formation")))
            value = WithRole(value.get_string(), before, now);
    for (json::value& hero : player.Rows("user_pet"))
        if (hero.at("pid") == before)
            hero.as_object()["pid"] = now;
});

/// Handles the login. If the player has no role yet, the reply says so; if the request names one, it is created.
json::object Enter(Player& player, const json::object& params)
{
    // A damaged file may have left a record without a role.
    if (std::as_const(player).Record("user").contains("roleId"))
        return Everything(player);
    if (params.contains("roleId")) {
        CheckChoice(Text(params, "name"), values::ParsedLong(params.at("roleId")));
        const std::string typed(text::Trim(Text(params, "name"))), name = FreeName(player, typed);
        MakeUser(player, name, values::ParsedLong(params.at("roleId")));
        if (!typed.empty() && name != typed)
            player.Mail({ "Your name", "你的名字" },
                { "Somebody in this world is called {} already, so you are {}. You can choose another name in the settings, under \"Account\".",
                    "这个世界里已经有人叫{}，所以你现在叫{}。可以在设置的“账号”页更改名字。" },
                {}, Escaped(typed), Escaped(name));
    } else if (player.HasHeadStart()) {
        MakeKnownUser(player);
    } else {
        return { { "newuser", 1 } };
    }
    return Everything(player);
}

/// Players simulated by the server also gain levels, until they are twenty above their first one: a level every two days, or every day for
/// the famous ones.
const server::Daily growth("residents", [](Player& player) {
    constexpr int64_t day = 86'400, most = 20, famous = 60, highest = 90;
    if (!player.IsResident())
        return;
    json::object& user = player.Record("user");
    const int64_t lived = (player.Now() - user["createtime"].to_number<int64_t>()) / day - (player.HasHeadStart() ? daysBefore : 0);
    const int64_t lv
        = std::min(highest, player.FirstLevel() + std::clamp<int64_t>(player.FirstLevel() > famous ? lived : lived / 2, 0, most));
    if (lv <= player.Has("lv"))
        return;
    user["lv"] = user["oldLv"] = lv;
    user["fight"] = PowerAt(int32_t(lv), /*isResident=*/true);
    player.Did("resident grows");
});

const server::Answers answers { { "Main.test", "name? text, roleId? number", Enter },
    { "Main.socket_hold_link", "", [](Player&, const json::object&) { return json::object(); } } };

}
