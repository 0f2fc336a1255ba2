#pragma once

#include "servers/archive.h"
#include "servers/game.h"

#include <map>

namespace server {

/// The game server without its network: a world that all players share. They are told apart by account name; "known" has
/// played for weeks, all others begin. Everything is kept in a folder, or only in memory.
class Game {
public:
    /// Games with the same `luck` draw the same for the same players.
    explicit Game(std::function<int64_t()> now, std::filesystem::path folder = {}, uint32_t luck = 0);
    ~Game();
    Game(const Game&) = delete;
    Game& operator=(const Game&) = delete;

    struct Message {
        std::string account, name;
        json::object content;
    };
    using Messages = std::vector<Message>;
    /// The reply, and what is sent to anybody after it.
    struct Result {
        json::object reply;
        Messages messages;
    };
    Result Ask(const std::string& account, std::string_view request, const json::object& params);
    Result Ask(Player& player, std::string_view request, const json::object& params);
    /// The same for a battle server in the player's name. What has changed for the player comes with their own next reply.
    Result AskFor(Player& player, std::string_view request, const json::object& params);
    /// A light request: nobody waits for a reply.
    Messages Tell(Player& player, std::string_view request, const json::object& params);
    /// Sends the requests that players have put off until now.
    Messages Pass();
    /// The last connection of this player has ended.
    Messages Leave(Player& player);
    /// The next reply tells once more what the last ones did, which may have been lost with their connection.
    void TellAgain(Player& player) const;
    /// Notes which records the client was told, for TellAgain.
    void NoteTold(Player& player, const json::object& reply) const;

    /// Returns the player of an account, who is created at the first call.
    Player& Find(const std::string& account);
    bool Knows(const std::string& account) const { return UidOf(account) != 0; }
    /// Returns 0 when there is no such player.
    int64_t UidOf(const std::string& account) const;
    bool HasRole(const std::string& account) const;
    /// A player by the name that others see, such as the resident "Wren". Throws when there is none.
    Player& Named(std::string_view name);
    /// Throws when there is none, or one who has chosen no role yet.
    Player& Other(int64_t uid);
    void StartAfresh();
    /// Where everything is kept; null if it is only in memory.
    Archive* Keeper() { return archive_ ? &*archive_ : nullptr; }
    /// Copies the file of the players after each start, and whenever a day begins: damage to it costs no more than that.
    void KeepCopy();
    /// The latest day that has begun for anybody.
    int64_t LastDay() const;
    /// Days begin at midnight there, in seconds east of Greenwich.
    int64_t TimeZone() const { return timeZone_; }
    /// Makes days begin there, unless some have begun elsewhere already.
    void Settle(int64_t timeZone);

    /// What the room server knows of battles. Without it, as in most tests, each room is a battle that goes on.
    std::function<std::string(std::string_view room, const std::string& user)> battleIn;
    std::function<bool(std::string_view battle)> goesOn;

    std::string website; // where the pages for players are
    bool isServing = false; // others wait meanwhile, so midnight takes place in small steps
    /// So many letters of players' long data stay in memory, where they take ten times as much. Whoever was asked about lately has them
    /// there.
    size_t mostAwake = 20'000'000;
    size_t Awake() const { return common_.awake; }
    /// What has been saved since the start, and how many players' data were copied for that.
    struct Effort {
        size_t owners = 0, letters = 0;
    };
    Effort Saved() const { return saved_; }

private:
    friend class Player;

    /// The answer's own members, or null when it was refused; then `refusal` is what the client hears. An errand is done with
    /// its answer: a kill loses neither and repeats none.
    std::optional<json::object> Perform(
        Player& player, std::string_view request, const json::object& params, json::object& refusal, const json::value* errand = nullptr);
    /// The changes can't be saved, whoever they are for.
    struct NotSaved : Refusal {
        using Refusal::Refusal;
    };
    /// Whether the answer that is being made has changed anything so far.
    bool HasChanged();
    static void Remember(Player& player, const std::string& signature, const json::object& answer);
    static std::optional<json::object> AnswerBefore(const Player& player, const std::string& signature);
    void BeginDays();
    /// Tells everybody who is here, and whose data the request has changed, what waits for them now.
    void TellWhatWaits(Player& asking);
    void SeeOff(Player& player, const std::function<void(Player&)>& farewell);
    json::object ReplyOf(Player& player, json::object own) const;
    std::vector<Player*> Touched() const;
    void Save();
    void Accept();
    void Undo();
    /// Reads a player's values that have left memory; null when nothing is kept in a file.
    std::function<json::value(const std::string& key)> ReaderOf(int64_t uid, Archive::Part part);
    static bool MayRest(const Archive::Entry& entry);
    void Rest();
    json::array DueErrands() const;
    /// Does those that are due, and adds what others hear of them.
    void DoErrands(Messages& messages);
    void Strike(const json::value& errand);

    void Load();
    void LetPassersByGo();
    void MendAll();
    /// Puts what the file has of a player, or of all together, into the world.
    void Take(const Archive::Entry& entry);
    void TakeOldErrands();
    void TakeOldGuilds();
    Player& Add(int64_t uid);
    Player& Make(const std::string& account);
    Player& Introduce(Player& player, const std::string& account);

    // For players.
    int64_t Now() const { return now_(); }
    int64_t Today() const { return (Now() + timeZone_) / 86'400; }
    /// What a player will do later; see Player::Later. Each has a list of their own, as only what changes is copied and saved.
    static json::array& Errands(Player& player) { return player.notes_.Array(errandsKey); }
    /// Whether this one has a role. Residents get theirs when somebody first asks for them.
    bool IsThere(Player& player) const;
    Players Everybody() const;
    std::vector<std::pair<int64_t, std::string_view>> Names() const;

    static constexpr std::string_view errandsKey = "errands";

    std::function<int64_t()> now_;
    std::filesystem::path folder_;
    uint32_t luck_;
    std::optional<Archive> archive_;
    int64_t timeZone_ = 8 * 3600; // the client's own before it hears of another
    int64_t begun_ = 0; // the day
    int64_t next_ = 0; // of the players, the first one whose day may not have begun
    int64_t asking_ = 0; // the uid of whom a request is being answered for
    std::map<int64_t, int64_t> served_; // which errand was the last one for somebody
    int64_t errands_ = 0; // counts them all
    int64_t unsaved_ = 0; // how often changes couldn't be saved
    Effort saved_;
    int64_t state_ = 0; // goes up with each change that is accepted
    Ledger::Common common_;
    Ledger shared_ { common_ };
    std::map<int64_t, std::unique_ptr<Player>> players_;
    std::map<std::string, int64_t> accounts_;
    Messages messages_;
    Budget budget_; // by uid, on the world's clock
};

}
