#include "servers/reds.h"

#include "core/log.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/game.h"
#include "servers/greeting.h"
#include "servers/speaking.h"

#include <map>

namespace server {

namespace {

/// The checks that `Red` has registered, by their entries in the list "reds".
std::map<int32_t, bool (*)(const Player&)>& Entries()
{
    static std::map<int32_t, bool (*)(const Player&)> entries;
    return entries;
}

/// The functions that `News` has registered, by their kinds.
std::map<int32_t, int64_t (*)(Player&)>& Kinds()
{
    static std::map<int32_t, int64_t (*)(Player&)> kinds;
    return kinds;
}

/// Calls a feature's check for a player. If it fails, such as for a player whose data refer to a lost one, the result is empty: requests
/// also check other players, and faulty data of one mustn't keep the others from being answered.
template <class Result, class Asked>
Result Ask(Result (*check)(Asked&), Asked& player)
try {
    return check(player);
} catch (const Refusal&) {
    return {};
} catch (const std::exception& error) {
    spdlog::error("the news of player {} can't be found out: {}", player.Uid(), error.what());
    return {};
}

/// Returns the player's list "reds": 1 for each entry whose red dot is lit, and 0 for all others.
std::string Reds(const Player& player)
{
    std::vector<int32_t> reds(Entries().empty() ? 0 : size_t(Entries().rbegin()->first) + 1);
    for (const auto& [entry, isLit] : Entries())
        reds[size_t(entry)] = Ask(isLit, player) ? 1 : 0;
    return values::Join(reds);
}

constexpr std::string_view forgotten = "forgotten"; // a mark in the session, set while it is unknown which news the client has received

/// The kinds of news that have increased, and those of which nothing is left.
struct Changes {
    std::vector<int32_t> came, gone;
};

/// Compares what waits for the player now with what the client was last told.
Changes Look(Player& player)
{
    Changes changes;
    json::object& news = player.Session("news");
    const bool isForgotten = news.erase(forgotten) > 0;
    json::object& told = values::AsObject(news["told"]);
    for (const auto& [kind, waiting] : Kinds()) {
        json::value& before = told[std::to_string(kind)];
        const int64_t known = before.is_int64() ? before.get_int64() : 0, now = Ask(waiting, player);
        if (now > known)
            changes.came.push_back(kind);
        else if (now == 0 && (known > 0 || isForgotten))
            changes.gone.push_back(kind);
        before = now;
    }
    return changes;
}

/// Adds all news to the reply of a login.
const Greeting login([](Player& player, json::object& reply) {
    player.Record("user")["reds"] = Reds(player);
    reply["user"] = player.Record("user");
    ForgetNews(player);
    reply["redspot"] = values::Join(Look(player).came);
});

}

Red::Red(RedMessage::RedType entry, bool (*isLit)(const Player&))
{
    if (!Entries().emplace(int32_t(entry), isLit).second)
        throw std::logic_error(fmt::format("entry {} of the red dots is registered twice", int32_t(entry)));
}

News::News(RedMessage::RedNodeType kind, int64_t (*waiting)(Player&))
{
    if (!Kinds().emplace(int32_t(kind), waiting).second)
        throw std::logic_error(fmt::format("news of the kind {} are registered twice", int32_t(kind)));
}

void TellNews(Player& player)
{
    const Speaking language(player);
    const std::string reds = Reds(player);
    const Changes changes = Look(player);
    json::object push;
    if (json::value& before = player.Record("user")["reds"]; before != json::value(reds)) {
        before = reds;
        push["updateUser"] = { { "reds", reds } };
    }
    if (!changes.came.empty())
        push["came"] = values::Join(changes.came);
    if (!changes.gone.empty())
        push["gone"] = values::Join(changes.gone);
    if (push.empty())
        return;
    push["sigType"] = "redspot";
    player.Push("sig_boUser", std::move(push));
}

void ForgetNews(Player& player) { player.Session("news") = { { forgotten, true } }; }
bool HasForgottenNews(Player& player) { return player.Session("news").contains(forgotten); }

}
