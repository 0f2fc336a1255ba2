#pragma once

#include "platform/data.h"
#include "platform/random.h"

#include <functional>
#include <map>
#include <set>
#include <stdexcept>

/// What a feature's server.cpp is written with: the local game server that one plays and tests against.
/// Plausible answers, not a second game. An answer is a function of the player's state and the parameters; it
/// may read table rows, but no ports, screens or process-wide state.
///
///     static const server::Answers mail {
///         { "Mail.GetPrize", [](server::Player& player, const json::object& wish) -> json::object {
///             json::object& letter = player.Row("mailInfo", wish.at("id").to_number<int64_t>());
///             if (letter["status"] == 2)
///                 throw server::Refusal("This letter is empty.");
///             letter["status"] = 2;
///             return { { "ok", 1 }, { "addWards", player.Give(json::value_to<std::string>(letter["award"])) } };
///         } },
///     };
///     static const server::Share letters("mail", [](server::Player& player) {
///         player.Add("mailInfo", { { "title", "Welcome" }, { "award", "gold:100,i_1001:5" }, { "status", 0 } });
///         if (player.known) ...
///     });
namespace server {

/// Thrown by an answer: nothing the answer did is kept. The key says how the client shows the text: "err1" is
/// a line that floats by, "err" a dialog, "syserr" a dialog that logs out.
struct Refusal : std::runtime_error {
    explicit Refusal(const std::string& text, std::string_view key = "err1")
        : runtime_error(text)
        , key(key)
    {
    }
    std::string key;
};

/// A player's data, as JSON under the reply keys that carry it to the client. Whatever an answer changes here
/// goes out with its reply by itself: changed rows, and the changed members of "user". The answer's own
/// members come on top. References into the data hold until something is added.
class Player {
public:
    /// The one record of a key, such as "user"; made when missing.
    json::object& Record(std::string_view key);
    /// All rows of a key; empty when there are none yet.
    json::array& Rows(std::string_view key);
    /// The row with that "id" or other column. Refuses when there is none.
    json::object& Row(std::string_view key, int64_t id, std::string_view column = "id");
    bool HasRow(std::string_view key, int64_t id, std::string_view column = "id");
    /// A new row; it gets a free "id" and this player's "uid" unless it brings its own.
    json::object& Add(std::string_view key, json::object row);
    /// How the client hears of it differs by key: the answer must say it.
    void Remove(std::string_view key, int64_t id, std::string_view column = "id");
    /// What the server keeps for a feature and never sends by itself.
    json::object& Notes(std::string_view feature);

    /// Awards and costs as everywhere: "gold:100,i_1001:5". Give returns the text, ready for "addWards";
    /// Take refuses when anything is missing, and takes nothing then.
    std::string Give(std::string_view awards);
    void Take(std::string_view costs);
    /// How many there are of "gold" or "i_1001".
    int64_t Has(std::string_view head);

    /// Sent after the reply, such as Push("sig_boUser", { ... }).
    void Push(std::string name, json::object content);
    /// The same to everybody else who is there.
    void PushToOthers(std::string name, json::object content);

    /// Seconds on the server's clock, which is the client's in tests and tours.
    int64_t Now() const { return now_; }
    /// When the server's day began.
    int64_t DayZero() const;
    Random& Chance() { return chance_; }

    int32_t Uid() const { return uid_; }
    /// This one has played for weeks; the others begin.
    bool IsKnown() const { return isKnown_; }

    /// For the login: what this player has, and the shares of features that are new to them.
    const json::object& All() const { return kept_.state; }
    void TakeShares();

private:
    friend class Game;

    struct Message {
        std::string name;
        json::object content;
        bool toOthers = false;
    };
    struct Kept {
        json::object state, notes;
        std::set<std::string> shares;
        int64_t lastId = 1000;
    };

    Kept kept_;
    std::vector<Message> messages_;
    Random chance_;
    int64_t now_ = 0;
    int32_t uid_ = 0;
    bool isKnown_ = false;
};

using Answer = std::function<json::object(Player& player, const json::object& wish)>;

/// Registers what is answered to requests, by their names. A name that comes twice stops the start.
struct Answers {
    Answers(std::initializer_list<std::pair<std::string, Answer>> answers);
};

/// What a feature adds to a player who enters for the first time since the feature exists. Shares run in the
/// order of their names, after the "user" record is there; the main hero is always row 1 of "user_pet".
struct Share {
    Share(std::string feature, std::function<void(Player&)> give);
};

/// How things of one award code are kept, such as "e" for equipment. Currencies (members of "user") and items
/// ("i") are known; other codes belong to their features. `change` is negative when things are taken.
struct Goods {
    Goods(std::string code, std::function<int64_t(Player&, int32_t id)> count,
        std::function<void(Player&, int32_t id, int64_t change)> change);
    /// Things that stack: one row of `key` for each kind, known by `column`, counts them in `number`. `row` makes what a
    /// first one needs besides.
    Goods(std::string code, std::string key, std::string column, std::string number = "num", json::object (*row)(int32_t id) = nullptr);
};

}
