#pragma once

#include "servers/accounts.h"
#include "servers/gameserver.h"
#include "servers/link.h"
#include "servers/roomserver.h"
#include "servers/world.h"

#include <deque>

namespace server {

/// The last answers that each player got. A request that comes again, with its first signature, gets its first answer and does nothing
/// more.
class LastAnswers {
public:
    json::object Once(const std::string& who, const WireRequest& request, const std::function<json::object()>& answer);

private:
    struct OfPlayer {
        int64_t asked = 0; // the number of the latest request
        size_t bytes = 0; // of the answers
        std::deque<std::pair<std::string, std::string>> answers; // by name and signature, the latest last
    };

    std::map<std::string, OfPlayer> players_;
    int64_t asked_ = 0;
};

/// All servers that a client needs, on this machine's own address: start-up report, accounts, versions and
/// content over HTTP, the world server, the game server and the master server. Tests and tours run them in the client's process.
class Local {
public:
    /// Hears each request to the game server before it is answered. It may throw a Refusal. For tests and tours.
    std::function<void(const WireRequest& request)> heard;

    struct Settings {
        /// Where players and accounts are kept; empty keeps nothing.
        std::filesystem::path players {};
        /// Where chance begins. The same number brings everybody the same luck after each start, as tests and tours need it.
        uint32_t luck = 0;
        /// The packs that are offered for download.
        std::filesystem::path content {};
        uint16_t web = 0, world = 0, game = 0; // ports; 0 takes a free one
        http::Key key {}; // of the web pages
        RoomServer::Settings rooms {};
    };

    Local(std::function<int64_t()> now, Settings settings);

    /// Answers what has come; for a process that has other things to do.
    void Poll();
    /// Answers as long as somebody needs it, and lets everybody cause as much as their budgets allow. Asks many times a second.
    void Run(const std::function<bool()>& isNeeded);
    /// Of so many who wait for something, none may get an answer, because a fault was asked for.
    bool KeepsSilent(long waiting) const
    {
        return waiting <= web.silenced || world.isSilent || game.isSilent || world.holdsBack || game.holdsBack;
    }
    /// Where a client finds these servers, as settings of GlobalData.
    json::object ClientSettings() const;
    /// Sends a request as if from this player's client, and others what they hear of it.
    json::object Act(Player& player, std::string_view request, const json::object& params);
    /// Which build of the client these servers belong to. Players who have another one are told; see RemoteCall::Checksum.
    uint32_t build = room::RemoteCall::Checksum();
    /// The names of the last requests since somebody emptied it, for tests.
    std::vector<std::string> asked;

private:
    bool IsForAccounts(const http::Query& query) const;
    http::Answer PackOf(const http::Query& query) const;
    http::Answer AnswerWeb(const http::Query& query);
    http::Answer AnswerAccounts(const http::Query& query);
    /// Who a client of the room server is. Asked from another thread.
    void Admit(const room::message::Hello& hello, const room::Hall::Answer& answer);
    json::object AnswerGame(Link::Visitor& visitor, const WireRequest& request);
    /// A battle server has ended. Asked from another thread.
    void EndBattle(const RoomServer::Battle& battle);
    json::object AnswerWorld(Link::Visitor& visitor, const WireRequest& request);
    /// Whose budget a request to the game server uses up.
    std::string PayerOf(const WireRequest& request) const;
    void Enter(Link::Visitor& visitor, const json::object& login);
    /// Whoever is connected as this player must log in again.
    void EndLogins(const std::string& player);
    bool IsFromHost(const WireRequest& request) const;
    json::object AnswerHost(const WireRequest& request);
    void Deliver(const Game::Messages& messages);
    void Note(const std::string& request);

    LastAnswers lastAnswers_;
    std::shared_ptr<boost::asio::io_context> context_;
    Turns turns_ { *context_ };
    Turns downloads_ { *context_, 512 << 10, 0.1 }; // or else fights would lag while friends load an update
    http::Server::Handler files_;

public:
    Game players; // first, since it knows whether a later version has written the files
    Accounts accounts;
    Zones zones { accounts, players };
    http::Server web;
    Link world, game;

    RoomServer rooms;
};

}
