#pragma once

#include "servers/archive.h"
#include "servers/game.h"

#include <map>

namespace server {

class Arguments;

/// The game server without its network: a world that all players share. Players are identified by their account names. Those of
/// `Accounts::playedForWeeks` have played for weeks, all others begin at the first level. The data is stored in a folder, or only in
/// memory.
class Game {
public:
    /// How each player's random numbers are seeded.
    enum class Luck : uint8_t {
        Repeated, // by the account's name, so they are the same after each start; for tests and tours
        Unknown, // by the system, so that no client can work them out
    };
    /// The ids of new players depend on `salt`. It differs between worlds, as devices store settings by id and may visit several, and may
    /// differ at each start.
    explicit Game(std::function<int64_t()> now, std::filesystem::path folder = {}, uint32_t salt = 0, Luck luck = Luck::Repeated);
    ~Game();
    Game(const Game&) = delete;
    Game& operator=(const Game&) = delete;

    struct Message {
        std::string account, name;
        json::object content;
    };
    using Messages = std::vector<Message>;
    /// The reply, and the messages for any players that must be sent before it.
    struct Result {
        json::object reply;
        Messages messages;
    };
    /// Answers a request from a player's own client. The player of an account is created at its first request.
    Result Ask(const std::string& account, std::string_view request, const json::object& params);
    /// Answers a request from the player's own client.
    Result Ask(Player& player, std::string_view request, const json::object& params);
    /// The same for a request that a battle server sends for the player. What it changes for the player is sent with the next reply to
    /// their own client.
    Result AskFor(Player& player, std::string_view request, const json::object& params);
    /// Handles a light request, which gets no reply.
    Messages Tell(Player& player, std::string_view request, const json::object& params);
    /// Does what is due between requests: begins the players' new day, and handles the delayed requests of `Player::Later`.
    Messages Pass();
    /// Called when the last connection of this player has ended.
    Messages Leave(Player& player);
    /// Makes the next reply repeat what the recent ones contained, as they may have been lost with the connection.
    void SendAgain(Player& player) const { player.client_.SendAgain(Now()); }
    /// Notes which records a reply contains, for `SendAgain`.
    void NoteSent(Player& player, const json::object& reply) const { player.client_.NoteSent(reply, Now()); }

    /// Returns the player of an account, who is created at the first call.
    Player& Find(const std::string& account);
    bool Knows(const std::string& account) const { return UidOf(account) != 0; }
    /// Returns the id of the account's player, or 0 if there is none.
    int64_t UidOf(const std::string& account) const;
    /// Returns whether the account has a player who has chosen a role.
    bool HasRole(const std::string& account) const;
    /// Returns the player whom others see under this name, or the resident who has it in English, such as "Wren". Throws when there is
    /// none.
    Player& Named(std::string_view name);
    /// Returns the player with this id. Throws when there is none, or one who has chosen no role yet.
    Player& Other(int64_t uid);
    /// Deletes the stored data of all players, and begins a new world.
    void StartAfresh();
    /// The archive in which everything is stored, or null if it is only in memory.
    Archive* Keeper() { return archive_ ? &*archive_ : nullptr; }
    /// Copies the players' file if today's copy is due: after each start, and whenever a day begins, so that damage to it costs at most
    /// one day. Errors are only logged.
    void KeepCopy();
    /// Returns the latest day that has begun for any player, as the time of its midnight in seconds.
    int64_t LastDay() const;
    /// The time zone in which days begin at midnight, in seconds east of Greenwich.
    int64_t TimeZone() const { return timeZone_; }
    /// Sets this time zone, unless days have already begun in another one.
    void Settle(int64_t timeZone);

    /// Callbacks to the room server: which battle runs in a room, whether a battle is still running, and whether two users take part in the
    /// same one. Without them, as in most tests, each room counts as a battle that goes on, and nobody takes part in it.
    std::function<std::string(std::string_view room, const std::string& user)> battleIn;
    std::function<bool(std::string_view battle)> goesOn;
    std::function<bool(const std::string& user, const std::string& other)> areInBattle;

    std::string website; // the URL of the pages for players
    bool isServing = false; // clients are waiting, so the changes at midnight are made in small steps
    /// How many characters of players' long values may stay in memory, where they take ten times as many bytes. Those that were used last
    /// stay.
    size_t mostAwake = 20'000'000;
    size_t Awake() const { return common_.awake; }
    /// How much has been written since the start (in characters), and how many players' data were copied for it.
    struct Effort {
        size_t owners = 0, letters = 0;
    };
    Effort Saved() const { return saved_; }

private:
    friend class Player;

    /// Who sends a request for a player: their own client, a battle server, or the player's list of errands (see `Player::Later`).
    enum class Sender : uint8_t { Client, BattleServer, Errand };
    /// How a request has ended, and what the answer returns, or the reason why there is none.
    struct Outcome {
        enum End : uint8_t { Done, Refused, NotSaved } end = Done;
        json::object reply {};
    };
    /// Runs the answer to a request as one transaction. An errand is removed in the same one, so a killed process neither loses nor repeats
    /// it.
    Outcome Perform(
        Player& player, std::string_view request, const json::object& params, Sender sender, const json::value* errand = nullptr);
    static void Prepare(Player& player, const json::object& params, Sender sender);
    json::object Execute(Player& player, std::string_view request, const json::object& params);
    /// Thrown when the changes can't be saved, whichever player they belong to.
    struct NotSaved : Refusal {
        using Refusal::Refusal;
    };
    /// Whether the current answer has changed anything so far.
    bool HasChanged();
    static void Remember(Player& player, const std::string& signature, const json::object& answer);
    static std::optional<json::object> AnswerBefore(const Player& player, const std::string& signature);
    void BeginDays();
    void BeginDaysOf(const Arguments& arguments, const json::object& request);
    /// Notifies all online players whose data the request has changed of what waits for them now, which lights red dots in their clients.
    void TellWhatWaits(Player& asking);
    void SeeOff(Player& player, const std::function<void(Player&)>& farewell);
    std::vector<Player*> Touched() const;
    void Save();
    void Accept();
    void Undo();
    /// Returns a function that reads those values of a player that have left memory, or null when nothing is stored in a file.
    std::function<json::value(const std::string& key)> ReaderOf(int64_t uid, Archive::Part part);
    static bool MayLeaveMemory(const Archive::Entry& entry);
    void Rest();
    json::array DueErrands() const;
    /// Handles the delayed requests that are due, and adds the messages that they cause.
    void DoErrands(Messages& messages);
    /// Removes a delayed request from its player's list.
    void Strike(const json::value& errand);

    void Load();
    static bool HasPlayed(const Player& player);
    std::map<std::string, const Player*> PlayersOfAccounts() const;
    void RemoveUnusedPlayers();
    void MendAll();
    /// Loads an entry of the file, which belongs to one player or to all of them.
    void Take(const Archive::Entry& entry);
    void TakeOldErrands();
    void TakeOldGuilds();
    Player& Add(int64_t uid);
    Player& Make(const std::string& account);
    Player& AssignAccount(Player& player, const std::string& account);

    // Functions that Player calls.
    int64_t Now() const { return now_(); }
    int64_t Today() const { return (Now() + timeZone_) / 86'400; }
    /// The requests that a player will send later; see Player::Later. Each player has a separate list, as only what changes is copied and
    /// saved.
    static json::array& Errands(Player& player) { return player.notes_.Array(errandsKey); }
    /// Whether this player has a role. Residents get theirs at the first call.
    bool HasOrGetsRole(Player& player) const;
    Players Everybody() const;
    std::vector<std::pair<int64_t, std::string_view>> Names() const;

    static constexpr std::string_view errandsKey = "errands";

    std::function<int64_t()> now_;
    std::filesystem::path folder_;
    uint32_t salt_;
    Luck luck_;
    std::optional<Archive> archive_;
    int64_t timeZone_ = 8 * 3600; // the client's default until `Settle` is called
    int64_t begun_ = 0; // the latest day for which `BeginDays` was called
    int64_t next_ = 0; // the uid of the first player whose day may not have begun yet
    int64_t asking_ = 0; // the uid of the player whose request is being answered
    std::map<int64_t, int64_t> served_; // the number of the last delayed request that was done because of each player
    int64_t errands_ = 0; // how many delayed requests have been done
    int64_t unsaved_ = 0; // how many times changes couldn't be saved
    Effort saved_;
    int64_t state_ = 0; // increases with each accepted change
    Ledger::Common common_;
    Ledger shared_ { common_ };
    std::map<int64_t, std::unique_ptr<Player>> players_;
    std::map<std::string, int64_t> accounts_;
    Messages messages_;
    /// The keys are uids, two uids for what one player sends to another, and names of audiences. Times are those of the world's clock.
    Budget budget_;
};

}
