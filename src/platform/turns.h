#pragma once

#include "platform/budget.h"
#include "platform/commons.h"
#include "platform/linewatch.h"

#include <array>
#include <deque>
#include <functional>
#include <memory>

namespace boost::asio {
class io_context;
}

/// Work that waits for the thread of a context, whichever door it came through. Everybody has one thing done in turn, and all strangers
/// together count as one. So nobody waits for all that another one sends. Somebody may have made hundreds of accounts: so newcomers have
/// every other turn, however many they are, and accounts that were made one after the other have theirs together. These turns fill half of
/// the time. The rest goes to whoever wants the least, and to whoever has caused the least while others waited. So whoever really plays,
/// with some short requests now and then, hardly notices hundreds of accounts, also if theirs is one of the latest.
class Turns {
public:
    explicit Turns(boost::asio::io_context& context);
    ~Turns();

    /// `work` is done when it is the turn of `who`, unless `isGone` says by then that nobody waits for it. It is expected to take as long
    /// as what was done before of the same kind, such as requests of one name.
    void Add(std::string_view who, std::function<void()> work, std::function<bool()> isGone, std::string_view kind = {});
    /// What is being done just now has so much sent, which counts like work: somebody with many accounts could fill the host's line, which
    /// carries all battles. When much was sent lately, whoever has had the most waits for a moment.
    void Sends(size_t bytes);
    /// The same for web answers, which leave the line to whoever plays.
    void Loads(size_t bytes) { loads_ += double(bytes); }
    /// How much of a file may be sent in one turn.
    size_t MostLoaded() const;
    /// The kind of requests that have web answers.
    static constexpr std::string_view loading = "\tloading";
    LineWatch watch;
    /// Until this is called, as in tests, nobody has to wait because of their budget.
    void Limit() { isLimited_ = true; }
    std::function<bool(std::string_view who)> isNewcomer = [](std::string_view) { return false; };
    /// Returns the name of the group in which an account counts.
    std::function<std::string(std::string_view who)> groupOf = [](std::string_view) { return "accounts"; };

    Budget budget;

private:
    struct Clock;
    struct Waiting {
        std::function<void()> work;
        std::function<bool()> isGone;
        std::shared_ptr<double> usual; // the seconds that this kind takes
        bool isLoading;
    };
    /// What one waits for.
    struct Queue {
        std::deque<Waiting> waiting;
        uint64_t since = 0; // which turn it was when this one had the last, or came
        Recent caused; // for how many seconds the thread was kept
    };
    using Queues = std::map<std::string, Queue, std::less<>>;
    /// Accounts of which somebody may have made many (see `groupOf`). Strangers are one each.
    struct Group {
        std::string name;
        Queues queues;
        Recent caused;
    };
    struct Side {
        std::map<std::string, Group, std::less<>> groups;
        std::string last;
        bool isForQuiet = false;
    };
    /// How the next one is chosen. Each of these has its share of the time.
    enum Way : uint8_t { InTurn, Short, Quiet };

    void Await();
    void AwaitAfter(double pause);
    void Pass();
    /// These do the next thing that somebody may have done. Otherwise `pause` is at most as long as that lasts.
    bool ServeInTurn(double& pause);
    bool Serve(Side& side, double& pause);
    bool ServeFirst(Way way, double& pause);
    /// Returns who is first of a group, by the rank that this way gives them, if that is below `least`.
    Queues::iterator First(Group& group, Way way, std::pair<double, uint64_t>& least, double& pause);
    double Wait(const Group& group, const Queues::value_type& next, double now);
    void Do(Group& group, Queues::iterator next, Way way);
    std::shared_ptr<double> Usual(std::string_view kind);
    void Note(const std::string& who, double now, double seconds);
    bool IsEmpty() const { return waiting_ == 0; }

    std::unique_ptr<Clock> clock_;
    std::array<Side, 2> sides_; // the newcomers are the second
    size_t side_ = 0; // which is next
    uint64_t turn_ = 0; // counts them all
    size_t waiting_ = 0; // how many have something to be done
    std::map<std::string, Recent, std::less<>> caused_; // also of those who don't wait just now
    std::map<std::string, double, std::less<>> longest_; // of what each of them asked for lately
    std::map<std::string, std::shared_ptr<double>, std::less<>> kinds_;
    std::array<double, 3> spent_ {}; // by way
    Commons line_ { 4 }; // as when several friends log in at once
    Commons loading_ { 0.1 }; // what the line carries beside those who play
    double sends_ = 0; // seconds of the line, for what is being done
    double loads_ = 0; // bytes, for the same
    bool isLimited_ = false, isAwaited_ = false;
    std::shared_ptr<bool> lives_ = std::make_shared<bool>(true);
};
