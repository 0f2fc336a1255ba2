#include "servers/local.h"

#include "core/constutility.h"
#include "core/log.h"
#include "platform/guard.h"
#include "platform/values/convert.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "servers/kept.h"
#include "servers/reds.h"
#include "servers/speaking.h"
#include "servers/website.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>

namespace server {

json::object LastAnswers::Once(const std::string& who, const WireRequest& request, const std::function<json::object()>& answer)
{
    constexpr size_t mostPlayers = 200, mostBytesOfAll = 50'000'000, mostOfOne = 20, leastOfOne = 4, mostBytes = 200'000;
    const std::string key = fmt::format("{} {}", request.name, json::serialize(request.parameters.at("sig")));
    OfPlayer& known = players_[who];
    known.asked = ++asked_;
    if (const auto kept = std::ranges::find(known.answers, key, &std::pair<std::string, std::string>::first); kept != known.answers.end())
        return ReadAgain(kept->second).as_object();
    json::object reply = answer();
    known.answers.emplace_back(key, json::serialize(reply)); // as text, which takes a tenth of the memory
    known.bytes += known.answers.back().second.size();
    for (; known.answers.size() > (known.bytes > mostBytes ? leastOfOne : mostOfOne); known.answers.pop_front())
        known.bytes -= known.answers.front().second.size();
    const auto isTooMuch = [this] {
        size_t bytes = 0;
        for (const auto& [each, kept] : players_)
            bytes += kept.bytes;
        return players_.size() > mostPlayers || bytes > mostBytesOfAll;
    };
    while (players_.size() > 1 && isTooMuch()) // removes the players whose latest request is the oldest
        players_.erase(std::ranges::min_element(players_, {}, [](const auto& player) { return player.second.asked; }));
    return reply;
}

Local::Local(std::function<int64_t()> now, Settings settings)
    : context_(std::make_shared<boost::asio::io_context>())
    , files_(http::FilesOf(settings.content))
    , players(std::move(now), settings.players.empty() ? "" : settings.players / "players", settings.salt, settings.luck)
    , accounts(players.Keeper())
    , web(
          *context_, [this](const http::Query& query) { return AnswerWeb(query); }, settings.web, settings.key)
    , world(
          context_, turns_, [this](const WireRequest& request) { return zones.Find(request.parameters).value_or(""); },
          [this](Link::Visitor& visitor, const WireRequest& request) { return AnswerWorld(visitor, request); }, settings.world)
    , game(
          context_, turns_, [this](const WireRequest& request) { return PayerOf(request); },
          [this](Link::Visitor& visitor, const WireRequest& request) { return AnswerGame(visitor, request); }, settings.game)
    , rooms(
          settings.rooms, [this](const auto& hello, const auto& answer) { Admit(hello, answer); },
          [this](const RoomServer::Battle& battle) { EndBattle(battle); })
{
    players.website = web.Address();
    players.battleIn = [this](std::string_view room, const std::string& user) { return rooms.BattleIn(room, user); };
    players.goesOn = [this](std::string_view battle) { return rooms.GoesOn(battle); };
    players.areInBattle = [this](const std::string& user, const std::string& other) { return rooms.AreInBattle(user, other); };
    web.turns = &turns_;
    web.downloads = &downloads_;
    web.payer = [this](const http::Query& query) { return accounts.PayerOf(query); };
    accounts.hasPlayed = [this](const std::string& name) { return players.Knows(name); };
    accounts.hasRole = [this](const std::string& player) { return zones.HasRole(player); };
    accounts.changed = [this](const std::string& player) { EndLogins(player); };
    accounts.LogIn("known", std::string(Accounts::password)); // for tests and tours; `OpenAccounts` adds the others that each world has
    game.left = [this](const std::string& account) { Deliver(players.Leave(players.Find(account))); };
}

void Local::Poll()
{
    context_->restart();
    context_->poll();
    Deliver(players.Pass());
}

namespace {

/// Returns whether somebody still needs the servers. If that can't be determined, such as with too many open files, they keep running.
bool IsNeeded(const std::function<bool()>& look)
try {
    return look();
} catch (const std::exception& error) {
    spdlog::error("the servers can't see whether somebody needs them: {}", error.what());
    return true;
}

}

void Local::Run(const std::function<bool()>& isNeeded)
{
    boost::asio::steady_timer timer(*context_);
    const std::function<void()> tick = [&] {
        Guard(nullptr, "a pass of the servers", [&] {
            Deliver(players.Pass());
            game.Guard();
            world.Guard();
        });
        if (!IsNeeded(isNeeded))
            return context_->stop();
        timer.expires_after(std::chrono::milliseconds(100));
        timer.async_wait([&](const boost::system::error_code&) { tick(); });
    };
    turns_.Limit();
    downloads_.Limit();
    players.isServing = true;
    tick();
    // an exception that one request causes must not stop the servers for all others
    while (!Guard(nullptr, "the servers", [this] { context_->run(); })) { }
}

json::object Local::ClientSettings() const
{
    const std::string host = "127.0.0.1", address = web.Address();
    return { { "worldIP", host }, { "worldPort", world.Port() }, { "masterIP", host }, { "masterPort", rooms.MasterPort() },
        { "roomnetIP", host }, { "roomnetPort", rooms.RoomPort() }, { "roomnetCertificate", rooms.Certificate() },
        { "appPort", game.Port() }, { "roomnetAppId", "lanterntide" }, { "requestEnterURL", address + "/report" },
        { "requestDownloadURL", address + "/version" }, { "authURL", address + "/accounts" }, { "payURL", address + "/orders" },
        { "declareURL", address + "/agreement" }, { "declareURL_zh", address + "/agreement/zh" } };
}

bool Local::IsForAccounts(const http::Query& query) const { return query.path == "/accounts" || query.path == accounts.hostsPath; }

/// Returns a pack for download. Its file has an ending, as the name of a pack may also be the folder of others: "icon" and "icon/item".
http::Answer Local::PackOf(const http::Query& query) const
{
    const std::string name = query.path.substr(std::string_view("/packs/").size());
    const http::Answer pack = files_({ name + ".pack" });
    return pack.status == 200 ? pack : files_({ name });
}

/// Answers a request to the web server: about accounts, orders or the version, or for a pack or a page.
http::Answer Local::AnswerWeb(const http::Query& query)
{
    if (IsForAccounts(query))
        return AnswerAccounts(query);
    if (query.path == "/orders") // each order gets a number of its own, even after a restart
        return { 200,
            json::serialize(
                json::object { { "id", std::chrono::system_clock::now().time_since_epoch() / std::chrono::microseconds(1) } }) };
    if (query.path == "/report") // the start-up report; this reply leaves the client's limits as they are
        return { 200, R"({"accountChg":"1","playMoney":"1"})" };
    if (query.path == "/version") {
        const Speaking language({ { "lang", query["lang"] } });
        const bool isOther = query["build"] != std::to_string(build);
        return { 200,
            json::serialize(json::object { { "code", 0 }, { "url", web.Address() + "/packs/" }, { "tipUp", isOther ? 1 : 0 },
                { "title", Say({ "A different version", "版本不同" }) },
                { "content",
                    Say({ "This world's host has a different version of the game. You can play, but not in battles with other players.",
                        "服主的游戏版本与你不同。你仍然可以玩，但只有版本相同才能和其他玩家一起战斗。" }) },
                { "urlUp", web.Address() + "/update" + PageEnding() } }) };
    }
    if (query.path.starts_with("/packs/"))
        return PackOf(query);
    return Page(query.path);
}

/// Answers a request to the account service, with the cookies that it sets.
http::Answer Local::AnswerAccounts(const http::Query& query)
{
    http::Answer answer { 200, json::serialize(accounts.Answer(query)) };
    answer.cookies = accounts.Cookies();
    return answer;
}

namespace {

/// Returns the values that rooms use for a player, whatever the client says. So nobody can take another player's name, or pass for a
/// resident, whose hero is controlled by the battle server.
room::Keys KnownOf(const Player& player)
{
    const json::object& known = player.Record("user");
    return { { ConstUtility::NETPLAYERUID, player.Uid() }, { ConstUtility::NETPLAYERNAME, values::TextIn(known, "name") },
        { ConstUtility::NETPLAYERGUILDID, values::IntIn(known, "gid") }, { ConstUtility::NETPLAYERISCOMPUTER, false } };
}

}

void Local::Admit(const room::message::Hello& hello, const room::Hall::Answer& answer)
{
    boost::asio::post(*context_, [this, hello, answer] {
        json::object login;
        for (const auto& [key, value] : hello.login)
            login[key] = value.As(std::string());
        try {
            const std::string account = zones.PlayerOf(login);
            const Player& player = players.Find(account);
            const std::string user = std::to_string(player.Uid());
            if (user != hello.user)
                throw std::runtime_error("this is another player's login");
            answer({ user, KnownOf(player), accounts.IsInvited(Zones::OwnerOf(account)) }, "");
        } catch (const std::exception& refusal) {
            answer({ "" }, refusal.what());
        }
    });
}

void Local::EndBattle(const RoomServer::Battle& battle)
{
    boost::asio::post(*context_, [this, battle] {
        const json::object told { { "skipV", "" }, { "unique_code", battle.name } }; // "skipV" marks requests of battle servers
        for (const std::string& user : battle.users) {
            const int64_t uid = values::ParseLong(user);
            if (uid <= 0)
                continue; // the battle server itself
            try {
                Deliver(players.AskFor(players.Other(uid), "PK.fightGone", told).messages);
            } catch (const std::exception&) { // the player doesn't exist any more, or can't be read
            }
        }
    });
}

/// Answers a request to the world server, where clients log in and choose a game server.
json::object Local::AnswerWorld(Link::Visitor& visitor, const WireRequest& request)
{
    Note(request.name);
    json::object reply = zones.Answer(request.name, request.parameters, game.Port());
    if (zones.Find(request.parameters))
        visitor.mustLogIn = false;
    if (const json::value* user = reply.if_contains("uid"))
        reply["roomPass"] = rooms.PassFor(values::Text(*user));
    return reply;
}

std::string Local::PayerOf(const WireRequest& request) const
try {
    const std::string nobody(Budget::strangers);
    if (request.parameters.contains("skipV")) // the pass of a battle server
        return IsFromBattleServer(request) ? std::string(Budget::host) : nobody;
    return zones.Find(request.parameters).value_or(nobody);
} catch (const std::exception&) {
    return std::string(Budget::strangers);
}

/// Answers a request to the game server. Those without a signature, such as steps in the town, get no reply.
json::object Local::AnswerGame(Link::Visitor& visitor, const WireRequest& request)
{
    Note(request.name);
    try {
        if (heard)
            heard(request);
        if (request.parameters.contains("skipV")) // from a battle server, which has no login
            return AnswerBattleServer(request);
        const Speaking language(request.parameters);
        if (request.parameters.contains("openid")) // frequent messages in the town carry no login
            Enter(visitor, request.parameters);
        if (visitor.account.empty() || visitor.mustLogIn)
            throw Refusal({ "Please log in first.", "请先登录" }, "syserr");
    } catch (const Refusal& refusal) {
        return { { refusal.key, refusal.what() } };
    }
    Player& player = players.Find(visitor.account);
    if (request.parameters.contains("sig")) {
        json::object reply = lastAnswers_.Once(visitor.account, request, [&] { return Act(player, request.name, request.parameters); });
        if (json::value* time = reply.if_contains("serverTime"))
            *time = player.Now(); // a repeated answer gets the present time
        players.NoteSent(player, reply);
        return reply;
    }
    Deliver(players.Tell(player, request.name, request.parameters));
    return {};
}

namespace {

/// Returns when a client has made a request, in milliseconds of its own clock, or 0 if the signature isn't a time.
int64_t TimeOf(const json::object& request)
{
    const std::string signature = values::TextIn(request, "sig");
    return signature.starts_with("t_") ? values::FindNumber<int64_t>(std::string_view(signature).substr(2)).value_or(0) : 0;
}

}

/// Logs a visitor in. A device on which this account was playing before is told why it is logged out. If it was asleep then and connects
/// again, it must not log out the newer device. A client that comes back after its connection was lost takes over without a word.
void Local::Enter(Link::Visitor& visitor, const json::object& login)
{
    const std::string account = zones.PlayerOf(login);
    constexpr Words why { "You have logged in on another device.", "你的账号已在其他设备登录" };
    const int64_t number = values::LongIn(login, "dsessionkey");
    if (visitor.account != account && number != 0 && game.IsPlayedElsewhere(visitor, account, number))
        throw Refusal(why, "syserr");
    visitor.login = number;
    visitor.asked = std::max(visitor.asked, TimeOf(login));
    visitor.mustLogIn = false;
    const bool isNew = game.Become(visitor, account);
    game.TakeOver(visitor);
    if (!isNew)
        return;
    players.SendAgain(players.Find(account)); // recent replies went to the earlier connection, and may have been lost with it
    ForgetNews(players.Find(account));
    game.Displace(visitor, "sig_boUser", { { "sigType", "unline" }, { "info", Say(why) } });
}

void Local::EndLogins(const std::string& player)
{
    world.RequireLogin(player);
    game.RequireLogin(player);
    for (const std::string& account : zones.AllOf(player))
        if (const int64_t uid = players.UidOf(account); uid != 0)
            rooms.Expel(std::to_string(uid));
}

namespace {

/// The requests that battle servers may send, each with the parameter that names the player whom it is about.
const std::map<std::string, const char*> askedByBattleServers { { "PK.getPlayersData", "fid" }, { "Relive.relive", "uid" },
    { "PK.fightOver", "uid" } };

/// Returns the uid of the player whom a battle server's request is about, or 0.
int64_t PlayerIn(const WireRequest& request)
{
    const auto found = askedByBattleServers.find(request.name);
    return found == askedByBattleServers.end() ? 0 : values::LongIn(request.parameters, found->second);
}

}

/// Returns whether a request comes from a battle server in whose room the player is or was.
bool Local::IsFromBattleServer(const WireRequest& request) const
{
    return rooms.Serves(values::Text(request.parameters.at("skipV")), std::to_string(PlayerIn(request)));
}

/// Answers a battle server. It may ask only about players of its room, and each request is answered as if that player had sent it.
json::object Local::AnswerBattleServer(const WireRequest& request)
{
    if (!IsFromBattleServer(request))
        throw Refusal({ "Only battle servers may ask that.", "只有战斗服务器可以发送该请求" });
    const int64_t uid = PlayerIn(request);
    const std::string pass = values::Text(request.parameters.at("skipV"));
    const auto ask = [&] {
        Player& player = players.Other(uid);
        json::object parameters = request.parameters;
        if (parameters.contains("unique_code")) // the battle that this server really runs
            parameters["unique_code"] = rooms.BattleOf(pass);
        Game::Result result = players.AskFor(player, request.name, parameters);
        Deliver(result.messages);
        return std::move(result.reply);
    };
    return request.parameters.contains("sig") ? lastAnswers_.Once(fmt::format("{} {}", pass, uid), request, ask) : ask();
}

json::object Local::Act(Player& player, std::string_view request, const json::object& params)
{
    Game::Result result = players.Ask(player, request, params);
    Deliver(result.messages);
    return std::move(result.reply);
}

/// Sends messages to the clients of their players. Those with the name `RoomGuests::Call` are for the room server, which sends residents
/// into rooms.
void Local::Deliver(const Game::Messages& messages)
{
    for (const auto& [account, name, content] : messages)
        name == RoomGuests::Call ? rooms.Send(content) : game.Push(account, name, content);
}

/// Adds a request to the names in `asked`.
void Local::Note(const std::string& request)
{
    constexpr size_t most = 10'000;
    asked.push_back(request);
    if (asked.size() > most)
        asked.erase(asked.begin(), asked.begin() + most / 2);
}

}
