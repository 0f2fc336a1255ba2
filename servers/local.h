#pragma once

#include "servers/accounts.h"
#include "servers/gameserver.h"
#include "servers/link.h"
#include "servers/roomserver.h"
#include "servers/world.h"

#include <deque>

namespace server {

/// The last answers that each player got. If a request comes again with the same signature, it gets the same answer without being executed
/// again. After a crash these answers are lost, and `Game::AnswerBefore` recognises the requests whose changes were saved.
class LastAnswers {
public:
    json::object Once(const std::string& who, const WireRequest& request, const std::function<json::object()>& answer);

private:
    struct OfPlayer {
        int64_t asked = 0; // the number of the player's latest request
        size_t bytes = 0; // the size of all answers
        std::deque<std::pair<std::string, std::string>> answers; // by name and signature, the latest last
    };

    std::map<std::string, OfPlayer> players_;
    int64_t asked_ = 0;
};

/// All servers that a client needs, on this machine's own address: start-up report, accounts, versions and
/// content over HTTP, the world server, the game server and the master server. Tests and tours run them in the client's process.
class Local {
public:
    /// Callback for tests and tours: gets each request to the game server before it is answered. It may throw a Refusal.
    std::function<void(const WireRequest& request)> heard;

    struct Settings {
        /// The folder in which players and accounts are stored. If it is empty, they are only in memory.
        std::filesystem::path players {};
        /// What the ids of new players depend on, and how everybody's random numbers are seeded; see `Game`.
        uint32_t salt = 0;
        Game::Luck luck = Game::Luck::Repeated;
        /// The folder of the packs that clients can download.
        std::filesystem::path content {};
        uint16_t web = 0, world = 0, game = 0; // ports; 0 takes a free one
        http::Key key {}; // what clients must know to use the web pages
        RoomServer::Settings rooms {};
    };

    Local(std::function<int64_t()> now, Settings settings);

    /// Answers all requests that are waiting, and returns. For a process that has other things to do.
    void Poll();
    /// Answers requests until `isNeeded` returns false, which is called many times a second. Clients can't cause more than their budgets
    /// allow.
    void Run(const std::function<bool()>& isNeeded);
    /// Returns whether it is a simulated fault that this number of requests get no answer.
    bool KeepsSilent(long waiting) const
    {
        return waiting <= web.silenced || world.isSilent || game.isSilent || world.holdsBack || game.holdsBack;
    }
    /// Returns the addresses of these servers, as settings of the client's GlobalData.
    json::object ClientSettings() const;
    /// Handles a request as if this player's client had sent it. Sends the resulting messages to other players, and returns the reply.
    json::object Act(Player& player, std::string_view request, const json::object& params);
    /// Identifies the client's build that these servers belong to. Players with another build are told so; see RemoteCall::Checksum.
    uint32_t build = room::RemoteCall::Checksum();
    /// The names of the requests that have come since the list was last cleared, for tests.
    std::vector<std::string> asked;

private:
    bool IsForAccounts(const http::Query& query) const;
    http::Answer PackOf(const http::Query& query) const;
    http::Answer AnswerWeb(const http::Query& query);
    http::Answer AnswerAccounts(const http::Query& query);
    /// Tells the room server which player a client belongs to, or why it is refused. Called on another thread.
    void Admit(const room::message::Hello& hello, const room::Hall::Answer& answer);
    json::object AnswerGame(Link::Visitor& visitor, const WireRequest& request);
    /// Tells players whose battle server has ended that their battle is over. Called on another thread.
    void EndBattle(const RoomServer::Battle& battle);
    json::object AnswerWorld(Link::Visitor& visitor, const WireRequest& request);
    /// Returns whose budget a request to the game server uses.
    std::string PayerOf(const WireRequest& request) const;
    void Enter(Link::Visitor& visitor, const json::object& login);
    /// Requires a new login from all who are connected as this player.
    void EndLogins(const std::string& player);
    bool IsFromBattleServer(const WireRequest& request) const;
    json::object AnswerBattleServer(const WireRequest& request);
    void Deliver(const Game::Messages& messages);
    void Note(const std::string& request);

    LastAnswers lastAnswers_;
    std::shared_ptr<boost::asio::io_context> context_;
    Turns turns_ { *context_ };
    Turns downloads_ { *context_, 512 << 10, 0.1 }; // limited, as downloads of updates would otherwise slow down other players' fights
    http::Server::Handler files_;

public:
    // `players` is the game itself. `world` and `game` are only the connections to the world server and the game server.
    Game players; // constructed first, as it notices when a later version has written the files
    Accounts accounts;
    Zones zones { accounts, players };
    http::Server web;
    Link world, game;

    RoomServer rooms;
};

}
