#pragma once

#include "servers/clientcopy.h"
#include "platform/budget.h"
#include "platform/random.h"

#include <fmt/format.h>

#include <functional>
#include <map>
#include <set>
#include <stdexcept>

/// The interface for the server.cpp of each feature, which answers the client's requests on the local game server. Answers are plausible
/// rather than a second implementation of the game. An answer depends only on the players' state and the parameters; it may read table
/// rows, but no ports, screens or process-wide state.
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
/// If an answer throws, all of its changes are undone, for all players. Otherwise they are saved together before the reply is sent.
namespace server {

class Game;
class Player;
struct Deed;
/// A list of players, for loops like `for (const Player& each : player.Everybody())`. It can be sorted:
/// `std::ranges::sort(players, std::greater(), [](const Player& each) { return each.Has("fight"); })`.
using Players = std::vector<std::reference_wrapper<Player>>;

/// A text of the servers, in English and Chinese.
struct Words {
    constexpr Words() = default;
    constexpr Words(const char* en, const char* zh) // so that a text without Chinese doesn't compile
        : en(en)
        , zh(zh)
    {
    }
    const char *en = "", *zh = "";
};
/// Returns the text in the language of the player whose request is being answered, as the texts of table rows are. For a text that another
/// player will read, call `reader.Say(words)`.
std::string Say(const Words& words);

/// Thrown by a function that answers a request, in order to refuse it: all of its changes are undone. The key says how the client shows the
/// text: "err1" is a line that floats by, "err" a dialog, "syserr" a dialog that logs out.
struct Refusal : std::runtime_error {
    explicit Refusal(const Words& text, const char* key = "err1"); // no std::string, so that a name there doesn't compile
    /// Fills places in the text ("{}") with `args`, as in Refusal({ "{} is full.", "{}已满" }, "err1", name).
    template <class... Args>
    Refusal(const Words& text, const char* key, const Args&... args)
        : runtime_error(fmt::format(fmt::runtime(Say(text)), args...))
        , key(key)
    {
    }
    std::string key;
};

/// A player's data, as JSON under the reply keys that carry it to the client. All changes are sent with this player's next reply
/// automatically, also those made by requests of others: changed rows, and the changed members of "user". Members that the answer returns
/// are added to them. References to records and lists are valid until the answer has ended, but those to their members and rows only until
/// something is added to the same record or list.
///
/// Access through a non-const Player copies the data, so that changes can be undone. For reading, use a `const Player&` or
/// `std::as_const(player)`. Missing data is empty there, and a reference to it stays empty even if somebody adds it later.
class Player {
public:
    /// Returns the single record under a key, such as "user", and creates it if it is missing.
    json::object& Record(std::string_view key) { return state_.Object(key); }
    const json::object& Record(std::string_view key) const { return state_.Object(key); }
    /// Returns all rows of a key, or an empty list if there are none yet.
    json::array& Rows(std::string_view key) { return state_.Array(key); }
    const json::array& Rows(std::string_view key) const { return state_.Array(key); }
    /// Returns the row with this value in "id" or another column. Refuses the request if there is none.
    json::object& Row(std::string_view key, int64_t id, std::string_view column = "id");
    const json::object& Row(std::string_view key, int64_t id, std::string_view column = "id") const;
    bool HasRow(std::string_view key, int64_t id, std::string_view column = "id") const;
    /// Adds a row, which gets a free "id" and this player's "uid" unless it has its own.
    json::object& Add(std::string_view key, json::object row);
    /// Removes the row with this value in a column, if there is one. The answer must tell the client about it, since the way to do so
    /// differs for each key.
    void Remove(std::string_view key, int64_t id, std::string_view column = "id");
    /// Data that the server keeps for a feature and never sends automatically.
    json::object& Notes(std::string_view feature) { return notes_.Object(feature); }
    const json::object& Notes(std::string_view feature) const { return notes_.Object(feature); }
    /// All data, read-only, like a JSON object.
    const Ledger& All() const { return state_; }

    /// Changes the player's possessions by an award text like "gold:100,i_1001:5". Give returns what the player really got, ready for
    /// "addWards"; Take refuses when anything is missing, and takes nothing then. Experience ("exp") raises the level.
    std::string Give(std::string_view awards);
    void Take(std::string_view costs);
    /// Returns how much the player has of "gold" or "i_1001".
    int64_t Has(std::string_view head) const;

    /// Returns the text in this player's language.
    std::string Say(const Words& words) const;
    /// Sends the player a letter from the game itself, in their language. Places in the text ("{}") are filled with `args`. The prizes are
    /// an award text, to be claimed before the letter expires. For a player who is away, letters with the same title are combined into one
    /// with all their prizes, at least in the first month.
    template <class... Args>
    void Mail(const Words& title, const Words& text, std::string_view prizes = {}, const Args&... args)
    {
        Deliver(Say(title), fmt::format(fmt::runtime(Say(text)), args...), prizes);
    }
    json::array& Mails();

    /// Calls the callbacks that watch this deed (see Watch), with the id of the stage, hero or shop if it matters. The server itself
    /// reports each answered request by its name, "level" with the number of levels gained, and "spend gold", or the same with another
    /// currency.
    void Did(std::string_view deed, int64_t count = 1, int64_t id = 0);

    /// Sends a message to this player's client just before the reply, such as Push("sig_boUser", { ... }). It is lost if the player isn't
    /// online.
    void Push(std::string name, json::object content);
    /// Sends a message to all other players who are online.
    void PushToOthers(std::string name, json::object content);

    /// Returns data of a feature that all players share.
    json::object& Shared(std::string_view feature);
    const json::object& Shared(std::string_view feature) const;
    /// One of many objects of a kind that all players share, such as a guild. Each is copied and saved separately. Emptying it deletes it.
    json::object& Shared(std::string_view kind, int64_t id);
    const json::object& Shared(std::string_view kind, int64_t id) const;
    /// Returns all shared objects of a kind by their ids, read-only. The pointers are valid until the answer has ended.
    std::map<int64_t, const json::object*> AllShared(std::string_view kind) const;
    /// Returns the player with this id. Refuses the request if there is none.
    Player& Other(int64_t uid);
    const Player& Other(int64_t uid) const;
    /// The same with an id from a request, which may be a number or a text.
    Player& Other(const json::value& uid);
    /// Returns all players who have chosen a role, including this one, whether they are online or not.
    Players Everybody();
    /// Returns the ids and names of the same players. The names are valid until the data changes.
    std::vector<std::pair<int64_t, std::string_view>> Names();
    /// Returns whether there is a player with this id who has chosen a role.
    bool Knows(int64_t uid) const;

    /// Returns what other players see of this one and fight against, as the client reads it in the member "player" of several replies. The
    /// main hero comes first, or `firstHero`.
    json::object Card(int64_t firstHero = 0) const;
    /// Returns the rows of "user_dress" that the main role can wear. Costumes for the other sex are left out.
    json::array Costumes() const;
    /// Returns the id of the coat that the main role wears, or 0. Lists of players show a portrait in that coat.
    int32_t Coat() const;

    /// Has this player send a request after some seconds, ordinary or light, as if from a client. This is how residents react to others,
    /// under the same rules. A refused request isn't repeated. The call does nothing if an identical one is already
    /// waiting, or ten that the same player has caused, so that nobody can flood the queue.
    void Later(int64_t seconds, std::string_view request, json::object params = {});
    /// Whether a request with this name, begun by `Later`, is still waiting.
    bool HasPutOff(std::string_view request) const;

    /// Uses up part of this player's budget for actions that other players notice. Returns false when it is exhausted. Questions have a
    /// separate budget for each player `to` whom they go.
    bool Pay(Budget::Cost cost, const Player* to = nullptr);
    /// The same for a chat line to an audience such as "world". As one person may have many accounts, lines cost more while more is said
    /// than anybody can read. Whoever has been silent can still speak.
    bool PayToSpeak(const std::string& audience);

    /// Data that the server forgets when the player disconnects, such as a place in the town. A refused answer doesn't undo changes to it.
    json::object& Session(std::string_view feature);
    bool IsHere() const { return isHere_; }
    /// Whether this player has sent a request today. The first one of a day is reported as the deed "visit".
    bool CameToday() const { return Own("visited") == DayZero(); }
    /// The language of this player's last request, as a GlobalData::LanguageType, or -1.
    int32_t Language() const { return static_cast<int32_t>(Own("language")) - 1; }

    /// Returns the URL of a page of the game's website, such as "news", in the language of the request that is being answered.
    std::string Website(std::string_view page) const;

    /// Returns the name of the battle that runs in a room in which the player has been, or an empty text. Unlike the room's name, which its
    /// creator chooses, it is unique.
    std::string BattleIn(std::string_view room) const;
    /// Whether that battle is still running on a battle server.
    bool GoesOn(std::string_view battle) const;
    /// Whether a battle server runs a battle in which both players take part, on the same side or as opponents.
    bool IsInBattleWith(const Player& other) const;

    /// Returns the time in seconds on the servers' clock. In tests and tours, that is the client's clock.
    int64_t Now() const;
    /// Returns when the present day began, in seconds on the servers' clock. That was at midnight, which Game::Settle, the weeks, the shops
    /// and the guild war rely on.
    int64_t DayZero() const;
    /// The time zone in which days begin at midnight, in seconds east of Greenwich.
    int64_t TimeZone() const;
    /// Returns the time of the day that clocks show there, in seconds since midnight.
    int64_t TimeOfDay() const;
    Random& Chance() { return chance_; }

    int32_t Uid() const { return uid_; }
    /// Whether this is a resident: a player whom the server plays, so that nobody is alone.
    bool IsResident() const { return account_.empty(); }
    /// The level at which this player begins. It is 1, or more for residents and for players whom tests create with some progress.
    int32_t FirstLevel() const;
    void FirstLevel(int32_t lv) { Own()["level"] = lv; }
    /// Whether this player began with weeks of play behind them, such as the account "known".
    bool HasHeadStart() const { return FirstLevel() >= 15; }

    /// Calls the callbacks of `Share` for all features that are new to this player. Called at each login.
    void TakeShares();

    Player(const Player&) = delete;
    Player& operator=(const Player&) = delete;

private:
    friend class Game;

    Player(Game& game, int32_t uid);
    void Deliver(std::string_view title, std::string_view content, std::string_view prizes);
    void Tell(const Deed& deed);
    json::object& Own() { return Notes("server"); }
    int64_t Own(std::string_view number) const;
    bool HasRole() const;
    /// Results that requests about many players need of each of them, cached until the data changes. AskedBefore returns null while an
    /// answer is changing the data.
    struct Asked {
        uint64_t state = 0;
        std::optional<bool> hasRole;
        std::vector<std::pair<std::string, int64_t>> currencies;
    };
    Asked* AskedBefore() const;
    void BeginDay();
    /// Updates data that changes with time, such as energy.
    void Renew();
    /// Begins the day, and updates data that changes with time.
    void CatchUp();
    /// The same before a request of this player's own client. The first one of a day counts as a visit.
    void Come(const json::object& request);
    /// When long values of this player were last loaded or changed (see Ledger::Awake), or 0 if none are in memory.
    int64_t Awake() const { return std::max(state_.Awake(), notes_.Awake()); }
    void Rest();

    Game& game_;
    Ledger state_, notes_;
    mutable Asked asked_;
    ClientCopy client_ { state_ };
    json::object session_;
    std::string account_;
    Random chance_;
    std::pair<int64_t, int64_t> renewed_; // the time and the state of the game at the last `Renew`
    int32_t uid_;
    bool isHere_ = false, hasAllShares_ = false;
    bool isFaulty_ = false; // left out of Everybody() until a request for this player succeeds
};

using Answer = std::function<json::object(Player& player, const json::object& params)>;

/// A request and the function that answers it. `arguments` describes its parameters; the function gets these and no others. See
/// `Arguments`.
struct Request {
    const char* name;
    const char* arguments; // such as "fid player, num 1-99"; empty if there are none
    Answer answer;
};

/// Registers the answers to requests. A duplicate name or an invalid description stops the program at its start. Light requests, which the
/// client sends without a signature, are answered like all others, but the reply is dropped.
struct Answers {
    Answers(std::initializer_list<Request> requests);
};

/// Returns whether a feature answers this request.
bool IsAnswered(std::string_view request);

/// Names the callbacks of the same kind that have to run before this one: `Share("skills", After { "heroes" }, ...)`.
struct After {
    After(std::initializer_list<std::string> names)
        : names(names)
    {
    }
    std::vector<std::string> names;
};

/// Registers what a feature adds to a player who logs in for the first time since the feature exists. The record "user" is there already.
/// The main hero is always row 1 of "user_pet". A name must never change: it is kept with each player who has got the share, so under a new
/// name all of them would get it again.
struct Share {
    Share(std::string name, std::function<void(Player&)> give);
    Share(std::string name, After after, std::function<void(Player&)> give);
};

/// Repairs data of players that earlier versions have left. Runs once for each player when a world is opened whose files have an older
/// format than this one (see Archive::format). It may run again, as a file that the host has rescued has no format.
struct Repair {
    Repair(int64_t format, std::function<void(Player&)> mend);
};

/// Resets daily data of a feature, such as the attempts that are left. Runs once on each new day, before anybody sees the player's data, so
/// it doesn't mean that the player has come: the deed "visit" does. Doesn't run on the player's very first day, and only once after a
/// week's absence.
struct Daily {
    Daily(std::string name, std::function<void(Player&)> reset);
    Daily(std::string name, After after, std::function<void(Player&)> reset);
};

struct Deed {
    std::string_view name;
    int64_t count, id;
    /// The parameters of a request that was answered; null for all other deeds.
    const json::object* request = nullptr;
};

/// Calls `count` whenever `Did` reports this deed, within the same answer. An empty name watches all deeds.
struct Watch {
    Watch(std::string deed, std::function<void(Player&, const Deed&)> count);
};

/// Calls `leave` when a player's last connection has ended, such as to tell the others in the town.
struct Farewell {
    explicit Farewell(std::function<void(Player&)> leave);
};

/// Defines how things with one award code are stored, such as "e" for equipment. Currencies (members of "user") and items ("i") are built
/// in; other codes belong to their features. `change` is negative when things are taken.
struct Goods {
    /// Returns what the player gets instead of things that they have no use for, such as a second mount of a kind: an award text, or an
    /// empty one to give the things themselves.
    using Instead = std::function<std::string(Player&, int32_t id, int64_t count)>;
    Goods(std::string code, std::function<int64_t(const Player&, int32_t id)> count,
        std::function<void(Player&, int32_t id, int64_t change)> change, Instead instead = {});
    /// For things that stack: each kind has one row of `key`, with its id in `column` and its count in `number`. `row` returns what else a
    /// new row needs.
    Goods(std::string code, std::string key, std::string column, std::string number = "num", json::object (*row)(int32_t id) = nullptr,
        Instead instead = {});
};

}
