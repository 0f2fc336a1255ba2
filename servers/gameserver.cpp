#include "servers/gameserver.h"

#include "core/log.h"
#include "platform/values/members.h"
#include "servers/greeting.h"
#include "servers/kept.h"
#include "servers/reds.h"
#include "servers/registry.h"
#include "servers/speaking.h"

#include <chrono>

namespace server {

namespace {

/// Returns the key under which an answered request is remembered, or an empty text if it has no signature. The signature alone isn't
/// enough: two devices of a player may sign requests in the same millisecond.
std::string SignatureOf(std::string_view request, const json::object& params)
{
    const json::value* signature = params.if_contains("sig");
    return signature ? fmt::format("{} {}", request, json::serialize(*signature)) : "";
}

/// Returns whether players may send this request before they have chosen a role: the login, and signs of life. Others would leave something
/// behind. An account without a role may be removed, and the next player of its name would begin without the first gifts, or would have
/// blocked friends.
bool IsAskedBeforeRole(std::string_view request) { return request == "Main.test" || request == "Main.socket_hold_link"; }

/// Returns the function that answers a request.
const Registry::Described& AnswerTo(std::string_view request)
{
    const auto answer = Known().answers.find(request);
    if (answer == Known().answers.end())
        throw Refusal({ "The local game server has no answer to {}.", "本地游戏服务器无法处理请求{}" }, "err1", request);
    return answer->second;
}

}

Game::Game(std::function<int64_t()> now, std::filesystem::path folder, uint32_t salt, Luck luck)
    : now_(std::move(now))
    , folder_(std::move(folder))
    , salt_(salt)
    , luck_(luck)
{
    Load();
}

Game::~Game()
{
    try {
        Accept();
    } catch (const std::exception& error) {
        spdlog::error("the game server could not save its last changes: {}", error.what());
    }
}

Game::Result Game::Ask(const std::string& account, std::string_view request, const json::object& params)
{
    return Ask(Find(account), request, params);
}

Game::Result Game::Ask(Player& player, std::string_view request, const json::object& params)
{
    player.isHere_ = true;
    Outcome outcome = Perform(player, request, params, Sender::Client);
    json::object reply = std::move(outcome.reply);
    if (outcome.end == Outcome::Done)
        reply = player.client_.Reply(std::move(reply), player.HasRole() ? std::optional(player.DayZero()) : std::nullopt);
    reply["serverTime"] = Now();
    return { std::move(reply), std::exchange(messages_, {}) };
}

// Drops what belongs to the battle server: its language, and the signature. Two battle servers may sign their requests for a player alike,
// and the second one would get no answer.
Game::Result Game::AskFor(Player& player, std::string_view request, const json::object& params)
{
    json::object asked = params;
    for (const char* own : { "lang", "sig" })
        asked.erase(own);
    json::object reply = Perform(player, request, asked, Sender::BattleServer).reply;
    return { std::move(reply), std::exchange(messages_, {}) };
}

Game::Messages Game::Tell(Player& player, std::string_view request, const json::object& params)
{
    Perform(player, request, params, Sender::Client);
    return std::exchange(messages_, {});
}

Game::Outcome Game::Perform(Player& player, std::string_view request, const json::object& params, Sender sender, const json::value* errand)
{
    asking_ = errand ? values::LongIn(errand->as_object(), "for") : player.Uid();
    Outcome outcome;
    try {
        if (luck_ == Luck::Unknown)
            player.chance_.SeedFromSystem(); // a client that has seen some hundred numbers could work out the next ones
        Accept(); // changes made outside of answers, such as the choice of a game server (Zones::Enter), stay if this answer fails
        Rest(); // frees memory
        const Speaking usual(player), named(params); // also for the names in a new world
        if (begun_ != Today())
            BeginDays();
        if (errand)
            Strike(*errand);
        if (player.HasRole())
            Prepare(player, params, sender);
        outcome = { Outcome::Done, Execute(player, request, params) };
        Accept();
        player.isFaulty_ = false;
        return outcome;
    } catch (const NotSaved& failure) {
        outcome = { Outcome::NotSaved, { { failure.key, failure.what() } } };
    } catch (const Refusal& refused) {
        outcome = { Outcome::Refused, { { refused.key, refused.what() } } };
    } catch (const std::exception& error) {
        spdlog::error("the game server failed to answer {}: {}", request, error.what());
        const Speaking named(params);
        const std::string text
            = fmt::format(fmt::runtime(Say({ "{} can't be answered: {}", "无法处理请求{}：{}" })), request, error.what());
        outcome = { Outcome::Refused, { { "err", text } } };
    }
    Undo();
    return outcome;
}

/// Brings a player's data up to date before a request is answered. Only requests of the player's own client count as a visit: a battle may
/// end after midnight, when the player has long gone.
void Game::Prepare(Player& player, const json::object& params, Sender sender)
{
    switch (sender) {
    case Sender::Client: return player.Come(params);
    case Sender::BattleServer: return player.CatchUp();
    case Sender::Errand: return player.BeginDay();
    }
}

/// Returns the answer to a request. If that was done before a crash of the servers, it isn't done again.
json::object Game::Execute(Player& player, std::string_view request, const json::object& params)
{
    const std::string signature = SignatureOf(request, params);
    if (auto before = AnswerBefore(player, signature)) {
        // The changes that the lost reply contained are no longer known, so the client gets all data, as at a login.
        for (auto& [name, value] : AnswerTo("Main.test").answer(player, {}))
            before->emplace(name, std::move(value));
        return std::move(*before);
    }
    const Registry::Described& asked = AnswerTo(request);
    if (!player.HasRole() && !IsAskedBeforeRole(request))
        throw Refusal({ "Choose a character first.", "请先选择主角" });
    const json::object read = asked.takes.Read(player, params);
    BeginDaysOf(asked.takes, read);
    json::object own = asked.answer(player, read);
    player.client_.NoteAnswer(own);
    if (player.HasRole())
        player.Tell({ request, 1, 0, &read });
    TellWhatWaits(player);
    if (!signature.empty() && HasChanged())
        Remember(player, signature, own);
    return own;
}

void Game::TellWhatWaits(Player& asking)
{
    for (const auto& [uid, player] : players_) { // there may be hundreds, and this runs for each request, so the cheapest checks come first
        if (!player->isHere_ || player->IsResident())
            continue;
        if (player.get() == &asking && asking.HasRole() && asking.Own("day") == asking.DayZero())
            asking.Renew();
        if ((player->state_.HasChanges() || player->notes_.HasChanges() || HasForgottenNews(*player)) && player->HasRole())
            TellNews(*player);
    }
}

bool Game::HasChanged()
{
    return shared_.HasChanges()
        || std::ranges::any_of(Touched(), [](Player* player) { return player->state_.HasChanges() || player->notes_.HasChanges(); });
}

/// Notes that a request was answered. Several requests of a client may be waiting for their replies when the servers crash. Only the last
/// answer is stored with them, and only if it is short.
void Game::Remember(Player& player, const std::string& signature, const json::object& answer)
{
    constexpr size_t most = 20, longest = 8'000;
    json::object& notes = player.Notes("request");
    json::array& done = values::AsList(notes["done"]);
    if (done.size() >= most)
        done.erase(done.begin());
    done.emplace_back(signature);
    notes["answer"] = json::serialize(answer).size() <= longest ? answer : json::object();
}

/// Returns the answer to a request that was already done when the servers crashed, or nullopt. The client didn't get the reply, and sends
/// the request again.
std::optional<json::object> Game::AnswerBefore(const Player& player, const std::string& signature)
{
    if (signature.empty())
        return std::nullopt;
    const json::object& notes = player.Notes("request");
    const json::array& done = values::RowsIn(notes, "done"); // missing before the player's first request
    if (std::ranges::find(done, json::value(signature)) == done.end())
        return std::nullopt;
    return done.back() == json::value(signature) ? notes.at("answer").as_object() : json::object();
}

/// Begins the new day of players one by one. A failure affects only that player. Requests at midnight don't wait for all players: the
/// others follow in later passes, a few at a time. At the start of the servers, and in tests, the first hundred are ready before anybody
/// sees them.
void Game::BeginDays()
{
    constexpr int atOnce = 100, inAPass = 5;
    const bool isNew = begun_ != Today(), mayTakeLong = isNew && (begun_ == 0 || !isServing);
    if (isNew) {
        begun_ = Today();
        next_ = 0;
    }
    int left = isNew ? atOnce : inAPass;
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(20);
    const auto isLate = [&] { return !mayTakeLong && std::chrono::steady_clock::now() > end; };
    for (auto each = players_.lower_bound(next_); each != players_.end() && left > 0 && !isLate(); each = players_.lower_bound(next_)) {
        const auto& [uid, player] = *each;
        next_ = uid + 1;
        if (player->hasAllShares_ && player->Own("day") >= player->DayZero())
            continue;
        try {
            if (HasOrGetsRole(*player)) {
                player->BeginDay();
                --left;
            }
            Accept();
            Rest();
        } catch (const NotSaved&) { // the next request tries again
            Undo();
            begun_ = 0;
            throw;
        } catch (const std::exception& error) {
            spdlog::error("the day of player {} can't begin: {}", uid, error.what());
            Undo();
            player->isFaulty_ = true;
        }
    }
}

/// Begins the day of the players whom a request names, before it changes anything for them. Otherwise the first requests after midnight
/// could take away what these players get for the day before, such as by removing them from a guild.
void Game::BeginDaysOf(const Arguments& arguments, const json::object& request)
{
    for (const Arguments::Argument& argument : arguments.All())
        if (argument.type == Arguments::Argument::Somebody && request.contains(argument.name))
            if (Player& named = Other(request.at(argument.name).as_int64()); !named.isFaulty_)
                named.BeginDay();
}

/// Returns the players whose data may have changed since the last answer was accepted.
std::vector<Player*> Game::Touched() const
{
    std::vector<Player*> touched;
    for (const int64_t uid : common_.touched)
        if (const auto player = players_.find(uid); player != players_.end()) // the shared objects have the owner 0, which is no player
            touched.push_back(player->second.get());
    return touched;
}

/// Writes the changes of all players and shared objects in one transaction, so that they always agree.
void Game::Save()
{
    std::vector<Archive::Entry> changes;
    const auto add = [&](int64_t owner, Archive::Part part, Ledger& ledger) {
        for (Ledger::Change& change : ledger.Changes())
            if (archive_) {
                changes.push_back({ owner, part, change.key, Written(ledger.at(change.key)) });
                saved_.letters += changes.back().value.size();
                change.length = MayLeaveMemory(changes.back()) ? changes.back().Length() : 0;
            }
    };
    saved_.owners += common_.touched.size();
    add(0, Archive::Shared, shared_);
    for (Player* player : Touched()) {
        add(player->Uid(), Archive::State, player->state_);
        add(player->Uid(), Archive::Notes, player->notes_);
    }
    try {
        if (!changes.empty())
            archive_->Write(changes);
    } catch (const store::Fault& fault) {
        if (unsaved_++ % 100 == 0) // `Pass` tries it ten times a second
            spdlog::error("the players can't be saved: {}", fault.what());
        throw NotSaved(WhyNotKept(fault), "err");
    }
}

/// Saves all changes since the last call, and notes which of them the players' clients must be told.
void Game::Accept()
{
    if (common_.touched.empty())
        return;
    Save();
    bool hasChanged = !shared_.Accept().empty();
    for (Player* player : Touched()) {
        hasChanged |= !player->notes_.Accept().empty();
        for (Ledger::Change& change : player->state_.Accept()) {
            hasChanged = true;
            if (!player->IsResident())
                player->client_.Add(std::move(change));
        }
    }
    state_ += hasChanged;
    common_.touched.clear();
}

/// Discards all changes since the last `Accept`, and the messages that were to be sent.
void Game::Undo()
{
    messages_.clear();
    shared_.Undo();
    for (Player* player : Touched()) {
        player->state_.Undo();
        player->notes_.Undo();
        player->hasAllShares_ = false;
        player->renewed_ = {};
    }
    common_.touched.clear();
}

/// Returns whether a value may leave memory until it is needed again. Short values stay, and so do those that are read of all players again
/// and again.
bool Game::MayLeaveMemory(const Archive::Entry& entry)
{
    constexpr size_t shortest = 2'000;
    constexpr std::array<std::string_view, 3> asked { "user", "server", errandsKey };
    return entry.part != Archive::Shared && entry.Length() > shortest && std::ranges::find(asked, entry.key) == asked.end();
}

/// Returns a function that reads those values of a player that have left memory, or null when nothing is stored in a file.
std::function<json::value(const std::string&)> Game::ReaderOf(int64_t uid, Archive::Part part)
{
    if (folder_.empty())
        return {};
    return [this, uid, part](const std::string& key) {
        return OrUnreadable(fmt::format("{} of player {}", key, uid), [&] { return ReadAgain(archive_->Read(uid, part, key).Text()); });
    };
}

/// When players' long values take too much memory, removes those of the players whose data were unused for the longest time.
void Game::Rest()
{
    if (common_.awake <= mostAwake)
        return;
    std::vector<Player*> awake;
    for (const auto& [uid, player] : players_)
        if (player->Awake() > 0)
            awake.push_back(player.get());
    std::ranges::sort(awake, {}, &Player::Awake);
    for (Player* player : awake)
        if (common_.awake > mostAwake / 2)
            player->Rest();
}

Game::Messages Game::Pass()
{
    try {
        if (begun_ != 0) // otherwise nobody has sent a request since the start
            BeginDays();
    } catch (const NotSaved&) { // the next request tries again
    }
    Messages messages = std::exchange(messages_, {});
    DoErrands(messages);
    return messages;
}

/// Calls what a feature has registered for players who leave the game.
void Game::SeeOff(Player& player, const std::function<void(Player&)>& farewell)
{
    try {
        Accept();
        farewell(player);
        Accept();
    } catch (const std::exception& error) {
        spdlog::error("the game server failed to see a player off: {}", error.what());
        Undo();
    }
}

Game::Messages Game::Leave(Player& player)
{
    for (const auto& farewell : Known().farewells)
        SeeOff(player, farewell);
    player.isHere_ = false;
    player.session_.clear();
    return std::exchange(messages_, {});
}

}
