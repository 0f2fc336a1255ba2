#pragma once

#include "servers/ledger.h"
#include "platform/budget.h"
#include "platform/random.h"

#include <functional>
#include <map>
#include <set>
#include <stdexcept>

/// What a feature's server.cpp is written with: the local game server that one plays and tests against.
/// Plausible answers, not a second game. An answer is a function of the players' state and the parameters; it
/// may read table rows, but no ports, screens or process-wide state.
///
///     static const server::Answers flowers {
///         { "Social.sendFlower", "fid player", [](server::Player& player, const json::object& params) -> json::object {
///             server::Player& friendly = player.Other(params.at("fid"));
///             player.Take("i_1043:1");
///             friendly.Record("user")["flower"] = friendly.Has("flower") + 1;
///             friendly.Push("sig_boUser", { { "sigType", "flower" }, { "name", player.Record("user")["name"] } });
///             if (friendly.IsResident())
///                 friendly.Later(20, "Social.sendFlower", { { "fid", player.Uid() } });
///             player.Did("flower");
///             return { { "addWards", player.Give("gold:100,i_1001:5") } };
///         } },
///     };
///     static const server::Share social("social", [](server::Player& player) { player.Record("user")["flower"] = 0; });
///     static const server::Daily attempts("social", [](server::Player& player) { player.Record("user")["flowerNum"] = 0; });
///     static const server::Watch fame("flower", [](server::Player& player, const server::Deed& deed) { ... });
///
/// An answer that throws has changed nothing, for nobody. Any other is saved whole before its reply leaves.
namespace server {

class Game;
class Player;
struct Deed;
/// `for (const Player& each : player.Everybody())`; sorts like any list:
/// `std::ranges::sort(players, std::greater(), [](const Player& each) { return each.Has("fight"); })`.
using Players = std::vector<std::reference_wrapper<Player>>;

/// A text that the server writes itself, in English and Chinese.
struct Words {
    const char *en = "", *zh = "";
};
/// Returns the text in the language of the player whose request is being answered, as the texts of table rows are. What somebody else will
/// read is said by its reader: `reader.Say(words)`.
std::string Say(const Words& words);

/// Thrown by an answer: nothing the answer did is kept. The key says how the client shows the text: "err1" is
/// a line that floats by, "err" a dialog, "syserr" a dialog that logs out.
struct Refusal : std::runtime_error {
    explicit Refusal(const std::string& text, std::string_view key = "err1");
    std::string key;
};

/// A player's data, as JSON under the reply keys that carry it to the client. Whatever changes here goes out with this
/// player's next reply by itself, also what others changed: changed rows, and the changed members of "user". The answer's
/// own members come on top. References into the data hold until something is added.
///
/// What may be changed is copied before, so whoever only looks uses a `const Player&`, or `std::as_const(player)`. What is missing is empty
/// there, and stays so if somebody adds it later.
class Player {
public:
    /// The one record of a key, such as "user"; made when missing.
    json::object& Record(std::string_view key) { return state_.Object(key); }
    const json::object& Record(std::string_view key) const { return state_.Object(key); }
    /// All rows of a key; empty when there are none yet.
    json::array& Rows(std::string_view key) { return state_.Array(key); }
    const json::array& Rows(std::string_view key) const { return state_.Array(key); }
    /// The row with that "id" or other column. Refuses when there is none.
    json::object& Row(std::string_view key, int64_t id, std::string_view column = "id");
    const json::object& Row(std::string_view key, int64_t id, std::string_view column = "id") const;
    bool HasRow(std::string_view key, int64_t id, std::string_view column = "id") const;
    /// Adds a row, which gets a free "id" and this player's "uid" unless it has its own.
    json::object& Add(std::string_view key, json::object row);
    /// Removes a row. The answer must tell the client, since each key has another way for that.
    void Remove(std::string_view key, int64_t id, std::string_view column = "id");
    /// What the server keeps for a feature and never sends by itself.
    json::object& Notes(std::string_view feature) { return notes_.Object(feature); }
    const json::object& Notes(std::string_view feature) const { return notes_.Object(feature); }
    /// All data, read-only, like a JSON object.
    const Ledger& All() const { return state_; }

    /// Awards and costs as everywhere: "gold:100,i_1001:5". Give returns what the player really got, ready for "addWards";
    /// Take refuses when anything is missing, and takes nothing then. Experience ("exp") raises the level.
    std::string Give(std::string_view awards);
    void Take(std::string_view costs);
    /// How many there are of "gold" or "i_1001".
    int64_t Has(std::string_view head) const;

    /// Returns the text in this player's language.
    std::string Say(const Words& words) const;
    /// A mail from the game itself, in the player's language. Places in the text ("{}") are filled with `args`. The prizes are an award
    /// text, for the player to claim within 30 days. Whoever was away finds one letter of each title with all that its prizes come to, not
    /// one for each day.
    template <class... Args>
    void Mail(const Words& title, const Words& text, std::string_view prizes = {}, const Args&... args)
    {
        Deliver(Say(title), fmt::format(fmt::runtime(Say(text)), args...), prizes);
    }
    json::array& Mails();

    /// Calls all who watch this deed (see Watch), with the id of the stage, hero or shop if it matters. The server itself reports each
    /// answered request by its name, "level" with the number of levels gained, and "spend gold", or the same with another currency.
    void Did(std::string_view deed, int64_t count = 1, int64_t id = 0);

    /// Sent just before the reply, such as Push("sig_boUser", { ... }). Lost when the player isn't here.
    void Push(std::string name, json::object content);
    /// The same to everybody else who is here.
    void PushToOthers(std::string name, json::object content);

    /// Data of a feature that all players share.
    json::object& Shared(std::string_view feature);
    const json::object& Shared(std::string_view feature) const;
    /// One of many things of a kind that all players share, such as a guild. What changes is copied and saved whole, so each is kept by
    /// itself. An empty one is gone.
    json::object& Shared(std::string_view kind, int64_t id);
    const json::object& Shared(std::string_view kind, int64_t id) const;
    /// All of that kind by their ids, read-only. They hold until something is added.
    std::map<int64_t, const json::object*> AllShared(std::string_view kind) const;
    /// Refuses when there is no such player.
    Player& Other(int64_t uid);
    const Player& Other(int64_t uid) const;
    /// The same with a parameter, which may be a number or its text.
    Player& Other(const json::value& uid);
    /// All who have chosen a role, this player too, whether they are here or not.
    Players Everybody();
    /// The ids and names of all of them. They hold until something changes.
    std::vector<std::pair<int64_t, std::string_view>> Names();
    /// Whether there is such a player at all.
    bool Knows(int64_t uid) const;

    /// What others are shown of this player and fight against, as the client reads it: the member "player" of several
    /// replies. The main hero comes first, or the one that is asked for.
    json::object Card(int64_t firstHero = 0) const;
    /// The rows of "user_dress" that the main role can wear. Those of the other main role wait for it.
    json::array Costumes() const;
    /// The row of the coat that the main role wears, or 0. Lists of players show its face in it.
    int32_t Coat() const;

    /// This player will send a request in so many seconds, ordinary or light, as if from a client. So residents answer: the
    /// same rules hold for them. A refusal is not repeated. What waits already isn't put off once more: nobody can have residents do the
    /// same without end, for which all others would wait.
    void Later(int64_t seconds, std::string_view request, json::object params = {});
    /// Whether such a request of this player still waits.
    bool HasPutOff(std::string_view request) const;

    /// Uses up some of what this player may cause, of things that others notice. Returns false when nothing is left. Questions are counted
    /// for each player `to` whom they go.
    bool Pay(Budget::Cost cost, const Player* to = nullptr);
    /// The same for a line that a whole audience gets, such as "world". One person may have many accounts: so a line costs more while more
    /// is said than anybody reads, and whoever has been silent can still speak.
    bool PayToSpeak(const std::string& audience);

    /// What the server forgets when the player leaves, such as a place in the town. A refused answer doesn't undo it.
    json::object& Session(std::string_view feature);
    bool IsHere() const { return isHere_; }
    /// Whether a request of this player has come today. "visit" is the deed of the first one.
    bool CameToday() const { return Own("visited") == DayZero(); }
    /// The language of this player's last request, as a GlobalData::LanguageType, or -1.
    int32_t Language() const { return static_cast<int32_t>(Own("language")) - 1; }

    /// Returns the URL of a page of the game's website, such as "news", in the language of the request that is being answered.
    std::string Website(std::string_view page) const;

    /// Returns the name of the battle that runs in a room in which the player has been, or an empty text. It is the battle's own, as
    /// whoever opens a room may call it like an earlier one.
    std::string BattleIn(std::string_view room) const;
    /// Whether that battle still has a battle server.
    bool GoesOn(std::string_view battle) const;

    /// Seconds on the server's clock, which is the client's in tests and tours.
    int64_t Now() const;
    /// When the server's day began.
    int64_t DayZero() const;
    /// Where days begin at midnight, in seconds east of Greenwich.
    int64_t TimeZone() const;
    Random& Chance() { return chance_; }

    int32_t Uid() const { return uid_; }
    /// One of those whom the server plays, so that nobody is alone.
    bool IsResident() const { return account_.empty(); }
    /// The level at which this player begins: 1, or more for residents and for those whom tests begin in the middle.
    int32_t FirstLevel() const;
    void FirstLevel(int32_t lv) { Own()["level"] = lv; }
    /// Whether this player began with weeks of play behind them, such as the account "known".
    bool IsKnown() const { return FirstLevel() >= 15; }

    /// Runs the shares (see Share) of all features that are new to this player. Called at each login.
    void TakeShares();

    Player(const Player&) = delete;
    Player& operator=(const Player&) = delete;

private:
    friend class Game;

    Player(Game& game, int32_t uid, uint32_t luck);
    void Deliver(std::string_view title, std::string_view content, std::string_view prizes);
    void Tell(const Deed& deed);
    json::object& Own() { return Notes("server"); }
    int64_t Own(std::string_view number) const;
    bool HasRole() const;
    /// Requests about many players ask each of them for the same few things. These are found once for each state of the data. Returns
    /// null while that is changing.
    struct Asked {
        uint64_t state = 0;
        std::optional<bool> hasRole;
        std::vector<std::pair<std::string, int64_t>> currencies;
    };
    Asked* AskedBefore() const;
    /// The client has to be told of that change. Of each key it is owed everything since the first one.
    void Owe(Ledger::Change change);
    void BeginDay();
    /// Brings up to date what changes with time, such as energy.
    void Renew();
    /// Called before each request of the player's own, not for those of others that change their data.
    void Come(const json::object& request);
    /// When one of the long data came or changed that are in memory; 0 when there are none. See Ledger.
    int64_t Awake() const { return std::max(state_.Awake(), notes_.Awake()); }
    void Rest();

    Game& game_;
    Ledger state_, notes_;
    mutable Asked asked_;
    std::vector<Ledger::Change> untold_; // what the client hasn't been told yet, with the values that it knows
    std::map<std::string, int64_t, std::less<>> told_; // when the client was last told of each key; see Game::TellAgain
    std::vector<Ledger::Change> answered_; // what the answer that is being made names, with the values at that moment
    json::object session_;
    std::string account_;
    Random chance_;
    std::pair<int64_t, int64_t> renewed_; // when, and in which state of the game
    int64_t toldDay_ = 0;
    int32_t uid_;
    bool isHere_ = false, hasAllShares_ = false, isNewDay_ = false;
    bool isFaulty_ = false; // left out of Everybody() until a request of the player's own has worked
};

using Answer = std::function<json::object(Player& player, const json::object& params)>;

/// A request and what is answered to it. The answer gets the arguments that the description names, and no others; see `Arguments`.
struct Request {
    const char* name;
    const char* arguments; // "fid player, num 1-99"; empty if there are none
    Answer answer;
};

/// Registers what is answered to requests. A name that comes twice stops the start, and so does a wrong description. Light requests,
/// which the client sends without a signature, are answered like all others, but the reply goes nowhere.
struct Answers {
    Answers(std::initializer_list<Request> requests);
};

/// Returns whether a feature answers this request.
bool IsAnswered(std::string_view request);

/// What a feature adds to a player who enters for the first time since the feature exists. Shares run in the
/// order of their names, after the "user" record is there; the main hero is always row 1 of "user_pet".
struct Share {
    Share(std::string feature, std::function<void(Player&)> give);
};

/// Mends what earlier versions have left in the data of players. Runs once for each of them when a world is opened whose files have an
/// older format than this one (see Archive::format).
struct Repair {
    Repair(int64_t format, std::function<void(Player&)> mend);
};

/// What a feature gives back each day, such as attempts. Runs before the player's first request of a new day, but not on
/// the very first day, and before others see the player on that day, so it doesn't mean that the player has come: the deed "visit" does.
/// Whoever was away for a week gets it once.
struct Daily {
    Daily(std::string feature, std::function<void(Player&)> reset);
};

struct Deed {
    std::string_view name;
    int64_t count, id;
    /// The parameters of a request that was answered; null for all other deeds.
    const json::object* request = nullptr;
};

/// Called within the answer that calls `Did`. An empty name watches all deeds.
struct Watch {
    Watch(std::string deed, std::function<void(Player&, const Deed&)> count);
};

/// Called when a player's last connection has ended, such as to tell the others in the town.
struct Farewell {
    explicit Farewell(std::function<void(Player&)> leave);
};

/// How things of one award code are kept, such as "e" for equipment. Currencies (members of "user") and items
/// ("i") are known; other codes belong to their features. `change` is negative when things are taken.
struct Goods {
    /// What comes in place of things that this player has no use for, such as a second mount of a kind: an award text, or an empty one if
    /// they come after all.
    using Instead = std::function<std::string(Player&, int32_t id, int64_t count)>;
    Goods(std::string code, std::function<int64_t(const Player&, int32_t id)> count,
        std::function<void(Player&, int32_t id, int64_t change)> change, Instead instead = {});
    /// Things that stack: one row of `key` for each kind, known by `column`, counts them in `number`. `row` makes what a
    /// first one needs besides.
    Goods(std::string code, std::string key, std::string column, std::string number = "num", json::object (*row)(int32_t id) = nullptr,
        Instead instead = {});
};

}
